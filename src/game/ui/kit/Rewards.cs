using System.Numerics;
using Engine;

/// <summary>One item with its count (the template ItemSlot). While it is pressed, it tells its name.</summary>
public class UIItemSlot : Component
{
    [Runtime] public int id;

    public void OnTooltip()
    {
        var tip = UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(id));
        if (AssetHelper.GetInformation(id) is not "" and var about) tip.AddLine().AddDescription(about);
        tip.End().Show(Object, new Vector3(0, Get<Widget>()!.Height / 2f, 0));
    }
}

/// <summary>A widget that shows copies of its first child, one for each of some things.</summary>
public class UIRepeater : Component
{
    public void Show<T>(IEnumerable<T> things, Action<UIWidgetHelper, T> fill)
    {
        var cells = Object.Children;
        int used = 0;
        foreach (var thing in things)
        {
            if (used == cells.Count) cells[0].Copy(Object).Name = $"cell_{used}";
            cells[used].Active = true;
            fill(cells[used++].GetWidgetHelper(), thing);
        }
        for (int i = used; i < cells.Count; i++) cells[i].Active = false;
    }
}

/// <summary>A stop of a <see cref="UIRewardTrack"/>: what is given for so many points.</summary>
public sealed record RewardStep(int Goal, Item Reward, bool Taken);

/// <summary>A bar of points with rewards at even distances along it (the template RewardTrack).</summary>
public class UIRewardTrack : Component
{
    public Slider bar = null!;
    public UIRepeater stops = null!;

    /// <param name="steps">By rising goal.</param>
    /// <param name="claim">Gets the index of a step that is reached and not taken, when the player taps it.</param>
    public void Show(IReadOnlyList<RewardStep> steps, int points, Action<int> claim)
    {
        bar.Value = Filled(steps, points);
        stops.Show(steps.Index(), (stop, entry) =>
        {
            var (index, step) = entry;
            bool ready = points >= step.Goal && !step.Taken;
            stop.SetItem("wdg_item", step.Reward).SetText("txt_goal", $"{step.Goal:N0}")
                .SetImageAlpha("img_icon", step.Taken ? .45f : 1).SetActive("img_taken", step.Taken)
                .SetActive("img_ready", ready).ClearListener("wdg_item");
            if (ready) stop.SetListener("wdg_item", () => claim(index));
        });
    }

    // Each step has an equal stretch of the bar, however many points it takes.
    static float Filled(IReadOnlyList<RewardStep> steps, int points)
    {
        int reached = steps.Count(step => points >= step.Goal);
        if (reached == steps.Count) return 1;
        int from = reached > 0 ? steps[reached - 1].Goal : 0;
        return (reached + (float)(points - from) / (steps[reached].Goal - from)) / steps.Count;
    }
}
