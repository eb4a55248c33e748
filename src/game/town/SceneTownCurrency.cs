using Engine;
using R3;

namespace TOWN;

/// <summary>What the HUD's counters show. It is kept apart from the player's record, so that a reward can be added when its flight lands.</summary>
public class SceneTownCurrency : Singleton<SceneTownCurrency>
{
    /// <summary>The counters have been taken from the record: a change is now a gain or a loss.</summary>
    [Runtime] public bool initialize;
    public readonly ReactiveProperty<int> exp = new(), town_exp = new(), coin = new(), cash = new(), bell = new(), heart = new(), clover = new();
    public readonly ReactiveProperty<int> point = new(), daily_coin = new(), club_coin = new(), vip_coin = new();

    /// <summary>Levels whose gifts the player has, and the counters do not show yet: they fly from the level's page.</summary>
    public readonly HashSet<int> Unshown = [];

    protected override void Begin()
    {
        GameEvent.onLoadComplete.Subscribe(_ => ReadRecord()).AddTo(this);
        // The level's gauge jumps to the record then, and no page opens.
        GameEvent.Receive(GameEvent.BEHAVIOUR.EXP_UPDATE).Subscribe(_ => Unshown.ToList().ForEach(ShowGifts)).AddTo(this);
    }

    /// <summary>The page waits while another window is open or something is placed. There the player must see what he can spend.</summary>
    protected override void Update()
    {
        if (Unshown.Count == 0 || SceneTown.Instance == null || UIPopupRoot.Instance == null) return;
        if (SceneTown.Instance.EditMode || UIPopupRoot.Instance.GetOpenList() is not (null or UIPopupRankup2)) Unshown.ToList().ForEach(ShowGifts);
    }

    /// <summary>The gifts of this level will not fly any more.</summary>
    public void ShowGifts(int level)
    {
        if (!Unshown.Remove(level)) return;
        foreach (var gift in UserHelper.GetRankRewards(level)) Add(gift.id, gift.count);
    }

    /// <summary>A currency without a counter is ignored.</summary>
    public void Add(KZMType currency, int value)
    {
        // Below 0 for a moment, when more is spent than has landed.
        if (Counter(currency) is { } counter) counter.Value = (int)Math.Min(int.MaxValue, (long)counter.Value + value);
    }

    public void Add(int type, int value) => Add((KZMType)type, value);

    void ReadRecord()
    {
        initialize = false;
        Unshown.Clear();
        foreach (var currency in Enum.GetValues<KZMType>())
            if (Counter(currency) is { } counter) counter.Value = AssetHelper.GetCount((int)currency);
        initialize = true;
    }

    public ReactiveProperty<int>? Counter(KZMType currency) => currency switch
    {
        KZMType.Exp => exp,
        KZMType.TownExp => town_exp,
        KZMType.Gold => coin,
        KZMType.BlueStone => cash,
        KZMType.Bell => bell,
        KZMType.Heart => heart,
        KZMType.Clover => clover,
        KZMType.Point => point,
        KZMType.DailyCoin => daily_coin,
        KZMType.ClubCoin => club_coin,
        KZMType.VipCoin => vip_coin,
        _ => null,
    };
}
