using System.Collections;
using Engine;

namespace TOWN.ALCHEMY;

/// <summary>The pot: shards become daily coins or an event's shards, and fill the mileage.</summary>
public class UIPopupAlchemyShard : UIPopupBrewing
{
    public UIAlchemyMileage mileage = null!;

    protected override int BuildingId => BuildingIds.MagicPot;
    protected override GameEvent.BEHAVIOUR Opened => GameEvent.BEHAVIOUR.POPUP_POT_OPEN;
    protected override string Icon => "icon_GuideMao4_01";

    BuildingWorkMaoPot Pot => (BuildingWorkMaoPot)work;

    public override void Open(BuildingWorkBrewing shown)
    {
        mileage.OnBuyShardEvent = () =>
        {
            list.UpdateList(MakeDataList());
            UpdateRankGhostBar();
        };
        mileage.CloseTooltip();
        base.Open(shown);
    }

    protected override IEnumerable<ITEM_DATA> MakeDataList()
    {
        GameSparksContents.Instance.building_shard.CopyInventory(out var shards);
        var locked = UIPopupShopStorage.LockShardItems;
        foreach (var shard in shards.Where(shard => !locked.Contains(shard.id)))
            if (GameDatabaseSearch.Building(shard.data?.building ?? 0) is { } data)
                yield return new(shard.id, shard.count, data);
    }

    protected override int PointsOf(DATA pick) => PotRoll.GetShardExp(pick.id, pick.count);
    protected override Color ColorOf(List<DATA> picks) => Tent.GetColor(PotRoll.IsSpecial(picks) ? 2 : 1);
    protected override string Outlook(List<DATA> picks) =>
        Localization.Format("alchemy.pot.brings", WithBuffs(PotRoll.CoinsFor(picks.Sum(PointsOf), PotRoll.IsSpecial(picks))));

    protected override void UpdateRankGhostBar()
    {
        base.UpdateRankGhostBar();
        mileage.Build(added: PotRoll.MileageFor(ChosenPoints));
    }

    protected override bool CloseOwnPanel() => !OPTION.OptionFlow.CloseFirst(mileage.tooltip);

    protected override IEnumerator Settle(List<DATA> picks, bool force_perpect)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.ALCHEMY_POT_PLAY, count: 1);
        int points = picks.Sum(PointsOf), before = AssetHelper.GetCount(PotRoll.Mileage);
        if (points > 0) GameEvent.Obtain(PotRoll.Mileage, PotRoll.MileageFor(points));
        var rewards = PotRoll.Draw(points, PotRoll.IsSpecial(picks));
        foreach (var reward in rewards.Where(reward => reward.id.IsCurrency(KZMType.DailyCoin))) reward.count = WithBuffs(reward.count);
        foreach (var reward in rewards) GameEvent.Obtain(reward.id, reward.count);
        Log(LogEventHelper.Rewards(rewards, this));
        foreach (var pick in picks) GameEvent.Use(pick.id, pick.count);
        Tent.AddExp(points);
        return Show(rewards, before);
    }

    IEnumerator Show(List<Item> rewards, int mileageBefore)
    {
        Pot.PotStart();
        UIAlchemyMergeAnimation.PlayNpcAni(Pot);
        yield return 1.5f;
        SoundManager2.Instance.Play("brew_boil");
        yield return 2.5f;
        Pot.PotStop();
        SoundManager2.Instance.Play("brew_light");
        UIAlchemyMergeAnimation.PlayNpcRewardAni();
        yield return 1f;
        yield return ShowRewards(UIPopupReward.Popup().AddList(rewards));
        Open(work);
        UIAlchemyMergeAnimation.StopNpcAni(Pot.PlaySmoke);
        mileage.PlayObtainParticle(mileageBefore);
    }
}

/// <summary>The pot's mileage. When it is full, it buys one shard of a running event.</summary>
public class UIAlchemyMileage : Component
{
    /// <summary>The type of the event items that are offered.</summary>
    const int Offered = 1;
    const float CountSeconds = 1;

    public SceneObject tooltip = null!;
    /// <summary>Plays whenever it is switched on.</summary>
    public SceneObject particle = null!;
    public Color text_color_normal = Color.White, text_color_ghost = new(1, .9f, .2f);
    [Runtime] public Action? OnBuyShardEvent;

    static int Held => AssetHelper.GetCount(PotRoll.Mileage);
    static int Goal => TownGlobalSetting.Instance.shard.pot_mileage_reward_count;

    /// <param name="added">What the chosen shards would bring.</param>
    public void Build(int added)
    {
        Object.KillTweens();
        Show(Held, added);
    }

    void Show(long held, int added) => Object.GetWidgetHelper()
        .SetImageFill("img_exp", Math.Min(1, held / (float)Goal))
        .SetImageFill("img_ghost", Math.Min(1, (held + added) / (float)Goal))
        .SetText("txt_front", $"{held + added}")
        .SetTextColor("txt_front", added > 0 ? text_color_ghost : text_color_normal)
        .SetText("txt_back", $" / {Goal}")
        .SetImageGray("img_reward", held < Goal).SetActive("wdg_effect", held >= Goal);

    public void PlayObtainParticle(int before)
    {
        if (Held <= before) return;
        particle.Active = false;
        particle.Active = true;
        Tweens.Count(before, Held, CountSeconds, value => Show(value, 0)).For(Object);
    }

    public void CloseTooltip() => tooltip.Active = false;

    public void OpenStore()
    {
        tooltip.Active = Held < Goal && !tooltip.Active;
        if (Held < Goal) return;
        var offers = PotRoll.EventShards(Offered)
            .Select(one => new UIPopupMileageShardStore.DATA(one.Shard.id, one.Shard.event_id));
        UIPopupMileageShardStore.Popup().SetType(UIPopupMileageShardStore.TYPE.POT).SetList([.. offers])
            .SetPurchaseEvent(OnBuyShardEvent).Open();
    }
}
