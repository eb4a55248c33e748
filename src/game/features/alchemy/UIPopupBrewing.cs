using System.Collections;
using Engine;

namespace TOWN.ALCHEMY;

/// <summary>
/// What the tent and the pot share: material is chosen, a price is paid, and the window makes way for a short show.
/// All is settled before the show begins, so that leaving in the middle of it loses nothing.
/// </summary>
public abstract class UIPopupBrewing : UIPopupBase
{
    public SceneObject window = null!;
    public UIAlchemyList list = null!;
    public UIAlchemySelect select = null!;
    public UIAlchemyRank rank = null!;
    public UIAlchemyMergeAnimation merge_animation = null!;

    protected BuildingWorkBrewing work = null!;
    protected bool is_playing;

    protected static BuildingWorkAlchemy Tent => SceneTown.Instance.FindBuildingWorkAlchemy()!;

    protected abstract int BuildingId { get; }
    protected abstract GameEvent.BEHAVIOUR Opened { get; }
    /// <summary>Mao's picture in the question.</summary>
    protected abstract string Icon { get; }
    protected virtual string Question => "238 Start the alchemy?";
    protected virtual Item Price => Tent.RankData.currency;
    protected virtual string Action => "alchemy_use";
    protected virtual bool OffersAdvert => RewardAdvertisement.CheckExtraReward();
    protected virtual bool KeepsLogs => true;

    protected abstract IEnumerable<ITEM_DATA> MakeDataList();
    protected abstract int PointsOf(DATA pick);
    protected abstract Color ColorOf(List<DATA> picks);
    /// <summary>What will come out, as a sentence.</summary>
    protected abstract string Outlook(List<DATA> picks);

    /// <summary>Draws, grants and takes at once; what it gives back shows that.</summary>
    protected abstract IEnumerator Settle(List<DATA> picks, bool force_perpect);

    /// <summary>Some days bring more daily coins.</summary>
    protected static int WithBuffs(int coins) => BuffHelper.BonusStarInAlchemy(USER.User.me, coins, SyncTimeControl.Instance.date_time_now);

    protected static string WithBuffs((int Fewest, int Most) coins) => Figures.Range(WithBuffs(coins.Fewest), WithBuffs(coins.Most));

    protected int ChosenPoints => select.SelectList.Sum(PointsOf);

    public void Open() => Open((BuildingWorkBrewing)SceneTown.Instance.FindBuilding(BuildingId)!.goWork!);

    public virtual void Open(BuildingWorkBrewing shown)
    {
        work = shown;
        is_playing = false;
        window.Active = true;
        merge_animation.Close();
        EventManager.Instace.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        Widgets.SetText("txt_title", work.building.data!.name).SetPrice("btn_merge", Price.id, Price.count);
        list.Open(MakeDataList());
        select.onChange = UpdateRankGhostBar;
        OnReset();
        work.TurnOnCamera();
        Begin();
        GameEvent.Publish(Opened, count: 1);
    }

    public virtual void OnReset() => select.Clear();

    protected virtual void UpdateRankGhostBar()
    {
        list.Refresh();
        select.Tint(ColorOf(select.SelectList));
        rank.Set(Tent, ChosenPoints);
        Widgets.SetImageGray("btn_merge", select.SelectList.Count == 0);
    }

    public void OnMerge()
    {
        if (select.SelectList.Count == 0) UIToast.Message(Localization.Get("304 Choose materials first."));
        else OpenMergeConfirmPopup(select.SelectList);
    }

    protected virtual void OpenMergeConfirmPopup(List<DATA> picks)
    {
        string title = work.building.data!.name, question = $"{Localization.Get(Question)}\n{Outlook(picks)}";
        var price = new CostData((KZMType)Price.id, Price.count);
        if (OffersAdvert) UIPopupMessageCurrencySystem.SetWithAdv(title, Icon, question, price, Paid, Watched, false);
        else UIPopupMessageCurrencySystem.Set(title, Icon, question, price, Paid, false);

        void Paid()
        {
            if (!CheckStock(picks) || !AssetHelper.CheckCurrency(price)) return;
            Pay(price);
            Play(picks, force_perpect: false);
        }

        void Watched()
        {
            if (CheckStock(picks)) Play(picks, force_perpect: true);
        }
    }

    protected virtual void Pay(CostData price) => GameEvent.Use(price);

    /// <summary>False when something that was chosen has gone meanwhile; the list is then shown anew.</summary>
    bool CheckStock(List<DATA> picks)
    {
        if (CheckCount(picks)) return true;
        UIToast.Message(Localization.Get("1214 This has changed. Please..."));
        Open(work);
        return false;
    }

    protected virtual bool CheckCount(List<DATA> picks)
    {
        var held = MakeDataList().ToLookup(entry => (entry.id, entry.key), entry => entry.count);
        return picks.GroupBy(pick => (pick.id, pick.key), pick => pick.count)
            .All(chosen => chosen.Sum() <= held[chosen.Key].Sum());
    }

    void Play(List<DATA> picks, bool force_perpect)
    {
        LogEvent.SendAction(Action);
        StopRoutines();
        is_playing = true;
        window.Active = false;
        // The line around the selected building would be drawn through the steam.
        SceneTownSelect.Instance.Unselect();
        var show = Settle(picks, force_perpect);
        Tent.Save(true);
        merge_animation.Play(picks);
        StartRoutine(show);
    }

    /// <summary>Shows what has been granted, and waits until the player has seen it.</summary>
    protected IEnumerator ShowRewards(UIPopupReward dialog)
    {
        dialog.SetTitle(work.building.data!.name).Open(true);
        while (dialog.Object.Active) yield return null;
    }

    protected void Log(LogEvent.GameLogItem entry)
    {
        if (KeepsLogs) entry.AddTimeStamp().Send(immediate: false);
    }

    protected static LogEvent.GameLogItem Entry(string type) => LogEvent.GetGameLogItem().AddString("type", type);

    public override void Esc()
    {
        if (!is_playing && list.ESC() && CloseOwnPanel()) Close();
    }

    /// <summary>True when nothing else was open.</summary>
    protected abstract bool CloseOwnPanel();

    public void OnClose() => Close();

    public void Close()
    {
        if (is_playing) return;
        End(true);
        SceneTown.BuildingLandUnselect();
    }

    protected override void OnDisable()
    {
        if (work != null) work.TurnOffCamera();
    }
}
