using AzureClient;
using Engine;
using R3;
using USER;

/// <summary>
/// The mailbox. The back end holds the mails that wait; this machine remembers the last ten that were received, and those it has seen, so
/// that one which has run out can be shown as such. The caller books a reward, at once: the receipt follows.
/// </summary>
public partial class GameSparksMails : GameSparksItem
{
    const int History = 10, ExpiryNotification = 35;
    const string Posting = "REWARD_ADD_TO_QUEUE_02";

    /// <summary>What waits at the back end.</summary>
    public readonly List<MAIL> list = [];
    /// <summary>The list may be out of date.</summary>
    [Runtime] public bool reconnected;
    /// <summary>Something has arrived since the mailbox was last opened.</summary>
    [Runtime] public bool has_new;

    /// <summary>Mails that were asked for without an answer: when the back end says that they are gone, it has handed them out then.</summary>
    readonly HashSet<string> unanswered = [];

    public List<MAIL> Received_local_mails { get; private set; } = [];
    public List<MAIL> Expiry_local_mails { get; private set; } = [];

    // With another back end this machine is another player, who has other mail.
    static string key_received => $"received_local_mails.{GameSparksHelpers.GetPlayerID()}";
    static string key_expiry => $"expiry_local_mails.{GameSparksHelpers.GetPlayerID()}";

    static long Now => SyncTimeControl.Calendar.Epoch;

    public bool HasReceivable() => has_new || list.Exists(static mail => mail.IsWaiting);
    public void ClearHasNew() => has_new = false;

