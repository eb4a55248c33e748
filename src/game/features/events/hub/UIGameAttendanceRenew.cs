using System.Collections;
using Engine;
using DAY = AttendanceRenewRewardData.REWARD;

namespace TOWN;

/// <summary>The fourteen days that begin again after the last. Opening the page claims the day.</summary>
public class UIGameAttendanceRenew : UIPopupGameEvents.UIItem
{
    [Record]
    public class BOARD
    {
        /// <summary>The presents of a day share its card: the fewer, the larger.</summary>
        static readonly float[] ScaleByItems = [1, 1.4f, 1, .78f];

        static int MostItems => ScaleByItems.Length - 1;

        public UIRepeater list = null!;

        static List<DAY> Days => GameDatabase.Instance.attendance_renew_rewards
            .FindLast(row => row.rank <= (Attendance.renew?.rank ?? 0))?.rewards ?? [];

        public static DAY? Day(int index) => Days.ElementAtOrDefault(index);

        public void Build()
        {
            bool able = Attendance.IsGetAbleForRenew();
            list.Show(Days.Index(), (cell, day) => Paint(cell, day.Item, able, day.Index));
        }

        static void Paint(UIWidgetHelper cell, DAY day, bool able, int index)
        {
            // On the day of the last present the board is full, and it is empty again in the morning.
            int next = Attendance.renew is { index: 0, time: > 0 } && !able ? GameSparksAttendance.RENEW.Days : Attendance.renew?.index ?? 0;
            bool claimable = able && index == next;
            cell.Object.Name = $"day_{index}";
            cell.SetText("txt_daily", $"D{index + 1}").SetImageVisible("img_comp", index < next).SetActive("img_play", claimable);
            cell.Object.Get<HitArea>()!.Enabled = claimable;
            cell.GetObject("wdg_items")!.Scale = new(ScaleByItems[Math.Min(day.items.Count, MostItems)]);
            for (int i = 0; i < MostItems; i++)
            {
                cell.SetActive("wdg_item_", i, i < day.items.Count);
                if (day.items.ElementAtOrDefault(i) is not { } item) continue;
                cell.SetItemImage("img_icon_", i, item.id).SetText("txt_count_", i, Figures.Count(item.count));
                cell.GetObject("img_icon_", i)!.Get<HitArea>()!.Enabled = !claimable;       // a click there collects the day
            }
        }

        public void ObtainSequence(int day) => list.Object.Children[day].GetWidgetHelper()
            .SetImageVisible("img_comp", true).SetActive("img_play", false).PlayTween("img_comp");
    }

    [Record]
    public class BOTTOM
    {
        public Label desc_label = null!, button_label = null!;
        /// <summary>When the next day begins.</summary>
        public SceneObject next = null!;

        public void Refresh()
        {
            if (Attendance.renew != null) Setting(Attendance.IsGetAbleForRenew());
        }

        void Setting(bool claimable)
        {
            desc_label.Text = Localization.Get(claimable ? "1327 Collect today's reward." : "359 Today's gift is yours.");
            button_label.Text = Localization.Get(claimable ? "61 Collect" : "3");
            next.Active = !claimable;
            next.GetWidgetHelper().SetCountdown("txt_next", Deadline.EndOfUtcDay);
        }
    }

    public BOARD board = new();
    public BOTTOM bottom = new();

    [Runtime] public bool IsChangeBoard;

    Routine? _change;
    bool _isClaimable;

    static GameSparksAttendance Attendance => GameSparksContents.Instance.attendance;

    public override void Open(SceneObject root)
    {
        base.Open(root);
        Refresh();
        IsChangeBoard = false;
        Reward(Attendance.renew?.index ?? 0);
    }

    /// <summary>The next day may begin while the page is open.</summary>
    protected override void Update()
    {
        if (!_isClaimable && Attendance.IsGetAbleForRenew()) Refresh();
    }

    void Refresh()
    {
        _isClaimable = Attendance.IsGetAbleForRenew();
        board.Build();
        bottom.Refresh();
    }

    public void OnReward(SceneObject cell) => Reward(StringUtility.GetIndex(cell.Name));

    /// <summary>Claims the day, or closes the hub when there is nothing left to claim.</summary>
    public void OnConfirm()
    {
        if (Attendance.IsGetAbleForRenew()) Reward(Attendance.renew!.index);
        else ClosePopup();
    }

    public void Reward(int index)
    {
        if (!Attendance.IsGetAbleForRenew() || !Attendance.IsWait() || index != Attendance.renew!.index) return;
        Attendance.OnRenewUpdate(OnRewardEvent, OnRewardFailEvent);
    }

    void OnRewardEvent()
    {
        _isClaimable = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.ATTENDANCE_CHECK_DAILY_RENEW, count: 1);
        int next = Attendance.renew!.index, day = (next == 0 ? GameSparksAttendance.RENEW.Days : next) - 1;
        var items = (BOARD.Day(day)?.items ?? []).SelectMany(Contents).ToList();
        int cash = items.Where(item => MissionRewards.IsCash(item.id)).Sum(item => item.count);
        UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(items).SetComplete(() =>
        {
            if (cash > 0) MissionRewards.LogCash("출석부 보상", cash, this);
            Collected(day);
        }).Open(false);
        Attendance.Receipt(KZMEvent.DAILY_RENEW);
        RefreshBadge();
    }

    IEnumerable<Item> Contents(Item item)
    {
        if (item.id.Is(KZMType.Gacha)) return MissionRewards.Unpack(new(item.id, item.count, 0));
        if (!MissionRewards.IsCash(item.id)) MissionRewards.Log("", new(item.id, item.count, 0), this);
        return [item];
    }

    void Collected(int day)
    {
        if (!Object.ActiveInTree) return;
        // The day before may have turned out to be taken as well.
        board.Build();
        board.ObtainSequence(day);
        bottom.Refresh();
        if (Attendance.renew!.index != 0) return;
        IsChangeBoard = true;
        _change?.Stop();
        _change = StartRoutine(ChangeBoard());
    }

    IEnumerator ChangeBoard()
    {
        yield return 1f;
        board.Build();
        IsChangeBoard = false;
    }

    void OnRewardFailEvent()
    {
        Refresh();
        RefreshBadge();
    }
}
