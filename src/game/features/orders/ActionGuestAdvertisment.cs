using System.Collections;
using Engine;
using R3;
using static System.TimeSpan;
using static GameEvent.BEHAVIOUR;
using static NetEventFirebaseRemoteConfig;

namespace TOWN;

/// <summary>
/// Now and then has a seated guest offer a reward for watching an advert: the day's list first, then drawn ones.
/// </summary>
public partial class ActionGuestAdvertisment : ActionBase
{
    public enum STATE { WAIT, LOADING, LOADED }

    const float CheckWhileLoading = 10, LongestLoad = 60;
    const int WatchesOfTheList = 7, HourOfReset = 4;

    public static ActionGuestAdvertisment Instance { get; private set; } = null!;
    public static STATE state { get; private set; }

    /// <summary>Seconds between checks.</summary>
    public float interval = 30;
    public readonly List<ITEM> list = [];

    WatchData? data;
    bool active;
    double check_time;

    public int WatchMaxCount => Setting.advertisment_watch_count;

    static TownGlobalSetting.GUEST Setting => TownGlobalSetting.Instance.guest;
    static GameSparksPurchase gs => GameSparksContents.Instance.purchase;
    static GameSparksPurchase.ADV adv => gs.adv;
    static RewardAdvertisement Placement => RewardAdvertisement.Instance!;
    static long Now => SyncTimeControl.Instance.date_time_now;

    bool IsBonusPhase => data != null && adv.data_index >= data.list.Count;

    /// <summary>A guest's offer.</summary>
    /// <param name="data_id">The level of the day's row.</param>
    /// <param name="data_index">How many adverts had been watched that day.</param>
    public sealed record ITEM(
        NPCGuest guest, ServiceSlotBase slot, int data_id, int data_index, WatchData data, long time)
    {
        public bool IsBonus => data_index >= data.list.Count;
        public Item Reward => IsBonus ? adv.GetReward() : data.list[data_index];
    }

    /// <summary>Whoever rises in level during the day keeps the list with which it began.</summary>
    public static WatchData? RowOfTheDay => RowOf(HasBegunToday ? adv.data_rank : UserHelper.GetRank());
    public static int WatchedToday => HasBegunToday ? adv.data_index : 0;
    /// <summary>The day's list begins with its first offer, which may come long after midnight.</summary>
    static bool HasBegunToday => adv.reset_time / TicksPerDay == DayCount.Day;

    public static WatchData? RowOf(int level) => GameDatabase.Instance.watchs.FindLast(row => row.rank <= level);

    protected override void Awake()
    {
        Instance = this;
        state = STATE.WAIT;
        SceneTownActions.Instance.Register(this);
        if (Placement == null) return;
        Placement.onLoaded += OnAdsLoaded;
        Placement.onFailed += OnAdsFailed;
    }

    protected override void OnDestroy()
    {
        if (Placement == null) return;
        Placement.onLoaded -= OnAdsLoaded;
        Placement.onFailed -= OnAdsFailed;
    }

