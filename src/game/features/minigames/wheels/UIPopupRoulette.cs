using System.Collections;
using Engine;
using USER;

namespace TOWN;

/// <summary>The daily wheel: an advertisement, a spin, and a gift when all of the day's spins are made.</summary>
public class UIPopupRoulette : UIPopupOfSelection
{
    const float FullTurn = 360, AfterAdSeconds = .2f, ShowSeconds = 1;
    /// <summary>The share of a slice at each edge in which the wheel never stops.</summary>
    const float Margin = .05f;

    /// <summary>The wheel that turns, the pointer over it, and where a prize is shown.</summary>
    public SceneObject board = null!, pointer = null!, reward = null!;
    public UIRepeater slices = null!;
    public Cheer cheer = null!;
    public int round = 3;
    public float duration = 2;

    readonly Winnings _winnings = new();
    BuildingWorkRoulette? work;
    RouletteData? data;
    float start_angle;
    bool isPlay, isPlayedGame, showing_ads;
    long _shownSecond;

    BuildingWorkRoulette? Work => work != null ? work : work = SceneTown.Instance.FindBuildingWorkRoulette();
    RouletteData Data => data ??= RowInUse;
    static RouletteData RowInUse => GameDatabase.Instance.roulettes.FindLast(row => row.level <= User.me.info.Rank)!;
    float Slice => FullTurn / Data.rewards.Count;
    static RewardAdvertisement? Ads => RewardAdvertisement.Instance;

    /// <summary>The way in of the missions, which have no building at hand.</summary>
    public void Open() => Open(Work);

