using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The prize wheel. It counts the day's spins, each of which an advertisement unlocks.</summary>
public class BuildingWorkRoulette : BuildingWorkFeature
{
    const int SpinsLeft = 701, FewSpinsLeft = 702, ManySpins = 5;

    /// <summary>Spins a day.</summary>
    public int total = 8;
    [Runtime] public int count;
    /// <summary>A spin is unlocked; the reward for all of today's is taken; the wheel turns.</summary>
    [Runtime] public bool show_ads, complete_reward, isPlay;
    /// <summary>The day to which the count belongs, in ticks of the game's clock.</summary>
    [Runtime] public long time;

    int BUILDING_ROULLET_ADVERTISEMENT, BUILDING_ROULLET_PLAY_UP_TO_6;

    bool IsOfAnotherDay => time / TimeSpan.TicksPerDay != DayCount.Day;

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        BUILDING_ROULLET_ADVERTISEMENT = TownState.Instance.GetHandle(SpinsLeft, 0);
        BUILDING_ROULLET_PLAY_UP_TO_6 = TownState.Instance.GetHandle(FewSpinsLeft, 0);
        base.Init(b);
    }

    public override void Load()
    {
        base.Load();
        if (count > 0) ResetCountDaily();
        ChangeState();
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Select(_ => 0).Merge(DayCount.onTurn).Subscribe(_ => ChangeState()).AddTo(this);
    }

    public override void Save(IData stream) => stream.AddBoolean("show_ads", show_ads).AddNumber("count", count)
        .AddNumber("time", time).AddBoolean("complete_reward", complete_reward);

    public override void Load(IData stream)
    {
        show_ads = stream.GetBoolean("show_ads") ?? false;
        count = stream.GetInt("count") ?? 0;
        time = stream.GetLong("time") ?? 0;
        complete_reward = stream.GetBoolean("complete_reward") ?? false;
    }

    public void ChangeState()
    {
        bool open = (count < total || IsOfAnotherDay) && !HasCompletedWork();
        TownState.Instance.SetValue(BUILDING_ROULLET_ADVERTISEMENT, open);
        TownState.Instance.SetValue(BUILDING_ROULLET_PLAY_UP_TO_6, open && count > ManySpins && count < total);
    }

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_roulette", this);

    /// <summary>A gift that all spins of a day have earned waits until it is taken, and the next day with it.</summary>
    public void ResetCountDaily()
    {
        if (IsOfAnotherDay && (count < total || complete_reward)) ResetInfos();
    }

    public void ResetInfos()
    {
        // A postcard that was watched still gives its spin.
        complete_reward = false;
        time = DayCount.Day * TimeSpan.TicksPerDay;
        count = 0;
        Save(false);
        ChangeState();
    }
}

/// <summary>The wheel of buffs. What is on it is kept by its popup.</summary>
public class BuildingWorkRouletteBuff : BuildingWorkFeature
{
    public override bool IsSerialize() => true;

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_roulette_buff", this);
}
