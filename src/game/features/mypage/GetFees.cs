using Engine;
using TOWN;
using USER;

/// <summary>The part of the fee page that shows how full the fee box is and pays it out.</summary>
public class GetFees : Component
{
    const int MinutesPerDay = 1440;

    /// <summary>The piles of coins, from the smallest to the largest.</summary>
    public SceneObject[] coins = [];
    public Label feeLabel = null!, feeTotalLabel = null!, feeLeftTimeLabel = null!;
    /// <summary>What the box is, or from when on it can be emptied.</summary>
    public Label feeAboutLabel = null!;
    public Button button = null!;
    public UIPopupMypageServiceFee serviceFee = null!;
    int coinIndex;
    /// <summary>The minute for which the box was last painted.</summary>
    long _painted;

    public int currentFees => SceneTownServiceFee.Instance.Value;
    /// <summary>A young resort earns less in a day than its box would hold.</summary>
    static int Most => SceneTownServiceFee.Instance.Daily > 0 ? SceneTownServiceFee.Instance.Expected : Cap;
    static int Cap => UserHelper.GetRankData(UserHelper.GetRank()).bonus_limit;
    static ServiceFee Fees => User.me.service_fee;
    static long Now => SyncTimeControl.Instance.date_time_now;

    /// <summary>The page has opened or closed.</summary>
    public void Work(bool show)
    {
        if (show) Paint();
    }

    void Paint()
    {
        _painted = Now / TimeSpan.TicksPerMinute;
        SetLeftTimeString();
        SetFees();
    }

    /// <summary>Fees come in while the player looks.</summary>
    protected override void Update()
    {
        if (_painted != 0 && Now / TimeSpan.TicksPerMinute != _painted) Paint();
    }

    public float GetPercent() => currentFees < 1 || Most < 1 ? 0 : Math.Min((float)currentFees / Most, 1);

    public void SetFees()
    {
        coinIndex = GetPercent() switch { 0 => -1, < .2f => 0, < .6f => 1, < .8f => 2, _ => 3 };
        feeTotalLabel.Text = $"{serviceFee.list.FeesTotal:N0}";
        feeLabel.Text = $"{currentFees:N0}/{Most:N0}";
        for (int pile = 0; pile < coins.Length; pile++) coins[pile].Active = pile == coinIndex;
        var box = SceneTownServiceFee.Instance;
        button.Interactive = box.Collectable;
        feeAboutLabel.Text = box.Collectable || box.Daily == 0 ? Texts.Get("lobby.about") : Localization.Format("lobby.least", box.Least);
        Object.GetWidgetHelper().Optional.SetSlider("slider_box", GetPercent());
    }

    /// <summary>Minutes until the box is full.</summary>
    public int GetLeftTime()
    {
        if (Cap < 1) return 0;
        int map = SceneTown.map_id;
        if (serviceFee.list.FeesPerMin <= 0) return int.MaxValue;
        // Fees gather for one day, also where that leaves the box below its cap.
        int wanted = (int)Math.Min(MinutesPerDay, (Cap - Fees.GetValue(map)) / serviceFee.list.FeesPerMin);
        return wanted - MinutesSince(Fees.GetTime(map));
    }

    /// <summary>The minute that has begun counts.</summary>
    static int MinutesSince(long ticks) => (int)((Now - ticks) / TimeSpan.TicksPerMinute) + 1;

    public void SetLeftTimeString()
    {
        int minutes = GetLeftTime();
        feeLeftTimeLabel.Text = serviceFee.list.FeesTotal == 0 ? Texts.Get("390 No fees yet")
            : minutes <= 0 ? Texts.Get("391 No more fees come in")
            : Localization.Format("59 {0}", RoundedUp(minutes));
    }

    static string RoundedUp(int minutes) => minutes switch
    {
        <= 5 => 5 + Texts.Get("18 m"),
        <= 30 => 30 + Texts.Get("18 m"),
        <= MinutesPerDay => minutes / 60 + 1 + Texts.Get("24 h"),
        _ => minutes / MinutesPerDay + 1 + Texts.Get("58 d"),
    };

    public void OnCollectFees()
    {
        if (!SceneTownServiceFee.Instance.Collectable) return;
        var pile = UIPosition.Instance.GetLocalPosition(coins[0]);
        GameEvent.Publish(GameEvent.BEHAVIOUR.GOLD_OBTAIN, 0, currentFees, pile);
        Fees.SetCollectTime(Now, SceneTown.map_id);
        SceneTownServiceFee.Instance.Empty();
        SetLeftTimeString();
        if (coins.Get(coinIndex)?.Get<TweenAlpha>() is { } fade) fade.Play();
        else SetFees();
        GameEvent.Publish(GameEvent.BEHAVIOUR.SERVICE_FEE_COMPLETE, count: 1);
    }

    /// <summary>A pile has faded out.</summary>
    public void OnCoinAphaEnd(SceneObject item)
    {
        item.Active = false;
        item.EnableComponent<TweenAlpha>(false)?.Reset();
        SetFees();
    }
}
