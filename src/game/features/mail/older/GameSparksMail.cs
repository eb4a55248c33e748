using System.Collections;
using AzureClient;
using Engine;
using R3;
using USER;

/// <summary>What the services of the older sign-in share: they load once somebody has signed in that way and a town stands.</summary>
public abstract class OlderService : Component
{
    public enum STATE { READY, RUNNING }

    [Runtime] public STATE state;

    public static bool ConnectCheck() => NetworkHelper.Available();

    protected override void Awake() => GameSparksEvent.onGameSparksLogin.Subscribe(_ => StartRoutine(LoadInTown())).AddTo(this);

    IEnumerator LoadInTown()
    {
        while (!TOWN.SceneTown.done) yield return null;
        Load();
    }

    public abstract void Load();

    /// <summary>Sends a request under the wait mark. The answer runs for good replies only.</summary>
    protected void Ask<IN, OUT>(AZTypedRequest<IN, OUT> request, Action<OUT> answered)
        where IN : AZTypedRequest<IN, OUT> where OUT : AZTypedResponse
    {
        state = STATE.RUNNING;
        NetWait.Instance.Show(0);
        request.Send(reply =>
        {
            state = STATE.READY;
            NetWait.Instance.Hide();
            if (!reply.HasErrors) answered(reply);
        }, NetworkHelper.Patience);
    }

    protected static LogEventRequest Request(string eventKey) => SocialService.Request(eventKey);
}

/// <summary>The older mailbox, whose letters are rewards.</summary>
public class GameSparksMail : OlderService
{
    public static readonly int DESTROY_DAY = 30;

    public class MAIL(AZData data)
    {
        public readonly int npc_id = data.GetIntOrDefault("_npc_id"), type = data.GetIntOrDefault("_type");
        public readonly int reward_id = data.GetIntOrDefault("_reward_id"), reward_count = data.GetIntOrDefault("_reward_count");
        public readonly Info? sender = SocialService.ProfileOf(data.GetObject("_sender"));
        /// <summary>Epoch milliseconds.</summary>
        public readonly long time = data.GetNumberOrDefault("_time");
        public readonly long index = data.GetNumberOrDefault("_index");
        public bool isReceive = data.GetBooleanOrDefault("_is_receive");

        /// <summary>By the game's clock, in whole days of the calendar.</summary>
        public int DaysOld => (int)(TimeControl.Date / TimeSpan.TicksPerDay - LocalTicks / TimeSpan.TicksPerDay);

        long LocalTicks => TimeZoneInfo.ConvertTimeFromUtc(DateTime.UnixEpoch.AddMilliseconds(time), Time.Zone).Ticks;
    }

    [Runtime] public List<MAIL> list = [];
    /// <summary>Set while the popup is open: what arrives waits until it closes.</summary>
    [Runtime] public bool isWaitRefresh;
    readonly List<AZData> new_list = [];

    protected override void Awake()
    {
        base.Awake();
        ScriptMessage.Listener += GetMessage;
    }

    protected override void OnDestroy() => ScriptMessage.Listener -= GetMessage;

    public override void Load()
    {
        if (!ConnectCheck()) return;
        list = [];
        Ask(Request("LOAD_Mail"), reply =>
        {
            list.AddRange((reply.ScriptData?.GetObject("data")?.GetGSDataList("_list") ?? []).Select(data => new MAIL(data)));
            new_list.Clear();       // the list has them
            UpdateWidgetCount();
        });
    }

    void GetMessage(ScriptMessage message)
    {
        if (ConnectCheck() && message.ExtCode == "SEND_MAIL" && message.Data is { } mail) new_list.Add(mail);
    }

    protected override void LateUpdate()
    {
        if (isWaitRefresh || new_list.Count == 0) return;
        list.AddRange(new_list.Select(data => new MAIL(data)).Where(mail => list.TrueForAll(known => known.index != mail.index)).ToList());
        new_list.Clear();
        UpdateWidgetCount();
    }

    public void UpdateWidgetCount() => GameSparksEvent.onMailCount.OnNext(list.Count(mail => !mail.isReceive));

    public void ReceiveReward(int index, Action<MAIL>? callback)
    {
        if (!ConnectCheck()) return;
        var mail = list.Find(one => one.index == index);
        if (mail == null || mail.isReceive || mail.DaysOld >= DESTROY_DAY)
        {
            UIToast.Message(Localization.Get(mail == null ? "866 Mail not found." : mail.isReceive ? "349 Already collected." : "867 Expired"));
            return;
        }
        Ask(Request("RECEIVE_MAIL").SetEventAttribute("_index", mail.index).SetEventAttribute("_time", mail.time), reply =>
        {
            int code = reply.ScriptData.GetIntOrDefault("return_code", -1);
            if (code != 0) UIToast.Message(Localization.Get(code switch
            {
                1 => "869 Already received.",
                2 => "866 Mail not found.",
                3 => "867 Expired",
                _ => "862 This does not work right now."
            }));
            else
            {
                Take([mail]);
                callback?.Invoke(mail);
                Receipt([mail]);
            }
        });
    }

    public void AllReceiveReward(Action<List<MAIL>>? callback)
    {
        if (!ConnectCheck()) return;
        var waiting = list.FindAll(mail => !mail.isReceive);
        if (waiting.Count == 0)
        {
            UIToast.Message(Localization.Get("mail.none_left"));
            return;
        }
        Ask(Request("RECEIVE_MAIL_ALL").SetEventAttribute("_index_list", waiting.ConvertAll(mail => mail.index))
            .SetEventAttribute("_time_list", waiting.ConvertAll(mail => mail.time)), reply =>
        {
            var taken = reply.ScriptData?.GetLongList("success_list") ?? [];
            var received = waiting.FindAll(mail => taken.Contains(mail.index));
            Take(received);
            callback?.Invoke(received);
            Receipt(received);
        });
    }

    void Take(List<MAIL> received)
    {
        foreach (var mail in received) mail.isReceive = true;
        UpdateWidgetCount();
    }

    static void Receipt(List<MAIL> received) => GameSparksContents.Instance.save.Receipt(received.Select(mail => $"letter {mail.index}"));
}

/// <summary>The goals of the week, and rewards that missions send by the older mail.</summary>
public class GameSparksMission : OlderService
{
    public class MISSION(AZData data)
    {
        public readonly int id = data.GetIntOrDefault("id");
        public readonly List<int> counts = data.GetIntList("count") ?? [];
        public readonly List<Item> rewards =
            [.. (data.GetGSDataList("reward") ?? []).Select(one => new Item(one.GetIntOrDefault("id"), one.GetIntOrDefault("count")))];
        public readonly long time = data.GetNumberOrDefault("time");
    }

    [Runtime] public MISSION? weekly;

    public override void Load()
    {
        if (ConnectCheck()) Ask(new GetPropertyRequest().SetPropertyShortCode("WEEKLY_EVENT"), reply =>
        {
            if (reply.Property is { } property) weekly = new(property);
        });
    }

    public void Send_RewardMail(int id, int count) =>
        Ask(Request("SEND_MAIL").SetEventAttribute("_sender", "").SetEventAttribute("_reward_id", id).SetEventAttribute("_reward_count", count), _ => { });
}
