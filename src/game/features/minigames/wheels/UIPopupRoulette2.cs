using System.Collections;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The wheel of buffs for tips. It is drawn anew after every game, every few hours, and for cash.</summary>
public class UIPopupRoulette2 : UIPopupBuffWheel
{
    /// <summary>Players without a clan draw from the grades so much higher.</summary>
    const int BUFF_CATEGORY_FACTOR = 10;
    const int MAX_ACTIVED_BUFF_DISPLAY_COUNT = 3;
    const float CurtainSeconds = .5f, AdmireSeconds = .7f;
    static readonly string[] temp_meesages = ["buffwheel.poor.0", "buffwheel.poor.1", "buffwheel.poor.2"];

    /// <summary>Minutes between free redraws.</summary>
    public int refresh_interval = 180;
    public int play_cost = 10, refresh_cost = 10, refresh_cost_per_count = 10, refresh_cost_max = 100;
    public SceneObject guide = null!, detail = null!;
    public Tween curtain = null!;
    public UIRepeater running = null!, details = null!;
    public UIWidgetEventEnd time_left = null!;

    bool isInited;
    long _shownSecond;

    static Buff.WHEEL saved => User.me.buff.wheel;
    static long Now => SyncTimeControl.Instance.date_time_now;
    public static bool CanPlayGame => BuffHelper.GetActivedBuffList().Count < MAX_ACTIVED_BUFF_DISPLAY_COUNT;
    public static bool IsJoinClan => GameSparksContents.Instance.clans.IsJoinClan();
    int RedrawPrice => Math.Clamp(refresh_cost + refresh_cost_per_count * saved.refreshCount, refresh_cost,
        refresh_cost_max + 1);

    public static RouletteData? GetData() =>
        GameDatabase.Instance.roulettes.FindLast(row => row.level <= User.me.info.Rank);

    public void Open(BuildingWorkRouletteBuff work) => Open();

    public void Open()
    {
        if (!isInited) InitOnetime();
        detail.Active = false;
        ShowRunning();
        curtain.PlayFromStart();
        curtain.Factor = .5f;
        RenewIfDue();
        Widgets.SetText("txt_cost", Figures.Number(play_cost)).SetPrice("btn_refresh", KZMType.BlueStone, RedrawPrice);
        Begin();
    }

    void InitOnetime()
    {
        isInited = true;
        var wheel = rouletteGame.Begin();
        saved.items.ForEach(id => wheel.AddWithId(id));
        if (wheel.GameData.Count >= item_table.Length && saved.items.TrueForAll(id => BuffHelper.Find(id) != null))
            ShowWheel(wheel.End());
        else MakeWheel();
    }

    void RenewIfDue()
    {
        if (saved.refreshTime >= Now) return;
        saved.refreshTime = SyncTimeControl.Instance.AddMinute(refresh_interval);
        saved.refreshCount = 0;
        MakeWheel();
    }

    public override void MakeWheel()
    {
        var wheel = rouletteGame.Begin();
        foreach (var buff in BuffHelper.GetActivedBuffList()) wheel.AddException(buff.id);
        foreach (var grade in item_table) wheel.Add((int)grade + (IsJoinClan ? 0 : BUFF_CATEGORY_FACTOR), false);
        ShowWheel(wheel.End());
        saved.items = rouletteData.list.ConvertAll(row => row.id);
        saved.hasClan = IsJoinClan;
        Save();
        Widgets.SetPrice("btn_refresh", KZMType.BlueStone, RedrawPrice);
    }

    public void Save() => User.me.buff.isChanged = true;

    protected override void FillSlot(UIWidgetHelper slot, BuffData buff, bool wins) =>
        slot.SetAtlasImage("img_icon", buff.resource).SetText("txt_effect", $"{buff.value}%");

    static void Describe(UIWidgetHelper entry, BuffData buff) => Describe(entry, buff, Duration(buff));

    static void Describe(UIWidgetHelper entry, BuffData buff, string time) => entry.SetAtlasImage("img_icon", buff.resource)
        .SetText("txt_description", $"{Localization.Get($"buff.{buff.behaviour}.{buff.target}")} {buff.value}%\n{time}");

    void ShowRunning()
    {
        var buffs = BuffHelper.GetActivedBuffList().Where(buff => buff.Data != null).Take(MAX_ACTIVED_BUFF_DISPLAY_COUNT);
        running.Show([.. buffs], (entry, buff) =>
        {
            entry.Name = $"{buff.id}";
            Describe(entry, buff.Data!, StringUtility.toTime(buff.time - Now));
        });
        guide.Active = CanPlayGame && !IsPlay;
    }