    protected override void Start()
    {
        GameEvent.onLoadTown.Subscribe(_ => active = false).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => Activate()).AddTo(this);
        GameEvent.Receive(ADV_REWARD_EXTRA_SHOW).Subscribe(_ => RemoveAll()).AddTo(this);
    }

    void Activate()
    {
        active = true;
        check_time = Time.Now + interval;
    }

    protected override void OnPause(bool paused) => check_time = 0;

    // Several things change at once, and belong to one deed.
    static void AskForSave() => USER.Archive.Instance.WriteLater(gs.SET_ADVERTISEMENT);

    /// <summary>Guests make such offers from a level on. Nothing speaks of them before.</summary>
    public static bool IsOpen => UserHelper.GetRank() >= Setting.advertisment_rank;

    public bool IsShow() => list.Count > 0;
    public bool IsLoaded() => Placement != null && Placement.IsLoaded();
    public bool IsRequest() => Placement != null && Placement.IsRequest();

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (!active || !SceneTown.owner || check_time > Time.Now) return;
        if (!GlobalPropertiesHelper.GetBoolean("advertisment_android_enabled", false)) return;
        check_time = Time.Now + interval;
        if (!IsOpen) return;
        if (list.Count >= Setting.advertisment_guest_count) RemoveStale(tick);
        else if (tick >= adv.cool_time && GetDataID(DayCount.Day * TicksPerDay)) OfferOrLoad(tick);
    }

    void RemoveStale(long tick)
    {
        if (UIPopupRoot.Instance.IsOpen(UIPopupGuest.PopupName)) return;
        foreach (var item in list.FindAll(item => item.time / TicksPerDay != tick / TicksPerDay)) Remove(item.guest);
    }

    void OfferOrLoad(long tick)
    {
        if (IsLoaded()) AddGuest(tick);
        else if (state != STATE.LOADING && Placement != null)
        {
            state = STATE.LOADING;
            check_time = Time.Now + CheckWhileLoading;
            StopRoutine(nameof(_Load));
            StartRoutine(nameof(_Load));
        }
    }

    IEnumerator _Load()
    {
        if (!IsLoaded() && !IsRequest()) Placement.Load(false);
        double limit = Time.Now + LongestLoad;
        while (Time.Now < limit && !IsLoaded() && state == STATE.LOADING) yield return null;
        state = IsLoaded() ? STATE.LOADED : STATE.WAIT;
    }

    public void OnAdsLoaded()
    {
        state = STATE.LOADED;
        check_time = Time.Now;
        SetCoolTime(Now);
    }

    public void OnAdsFailed()
    {
        state = STATE.WAIT;
        check_time = Time.Now + AdvertisementGuestNoFillTime();
        UpdateCoolTime(AdvertisementGuestNoFillTime());
    }

    /// <summary>Whether there is something left to offer today. The first call of a day begins its list.</summary>
    public bool GetDataID(long now)
    {
        if (adv.reset_time / TicksPerDay != now / TicksPerDay)
        {
            data = RowOf(UserHelper.GetRank());
            adv.reset_time = now;
            adv.data_index = 0;
            adv.data_rank = data?.rank ?? adv.data_rank;
            AskForSave();
        }
        data ??= RowOf(adv.data_rank);
        return data != null && (!IsBonusPhase || AdvertisementGuestExtraEnable() && data.bonus.Count > 0);
    }

    public long GetNextResetTime(long now) => (now / TicksPerDay + 1) * TicksPerDay + HourOfReset * TicksPerHour;

    /// <summary>The seats whose guests could make the offer.</summary>
    public List<ServiceSlotBase> CollectGuest()
    {
        List<ServiceSlotBase> seats = [];
        foreach (var member in SceneTownGroup.Instance.service_order.GetComponent<ECS.BuildingWorkServiceOrder>())
            if (member.work != null) seats.AddRange(member.work.slots.Where(seat => CanOffer(seat.guest)));
        return seats;
    }

    bool CanOffer(NPCGuest? guest) =>
        guest != null && !guest.busy && guest.HasValue(GuestKey.Building) && Find(guest) == null;

    public ITEM? Find(NPCGuest guest) => list.Find(item => item.guest == guest);

    void AddGuest(long tick)
    {
        if (CollectGuest().GetRandom() is not { guest: { } guest and not NPCGuestVIP } seat) return;
        var item = new ITEM(guest, seat, adv.data_rank, adv.data_index, data!, tick);
        long index = seat.work.building.Index;
        int slot = seat.GetIndex();
        guest.busy = true;
        var bubble = SceneTownWidget.Instance.Add(
            "service_advertising", seat.Object, seat._transform, _ => OnSelect(index, slot));
        if (bubble is NPCServiceAdvertising marker)
        {
            marker.index = index;
            marker.slot = slot;
            marker.board.Color = marker.colors[item.IsBonus ? 1 : 0];
        }
        list.Add(item);
        state = STATE.WAIT;
        GameEvent.Publish(GUEST_ADVERTISMENT_ADD, SceneTown.map_id);
    }

    public void OnSelect(long id, int slot)
    {
        var seat = BuildingHelper.FindServiceSlot(id, slot);
        if (seat != null && list.Find(item => item.slot == seat) is { } offer)
            UIPopupRoot.Instance.Open(UIPopupGuest.PopupName, (long)offer.guest.ID);
    }

    public void Remove(NPCGuest guest)
    {
        if (Find(guest) is not { } item) return;
        guest.busy = false;
        SceneTownWidget.Instance.Remove(item.slot.Object);
        list.Remove(item);
    }

    public void RemoveAll()
    {
        foreach (var item in list.ToArray()) Remove(item.guest);
    }

    public override bool ExitGuest(NPCGuest guest)
    {
        if (Find(guest) == null) return false;
        Remove(guest);
        UpdateCoolTime();
        return true;
    }

    /// <summary>No new offer is made before this tick.</summary>
    public void SetCoolTime(long ticks)
    {
        adv.cool_time = ticks;
        AskForSave();
    }

    public void UpdateCoolTime(int seconds) => SetCoolTime(SyncTimeControl.Instance.AddSecond(seconds));

    public void UpdateCoolTime() =>
        UpdateCoolTime(IsBonusPhase ? AdvertisementGuestExtraCoolTime() : Setting.advertisment_cool_time);

    /// <summary>The offer was declined.</summary>
    public void Waste() => UpdateCoolTime(Setting.advertisment_waste_time);

    public void UpdateWatchCount()
    {
        adv.data_index++;
        if (adv.data_index >= WatchesOfTheList) DrawBonus();
        if (adv.data_index == 1) PauseInterstitials();
        AskForSave();
        if (adv.data_index == WatchesOfTheList) GameEvent.Publish(APP_RATE_US_CHECK);
        LogEventHelper.KPI_BonusAdsWatchCount(adv.data_index - WatchesOfTheList);
    }

    void DrawBonus()
    {
        var chances = new Chances<WatchData.BONUS>();
        foreach (var entry in data?.bonus ?? []) chances.Push(entry.rate, entry);
        if (chances.Get() is not { } bonus) return;
        bool high = Dice.Range(0, 100) < bonus.hi_rate;
        adv.reward_id = bonus.id;
        adv.reward_count = high ? Dice.Range(bonus.mid, bonus.max + 1) : Dice.Range(bonus.min, bonus.mid + 1);
    }

    static void PauseInterstitials()
    {
        long pause = InterstitialAdvertisement.cool_time_after_reward * TimeControl.echoTickPerHour;
        long until = SyncTimeControl.Instance.epoch_now + pause;
        if (InterstitialAdvertisement.next_ad_time >= until) return;
        InterstitialAdvertisement.next_ad_time = until;
        adv.next_ad_time = until;
    }
}