    protected override void Start()
    {
        GameEvent.onReconnectComplete.Subscribe(_ => reconnected = true).AddTo(this);
        GameSparksContents.Instance.outbox.onAnswered.Where(static told => told.Parcel.EventKey == Posting)
            .Subscribe(static _ => GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC)).AddTo(this);
    }

    public override void Load()
    {
        unanswered.Clear();     // loading the record has put them back into the mailbox
        has_new = false;        // it may have been another island's, and this one's will be listed
        Load_Mail(null);
    }

    public override void Begin()
    {
        state = STATE.RUNNING;
        LockSetting(true);
    }

    public override void End()
    {
        state = STATE.WAIT;
        LockSetting(false);
    }

    public void LockSetting(bool locked)
    {
        if (locked) NetBlockOn(0, NetWait.Unnoticed);
        else NetBlockOff();
    }

    public void Load_Mail(Action? complete) => Send(GameSparksHelpers.Request("REWARD_GET_ALL_FROM_QUEUE"), reply =>
    {
        if (reply.HasErrors) return;
        Received_local_mails = MAIL.Stored(key_received);
        Expiry_local_mails = MAIL.Stored(key_expiry);
        IsLoadComplete = true;
        reconnected = false;
        var listed = (reply.ScriptData?.GetGSDataList("items") ?? []).ConvertAll(MAIL.FromQueue);
        list.RemoveAll(mail => !unanswered.Contains(mail.id) || listed.Exists(same => same.id == mail.id));
        Add(listed);
        complete?.Invoke();
    });

    public override void GetMessages(ScriptMessage message)
    {
        if (message is { ExtCode: "REWARD_ADD_TO_QUEUE", Data: { } pushed }) Add([.. MAIL.FromPush(pushed).Where(mail => !IsListed(mail.id))]);
        else if (message.ExtCode == "REWARD_FORCE_TO_UPDATE") reconnected = true;
        else return;
        has_new = true;
        GameEvent.Publish(GameEvent.BEHAVIOUR.MAIL_NEW, count: 1);
    }

    public bool IsListed(string id) => list.Exists(mail => mail.id == id);

    void Add(List<MAIL> mails)
    {
        list.AddRange(mails);
        // The back end may have given a mail that is known more time.
        Expiry_local_mails = [.. list.Concat(Expiry_local_mails).DistinctBy(mail => mail.id)];
        SaveToPlayerPrefs(key_expiry, Expiry_local_mails);
    }

    /// <summary>The back end removes all mails of one id together, so the callback runs for each of them.</summary>
    public void Receive(string id, Action<Item> callback) =>
        Take(list.FindAll(mail => mail.id == id), rewards => rewards.ForEach(callback), GameEvent.BEHAVIOUR.MAIL_RECEIVE);

    public void AllReceive(Action<List<Item>> callback) => Take(list.FindAll(mail => mail.IsWaiting), callback, GameEvent.BEHAVIOUR.MAIL_ALL_RECEIVE);

    void Take(List<MAIL> mails, Action<List<Item>> callback, GameEvent.BEHAVIOUR received)
    {
        if (mails.Count == 0) return;
        List<string> ids = [.. mails.Select(mail => mail.id).Distinct()];
        Send(GameSparksHelpers.Request("REWARD_REMOVE_FROM_QUEUE").SetEventAttribute("rewardID", ids), reply =>
        {
            if (reply.HasErrors && !(reply.ErrorWord() == "gone" && unanswered.IsSupersetOf(ids)))
            {
                if (reply.ErrorWord() == "timeout") unanswered.UnionWith(ids);
                else reconnected = true;
                Notice(Localization.Get(reply.ErrorWord() == "gone" ? "mail.gone" : "net.no_answer"));
                return;
            }
            unanswered.ExceptWith(ids);
            foreach (var mail in mails) mail.isReceive = true;
            callback(mails.ConvertAll(mail => mail.reward));
            GameSparksContents.Instance.save.Receipt(ids.Select(id => $"mail {id}"));
            list.RemoveAll(mails.Contains);
            Expiry_local_mails.RemoveAll(mail => ids.Contains(mail.id));
            Received_local_mails = [.. Received_local_mails.Concat(mails).TakeLast(History)];
            SaveLocalMails();
            GameEvent.Publish(received, count: 1);
        });
    }

    public void RemoveLocalMail(string id)
    {
        // The next mail to arrive would note it again.
        list.RemoveAll(mail => mail.id == id && !mail.IsWaiting);
        if (Expiry_local_mails.RemoveAll(mail => mail.id == id) + Received_local_mails.RemoveAll(mail => mail.id == id) > 0) SaveLocalMails();
    }

    void SaveLocalMails()
    {
        SaveToPlayerPrefs(key_received, Received_local_mails);
        SaveToPlayerPrefs(key_expiry, Expiry_local_mails);
    }

    public static void SaveToPlayerPrefs(string key, List<MAIL> mails) => Preferences.Set(key, AZJson.To(mails.ConvertAll(mail => mail.ToStored())));

    /// <summary>One reward for <see cref="SendMail"/>. Times are epoch milliseconds; without a player it goes to this one.</summary>
    public AZData MakeRewardData(int item, int count, int npc, long activation, long expiry, int message, string? text, string? player = null) =>
        new AZRequestData().AddNumber("itemID", item).AddNumber("value", count).AddNumber("npcID", npc)
            .AddNumber("activationDate", activation).AddNumber("expiryDate", expiry).AddNumber("messageID", message).AddString("text", text)
            .AddString("playerID", string.IsNullOrEmpty(player) ? User.me.info.player_id : player);

    public static LogEventRequest PostRequest(List<AZData> rewards) => new LogEventRequest().SetEventKey(Posting).SetEventAttribute("rewards", rewards);

    /// <summary>Saves the mail with the deed that it is for; it is in the box soon, or as soon as there is a connection.</summary>
    /// <param name="code">Under one code they arrive once.</param>
    public void Post(List<AZData> rewards, string code) => User.me.outbox.Add(PostRequest(rewards), code);

    /// <param name="claim">What the back end owes under this name is settled by them.</param>
    public void SendMail(List<AZData> rewards, Action<bool>? callback, string? claim = null)
    {
        bool sent = Send(PostRequest(rewards).SetEventAttribute("code", claim), reply =>
        {
            if (!reply.HasErrors) GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
            callback?.Invoke(!reply.HasErrors);
        });
        if (!sent) callback?.Invoke(false);
    }

    protected override void OnLeave() => SetNotification();

    /// <summary>Reminds the player, at one in the afternoon, of mails that run out in one to three days.</summary>
    public void SetNotification()
    {
        if (!Option.Instance.Wants(ExpiryNotification)) return;
        var ending = list.FindAll(mail => (mail.expiry_time - Now) / TimeControl.echoTickPerDay is 1 or 2);
        if (ending.Count == 0) return;
        var now = Time.LocalNow;
        var due = now.AddHours(12).Date.AddHours(13);
        // Between noon and one that is more than a day away, and a mail can be gone by then.
        if (ending.Exists(mail => mail.expiry_time - Now < (due - now).TotalMilliseconds)) due = due.AddDays(-1);
        NativeManager.Instance.SendLocalPush(ExpiryNotification, (int)(due - now).TotalSeconds);
    }
}
