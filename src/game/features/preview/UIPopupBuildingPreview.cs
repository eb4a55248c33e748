using Engine;

namespace TOWN;

/// <summary>
/// A building, or the one that a shard makes, to be looked at from all sides. It stands over whatever has opened it,
/// and meanwhile the town's clock stands at noon or at night.
/// </summary>
public class UIPopupBuildingPreview : UIPopupBase
{
    public const string Popup = "town_building_preview";

    const float Noon = 12, Night = 21;

    public UIBuildingModelViewer viewer = null!;
    public UIPick pick = null!;
    public UIBuildingFacts facts = null!;
    public SceneObject night_back = null!;

    /// <summary>The town's hour; null while the clock is not held.</summary>
    float? restore_day;
    Action? onClosed;

    public int BuildingId { get; private set; }
    public bool IsOpened => Object.Active;

    public void Open(int id)
    {
        var shard = id.Is(KZMType.Shard) ? GameDatabaseSearch.BuildingShard(id) : null;
        if (GameDatabaseSearch.Building(shard?.building ?? id) is not { } data) return;
        UIPopupRoot.Activate<UIPopupBuildingPreview>(Popup);
        BuildingId = data.id;
        pick.self_rotation_mode = UIBuildingModelViewer.IsFlat(data) ? UIPick.ROATAION_MODE.PINGPONG : UIPick.ROATAION_MODE.LOOP;
        if (shard != null) data = GameDatabaseSearch.Building(data.Last) ?? data;
        viewer.Open(data.id);
        HoldClock();
        OnSelectDayLight();
        UpdateDetail(data, shard);
    }

    public void UpdateDetail(BuildingData data, BuildingShardData? shard)
    {
        Widgets.SetText("txt_title", data.name).SetAtlasImage("img_icon", AssetHelper.GetResource(data.id))
            .SetActive("img_shard_bg", shard != null).SetText("txt_desc", data.Description);
        facts.Show(data, shard);
    }

    public UIPopupBuildingPreview SetOnClosed(Action? action)
    {
        onClosed = action;
        return this;
    }

    /// <summary>Makes sure of the back key, also over a popup that claims it with a priority of its own.</summary>
    public UIPopupBuildingPreview ActiveEsc()
    {
        priority = 2;
        return this;
    }

    void HoldClock()
    {
        if (SceneTownTimeOfDay.Instance == null) return;
        restore_day ??= SceneTownTimeOfDay.value;
        SceneTownTimeOfDay.Instance.run = false;
    }

    public void OnSelectDayLight() => ShowHour(Noon);
    public void OnSelectNightLight() => ShowHour(Night);

    void ShowHour(float hour)
    {
        if (restore_day != null) SceneTownTimeOfDay.value = hour;
        night_back.Active = hour == Night;
        Widgets.SetActive("img_hour_day", hour == Noon).SetActive("img_hour_night", hour == Night);
    }

    public override void Esc() => Close();
    public void OnClose() => Close();

    public void Close()
    {
        if (!IsOpened) return;
        var closed = onClosed;
        viewer.Close();
        End(false);
        closed?.Invoke();
    }

    // Also when all popups are switched off without being told.
    protected override void OnDisable()
    {
        onClosed = null;
        if (restore_day is { } hour && SceneTownTimeOfDay.Instance != null)
        {
            SceneTownTimeOfDay.value = hour;
            SceneTownTimeOfDay.Instance.run = true;
        }
        restore_day = null;
    }
}
