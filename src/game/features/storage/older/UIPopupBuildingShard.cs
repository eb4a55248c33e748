using Engine;

namespace TOWN;

/// <summary>Puts as many buildings together from one kind of shard as the player chooses.</summary>
public class UIPopupBuildingShard : UIPopup
{
    BuildingShardData? data;
    Action? complete_action;
    int current_count, max_count;

    int Held => AssetHelper.GetCount(data!.id);
    int Needed => current_count * data!.count;

    public UIPopupBuildingShard SetData(BuildingShardData shard)
    {
        data = shard;
        return this;
    }

    public UIPopupBuildingShard SetCompleteAction(Action? action)
    {
        complete_action = action;
        return this;
    }

    public override void Open() => Build();

    public void Build()
    {
        if (data is not { count: > 0 } || Held < data.count)
        {
            Close();
            return;
        }
        max_count = Held / data.count;
        NextBuildingPaint(GameDatabaseSearch.Building(data.building)!);
        RefreshForCount(max_count);
        Begin();
    }

    public override void Close()
    {
        data = null;
        base.Close();
    }

    void NextBuildingPaint(BuildingData building) => Widgets.SetAtlasImage("img_building", building.resource)
        .SetBuilding(building).SetActive("img_upgrade", false).SetLevel(BuildingHelper.GetLevel(building.Last));

    void RefreshForCount(int count)
    {
        current_count = Math.Clamp(count, 1, max_count);
        Widgets.SetText("txt_count", Figures.Count(current_count)).SetText("txt_next_count", Figures.Count(current_count))
            .SetText("txt_prev_count", $"{Held}/{Needed}")
            .SetButtonEnable("btn_plus", current_count < max_count).SetButtonEnable("btn_minus", current_count > 1);
    }

    public void OnPlusCount() => RefreshForCount(current_count + 1);
    public void OnMinusCount() => RefreshForCount(current_count - 1);
    public void OnDetailTooltipOpen(SceneObject icon) => DetailTooltip.OptionSetting(icon);
    public void OnServiceUpgradeView(SceneObject card) => BuildingCard.ServiceUpgradeView(data!.building);

    public void OnShard()
    {
        if (data == null || Held < Needed) return;
        GameEvent.Use(data.id, Needed);
        GameEvent.Obtain(data.building, current_count);
        // The buildings reach the back end before the loss of their shards does.
        USER.Archive.Instance.Flush();
        complete_action?.Invoke();
        Close();
    }
}