    public void Open(BuildingWorkRoulette? _work)
    {
        if (isPlay || showing_ads) return;
        work = _work;
        if (work == null || work.HasCompletedWork())
        {
            End(true);
            if (work != null) work.CompletedWork();
            else UIToast.Message(Localization.Get("wheel.elsewhere"));
            return;
        }
        work.ResetCountDaily();
        isPlayedGame = reward.Active = false;
        DataSetting();
        TurnTo(start_angle = Dice.Range(0, FullTurn));
        ShowInfo();
        LoadAd();
        Begin();
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_DAILY_COIN_ROULETTE_OPEN, count: 1);
    }

    public override void OnClose()
    {
        if (!showing_ads && !isPlay) base.OnClose();
    }

    public override void Close()
    {
        // Somebody else's show may still have to end, and give the sound back.
        if (Ads != null && ReferenceEquals(Ads.onSkipped?.Target, this)) Ads.Reset();
        // A guest who offers an advertisement cannot be asked for it while none is ready.
        LoadAd();
        if (isPlayedGame) DataChange();
        base.Close();
    }

    protected override void OnDisable()
    {
        _winnings.Settle();
        isPlay = showing_ads = false;
        if (work != null) work.isPlay = false;
    }

    void DataSetting()
    {
        data = RowInUse;
        slices.Show(data.rewards.Index(), (slice, entry) =>
        {
            slice.Object.Angles = new(0, 0, Slice * (entry.Index + .5f));
            slice.SetItemImage("img_icon", entry.Item.id)
                .SetText("txt_count", Figures.Number(entry.Item.count));
        });
        Widgets.SetAtlasImage("img_gift", AssetHelper.GetResource(data.completeRewards[0].id));
    }

    void DataChange()
    {
        if (data != RowInUse) DataSetting();
    }

    void TurnTo(float angle) => board.Angles = new(0, 0, -angle);

    void ShowInfo()
    {
        var day = Work!;
        bool done = day.count >= day.total;
        Widgets.SetText("txt_gauge", Figures.Progress(day.count, day.total))
            .SetImageFill("img_gauge", Math.Min(1, day.count / (float)day.total))
            .SetActive("btn_spin", isPlay || day.show_ads && !day.complete_reward).SetActive("img_light", !isPlay)
            .SetActive("btn_reward", done && !isPlay && !day.complete_reward)
            .SetActive("img_taken", day.complete_reward)
            .SetActive("btn_ads", !isPlay && (day.complete_reward || !day.show_ads && !done));
        Widgets.Get<Button>("btn_spin").Interactive = !isPlay;
        Widgets.Get<Engine.Widget>("btn_ads").Grey = day.complete_reward;
    }

    protected override void Update()
    {
        long second = TimeControl.Now / TimeSpan.TicksPerSecond;
        if (work == null || second == _shownSecond) return;
        _shownSecond = second;
        Widgets.SetText("txt_left",
            StringUtility.toTime(TimeControl.LeftOfDay));
        if (isPlay || showing_ads) return;
        work.ResetCountDaily();
        ShowInfo();
        LoadAd();
    }

    static void LoadAd()
    {
        if (Ads != null && !Ads.IsRequest()) Ads.Load();
    }

    public void OnShowAds()
    {
        if (showing_ads) return;
        if (Work!.count >= Work.total || Work.complete_reward) UIToast.Message(Localization.Get("wheel.no_more_ads"));
        else if (Ads != null && Ads.IsLoaded())
        {
            showing_ads = true;
            Ads.onFinished = OnAdsFinished;
            Ads.onSkipped = OnAdsSkipped;
            Ads.onFailed = OnAdsFailed;
            Ads.Show();
        }
        else UIToast.Message(Localization.Get("wheel.no_ad"));
    }

    public void OnAdsFinished()
    {
        OnAdsSkipped();
        Work!.show_ads = true;
        Work.Save(true);
        ShowInfo();
    }

    // The key that ended the advertisement must not close the wheel too.
    public void OnAdsSkipped() => Tweens.After(AfterAdSeconds, () => showing_ads = false).For(Object);
    public void OnAdsFailed() => OnAdsSkipped();

    public void OnPlay()
    {
        if (isPlay) return;
        if (Work!.count >= Work.total)
        {
            UIToast.Message(Localization.Get("wheel.no_more_spins"));
            return;
        }
        StartRoutine(_PlayRoulette(Weights.Draw(Data.rewards.Select(slice => slice.rate))));
        GameEvent.Publish(GameEvent.BEHAVIOUR.DAILYCOIN_ROULETTE_PLAY, count: 1);
    }

    IEnumerator _PlayRoulette(int index)
    {
        var slice = Data.rewards[index];
        var won = new Item(AssetHelper.SelectID(User.me.info.Rank, slice.id), slice.count);
        _winnings.Book(won.id, won.count);
        isPlay = Work!.isPlay = true;
        Work.count++;
        Work.show_ads = false;
        Work.Save(true);
        Work.ChangeState();
        ShowInfo();
        yield return Spin(Slice * (index + Dice.Range(Margin, 1 - Margin)) + round * FullTurn);
        SoundManager2.Instance.Play("win_small");
        cheer.Play();
        yield return won.id == slice.id ? ShowPrize(won) : ShowBox(slice.id, won);
        isPlay = Work.isPlay = false;
        isPlayedGame = true;
        ShowInfo();
    }

    IEnumerator Spin(float end)
    {
        float start = start_angle;
        int passed = (int)(start / Slice);
        start_angle = end % FullTurn;
        return UI.Progress.Over(duration, t =>
        {
            float angle = float.Lerp(start, end, Ease.OutExpo.At(t));
            TurnTo(angle);
            int slice = (int)(angle / Slice);
            if (slice != passed) WheelPointer.Flick(pointer);
            passed = slice;
        });
    }

    IEnumerator ShowPrize(Item won)
    {
        reward.Active = true;
        reward.GetWidgetHelper().SetItem(won.id, won.count);
        yield return ShowSeconds;
        _winnings.Fly(reward);
        reward.Active = false;
    }

    IEnumerator ShowBox(int box, Item won)
    {
        _winnings.HandOver();
        var dialog = UIPopupReward.Popup().SetTitle(AssetHelper.GetName(box)).Add(won).Open(true);
        while (dialog.Object.Active) yield return null;
    }

    public void OnGetCompleteReward()
    {
        if (Work!.complete_reward || Work.count < Work.total) return;
        foreach (var gift in Data.completeRewards) GameEvent.Obtain(gift.id, gift.count);
        Work.complete_reward = true;
        Work.Save(true);
        UIPopupReward.Popup().SetTitle(AssetHelper.GetName(Data.completeRewards[0].id)).AddList(Data.completeRewards)
            .Open(true);
        ShowInfo();
    }

    public void OnViewToolTip(SceneObject obj)
    {
        UIWidgetToggleViewer.Instance.Open(obj, new(0, -40, 0));
        UIWidgetToggleViewer.Instance.view_simple_reward(Data.completeRewards);
    }
}

static class WheelPointer
{
    const float Swing = 22, Seconds = .18f;

    /// <summary>A peg of the wheel has struck it.</summary>
    public static void Flick(SceneObject pointer)
    {
        SoundManager2.Instance.Play("wheel_tick");
        pointer.KillTweens();
        pointer.Angles = new(0, 0, Swing);
        pointer.RotateLocalTo(default, Seconds);
    }
}
