namespace TOWN;

/// <summary>Bears the emblem of the town's rank. It cannot be selected.</summary>
public class BuildingWorkSign : BuildingWork
{
    public override bool IsSerialize() => true;
    public override bool HasCompletedWork() => true;

    public override void Load()
    {
        base.Load();
        UpdateMark(UserHelper.GetTownRank());
    }

    public override void Visit() => UpdateMark(GameSparksVisit.data.town_rank);

    public void UpdateMark(int townRank)
    {
        var ranks = GameDatabase.Instance.deco_scores;
        var row = ranks.Find(one => one.rank == townRank) ?? ranks[0];
        SceneTownWidget.Instance.Remove(Object);
        SceneTownWidget.Instance.Add("building_sign", Object, mark, onInit: emblem => emblem.Object.GetWidgetHelper()
            .SetAtlasImage("img_rank_back", row.back_resource).SetAtlasImage("img_rank_front", row.front_resource));
    }
}