    protected override void Update()
    {
        // This wheel coasts twice as fast as the free one.
        Coast();
        base.Update();
        if (!isInited || _shownSecond == SyncTimeControl.Instance.EpochSeconds) return;
        _shownSecond = SyncTimeControl.Instance.EpochSeconds;
        if (!IsPlay)
        {
            RenewIfDue();
            ShowRunning();
        }
        time_left.SetByEndTimeString(true, StringUtility.toTime(Math.Max(0, saved.refreshTime - Now)),
            Localization.Get("904 Renews in"));
    }

    static bool HasRoomForBuff()
    {
        if (!CanPlayGame) UIToast.Message(Localization.Get("buffwheel.too_many"));
        return CanPlayGame;
    }

    // The buff starts with the payment, so that quitting while the wheel turns loses nothing.
    protected override bool Admit()
    {
        if (!HasRoomForBuff()) return false;
        if (User.me.info.Clover < play_cost)
        {
            UIToast.Message(Localization.Get(temp_meesages.GetRandom()!));
            return false;
        }
        var won = rouletteData.SelectedItem;
        GameEvent.Use(KZMType.Clover, play_cost);
        BuffHelper.Apply(User.me, won.buff_id, Now);
        GameEvent.Obtain(won.buff_id, won.count);
        Announce(BUFF_ACTIVE, won.buff_id);
        ForgetWheel();
        guide.Active = false;
        return true;
    }

    /// <summary>If the game ends before the curtain has fallen, the next start draws a new wheel.</summary>
    void ForgetWheel()
    {
        saved.items.Clear();
        Save();
    }

    static void Announce(GameEvent.BEHAVIOUR change, int buff)
    {
        GameEvent.Publish(change, buff, 1);
        GameEvent.onBuffUpdate.OnNext(BuffHelper.Find(buff)!);
    }

    protected override void OnStopped() => StartRoutine(Reward());

    IEnumerator Reward()
    {
        ShowRunning();
        yield return AdmireSeconds;
        UIPopupReward.Popup().Add(rouletteData.SelectedItem.buff_id, 1).Open(true);
        yield return Redraw();
    }

    IEnumerator Redraw()
    {
        isPlay = true;
        curtain.PlayFromStart();
        yield return CurtainSeconds;
        MakeWheel();
        yield return CurtainSeconds;
        isPlay = false;
        ShowRunning();
    }

    public void RefreshRoulette()
    {
        var price = new CostData(KZMType.BlueStone, RedrawPrice);
        long asked = saved.refreshTime;
        if (IsPlay || !HasRoomForBuff() || !AssetHelper.CheckCurrency(price)) return;
        UIPopupMessageCurrencySystem.Set(Localization.Get("12 Change"), "icon_buycheck_01", Localization.Get("13 Get new ones for this price?"),
            price, Pay);

        void Pay()
        {
            // The wheel may have renewed by itself while the question stood.
            if (saved.refreshTime != asked || !AssetHelper.CheckCurrency(price)) return;
            Cash.Spend(price.count, nameof(RefreshRoulette), 0, this);
            saved.refreshCount++;
            ForgetWheel();
            SoundManager2.Instance.Play("swish");
            StartRoutine(Redraw());
        }
    }

    /// <param name="target">Its name is the buff's id.</param>
    public void RemoveBuff(SceneObject target)
    {
        int id = StringUtility.GetID(target.Name);
        if (IsPlay || BuffHelper.Find(id) is not { } buff) return;
        UIPopupMessageSystem.Set(buff.name, null, Localization.Get("1200 Stop this buff?"), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
        {
            BuffHelper.Remove(User.me, id);
            GameEvent.Use(id, 1);
            Announce(BUFF_DEACTIVE, id);
            ShowRunning();
        });
    }

    public void OnOpenItemDetail()
    {
        detail.Active = true;
        details.Show(rouletteData.list.Select(row => BuffHelper.Find(row.buff_id)!), Describe);
    }

    public void OnCloseItemDetail() => detail.Active = false;

    public void OnDebugResetTime() => saved.refreshTime = 0;

    public override void OnClose()
    {
        if (!IsPlay) base.OnClose();
    }

    public override void Esc()
    {
        if (detail.Active) OnCloseItemDetail();
        else OnClose();
    }
}
