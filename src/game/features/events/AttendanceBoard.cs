using System.Collections;
using Engine;
using UI;

namespace TOWN;

/// <summary>
/// A row of days of which the player checks one a day. The attendance service has the count; this paints it, and pays and shows the
/// reward of the day that was checked last.
/// </summary>
[Record]
public class AttendanceBoard
{
    const int FirstBuilding = 50000, LastBuilding = 59999;
    const long MailWaits = 7 * TimeSpan.MillisecondsPerDay;

    /// <summary>All days but the last, and the last.</summary>
    public UIRepeater items = null!;
    public SceneObject last_item = null!;

    /// <summary>What came out of the boxes of this day, in order.</summary>
    readonly Queue<int> random_reward_list = [];
    /// <summary>What is booked and has not been shown: the counters do not have it yet.</summary>
    readonly List<Item> _unseen = [];

    KZMEvent _kind;
    List<AttendanceData.REWARD> _rewards = [];

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksAttendance Attendance => Services.attendance;

    int Count => Attendance.GetCount(_kind);
    AttendanceData.REWARD? Checked => _rewards.ElementAtOrDefault(Count - 1);

    /// <param name="table">Its first row is the board.</param>
    public void Build(KZMEvent kind, List<AttendanceData> table)
    {
        _kind = kind;
        _rewards = table.FirstOrDefault()?.rewards ?? [];
        if (_rewards.Count == 0) return;
        items.Show(_rewards.SkipLast(1).Index(), (cell, day) => FillData(cell, day.Item, day.Index));
        FillData(last_item.GetWidgetHelper(), _rewards[^1], _rewards.Count - 1);
    }

    void FillData(UIWidgetHelper cell, AttendanceData.REWARD reward, int day)
    {
        cell.Object.Name = $"day_{day}";
        cell.SetText("txt_day", $"D{day + 1}").SetAtlasImage("img_icon", reward.resource)
            .SetText("txt_count", reward.count > 1 ? $"{reward.count:N0}" : "").SetText("txt_name", AssetHelper.GetName(reward.id))
            .SetImageVisible("img_clear", day < Count)
            .SetActive("img_service_show_back", reward.id is >= FirstBuilding and <= LastBuilding)
            .SetActive("img_now", day == Count && !Attendance.GetCheck(_kind));
    }

    public int RewardAt(SceneObject cell) => _rewards.ElementAtOrDefault(StringUtility.GetIndex(cell.Name))?.id ?? 0;

    /// <summary>The last checked day gets its stamp.</summary>
    public void ObtainSequence() => (Count < _rewards.Count ? items.Object.Children[Count - 1] : last_item)
        .GetWidgetHelper().SetImageVisible("img_clear", true).PlayTween("img_clear");

    /// <summary>Books the reward of the day that has just been checked. A box is opened now.</summary>
    /// <param name="extra">Cash on top of it.</param>
    public void Pay(object payer, int extra = 0)
    {
        if (Checked is not { } reward) return;
        int id = AssetHelper.SelectID(UserHelper.GetRank(), reward.id);
        if (reward.id.Is(KZMType.Scroll))
        {
            MailScroll(id, reward.count);
            return;
        }
        Give(id, reward.count);
        if (reward.id.Is(KZMType.Gacha)) random_reward_list.Enqueue(id);
        if (MissionRewards.IsCash(id)) LogCash("OnRewardEvent", reward.count, payer);
        if (extra > 0)
        {
            Give((int)KZMType.BlueStone, extra);
            LogCash("3주년 출석 보상", extra, payer);
        }
        Attendance.Receipt(_kind);
    }

    void Give(int id, int count)
    {
        GameEvent.Obtain(id, count);
        _unseen.Add(new(id, count));
    }

    /// <summary>For a board that has gone before its rewards flew.</summary>
    public void RaiseCounters()
    {
        if (SceneTownCurrency.Instance != null)
            foreach (var item in _unseen) SceneTownCurrency.Instance.Add(item.id, item.count);
        _unseen.Clear();
        random_reward_list.Clear();
    }

    void LogCash(string purpose, int count, object payer) =>
        Cash.Gain(count, purpose, payer).AddNumber("index", Count - 1).AddString("id", $"{_kind}").Send(immediate: true);

    // What does not get into the mailbox now stays owed, and is there at the next start.
    void MailScroll(int id, int count)
    {
        var mail = Services.mails.MakeRewardData(id, count, PostOffice.Sender, 0, SyncTimeControl.Calendar.epoch_now + MailWaits, PostOffice.Greeting, "");
        Services.mails.SendMail([mail], sent => UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null,
            Localization.Get(sent ? "634 Sent to your mailbox." : "attendance.later"), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM), Attendance.ClaimOf(_kind));
    }

    /// <summary>Lets the rewards of the day fly to their counters, and shows what was in its box.</summary>
    public IEnumerator View(SceneObject from, int extra = 0)
    {
        List<Item> shown = Checked is { } reward ? [new(reward.id, reward.count)] : [];
        if (extra > 0) shown.Add(new(KZMType.BlueStone, extra));
        var start = UIPosition.Instance.GetLocalPosition(from);
        foreach (var item in shown.OrderBy(one => one.id.Is(KZMType.Gacha)).ThenBy(one => one.id))
        {
            if (item.id.Is(KZMType.Scroll)) continue;
            if (!item.id.Is(KZMType.Gacha))
            {
                _unseen.RemoveAll(one => one.id == item.id);
                BaseObjectMovement.Reset(0);
                Flights.Send(item, start);
                continue;
            }
            if (!random_reward_list.TryDequeue(out int drawn)) continue;
            _unseen.RemoveAll(one => one.id == drawn);
            var dialog = UIPopupReward.Popup().SetBox(item.id).Add(drawn, item.count).Open(true).Object;
            while (dialog.Active) yield return null;
        }
        random_reward_list.Clear();
    }
}
