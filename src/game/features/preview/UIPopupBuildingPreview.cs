using Engine;

namespace TOWN;

/// <summary>
/// A building, or the one that a shard makes, to be looked at from all sides. It stands over whatever has opened it,
/// and meanwhile the town's clock stands at noon or at night.
/// </summary>
public class UIPopupBuildingPreview : UIPopupBase
{
    public const string Popup = "town_building_preview";

    public UIBuildingModelViewer viewer = null!;
    public UIPick pick = null!;
    public UIBuildingFacts facts = null!;
    public SceneObject night_back = null!;

    readonly PreviewClock _clock = new();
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

    public void OnSelectDayLight() => Light(night: false);
    public void OnSelectNightLight() => Light(night: true);

    void Light(bool night)
    {
        _clock.Set(night, viewer.view.Camera);
        night_back.Active = night;
        Widgets.SetActive("img_hour_day", !night).SetActive("img_hour_night", night);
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
        _clock.GiveBack();
    }
}
