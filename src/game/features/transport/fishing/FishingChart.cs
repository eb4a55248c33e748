using Engine;
using USER;

namespace TOWN;

/// <summary>A fishing ground on the sea chart.</summary>
public class FishingPoint : Component
{
    public int id;
    /// <summary>The way there and back, which takes the whole trip.</summary>
    public BezierPath[] paths = [];
    public SceneObject fish_effect = null!;

    public int Rank => FishingCatch.Ground(id)?.rank ?? int.MaxValue;
    public bool IsLocked => UserHelper.GetRank() < Rank;

    public void Paint(bool chosen)
    {
        fish_effect.Active = true;
        Object.GetWidgetHelper().SetActive("img_select", chosen).SetActive("wdg_lock", IsLocked)
            .SetText("txt_lock", Rank)
            .SetAtlasImage("img_fish", FishingCatch.Ground(id)?.resource).SetImageGray("img_fish", IsLocked);
    }

    /// <param name="progress">From 0 to 1; each path takes an equal part of it.</param>
    public System.Numerics.Vector3 GetPosition(float progress)
    {
        float along = Math.Clamp(progress, 0, 1) * paths.Length;
        int path = Math.Max(0, (int)MathF.Ceiling(along) - 1);
        return paths[path].GetPosition(along - path);
    }
}

/// <summary>A boat on the sea chart, and the note about it over its ground.</summary>
public class FishingMarker : Component
{
    public SceneObject boat = null!;
    [Runtime] public int point_id;

    public void Show(IData data, FishingPoint point, bool buffed)
    {
        long now = SyncTimeControl.Instance.date_time_now;
        point_id = point.id;
        Object.WorldPosition = point.Object.WorldPosition;
        Object.GetWidgetHelper().SetActive("wdg_work", data.IsOut).SetActive("wdg_complete", !data.IsOut)
            .SetText("txt_time", StringUtility.toTime(Math.Max(0, data.EndTime - now)))
            .SetActive("wdg_buff_mark", buffed);
        point.fish_effect.Active = data.IsOut;
        boat.Active = data.IsOut;
        if (data.IsOut)
            boat.WorldPosition = point.GetPosition((now - data.SendTime) / (float)(data.EndTime - data.SendTime));
    }
}
