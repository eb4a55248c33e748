using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Bears the emblem of the town's rank. It cannot be selected.</summary>
public class BuildingWorkSign : BuildingWork
{
    const int AchievementLevel = 6;

    /// <summary>The town takes part in the sales competition, and in its league.</summary>
    public bool join_sales, join_sales_league;

    DecoScoreData _rank = null!;

    public override bool IsSerialize() => true;
    public override bool HasCompletedWork() => true;
    /// <summary>A tap is answered by the name of the rank.</summary>
    public override void CompletedWork() => UIToast.Message(_rank.name, Object);

    protected override void Start()
    {
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => RequestChallengeSalesJoin()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.TOWNRANK_UP).Where(_ => SceneTown.owner)
            .Subscribe(_ => UpdateMark(UserHelper.GetTownRank())).AddTo(this);
    }

    public override void Load()
    {
        base.Load();
        UpdateMark(UserHelper.GetTownRank());
    }

    public override void Visit() => UpdateMark(GameSparksVisit.data.town_rank);

    public void UpdateMark(int townRank)
    {
        var ranks = GameDatabase.Instance.deco_scores;
        var row = _rank = ranks.Find(one => one.rank == townRank) ?? ranks[0];
        SceneTownWidget.Instance.Remove(Object);
        SceneTownWidget.Instance.Add("building_sign", Object, mark, onInit: emblem => emblem.Object.GetWidgetHelper()
            .SetAtlasImage("img_rank_back", row.back_resource).SetAtlasImage("img_rank_front", row.front_resource));
    }

    public void RequestChallengeSalesJoin() => join_sales = join_sales_league = true;

    /// <summary>The reward of an achievement waits for the player whose town is shown.</summary>
    public static bool CheckedAchievement() =>
        SceneTown.done && User.current.info.Rank >= AchievementLevel && User.current.achievement.IsComplete();
}
