using AzureClient;
using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent;

/// <summary>
/// Boxes of the airport, the cruise ship and the heliport that friends and clan mates fill for each other. The
/// buildings decide what that costs and pays.
/// </summary>
public partial class GameSparksHelps : SocialService
{
    /// <summary>What the action of an assist hears.</summary>
    public const int Filled = 0, SomebodyWasFirst = 3, NoLongerOpen = 4;

    [Runtime] public List<DATA> datas = [];
    /// <summary>The requests of the town that is being visited.</summary>
    [Runtime] public FRIEND? current_help_data;

    FRIEND _own = new();

    [Runtime] public AIRPORT? airport { get => _own.airport; set => _own.airport = value; }
    [Runtime] public HELIPORT? heliport { get => _own.heliport; set => _own.heliport = value; }
    public List<CRUISE> cruise => _own.cruise;

    public bool IS_NEED_HELP(string id) => datas.Exists(data => data.id == id && data.isHelp);
    public bool HAS_DATA(string id) => datas.Exists(data => data.id == id);
    public bool HasNeedHelp(string id) => current_help_data?.HasNeedHelp() == true;
    public FRIEND? GetFriendHelps(string id) => current_help_data;

    public void ResetData() => _own = new();
    public void DataRemove(int building_id, long building_index, string id) => _own.Remove(building_id, id);
    public void DataClear(int building_id) => _own.Remove(building_id, null);

    public override void Init()
    {
        base.Init();
        ResetData();
    }

    public override void Load() => LOAD_Helps(User.me.info.player_id);

    protected override void Start() => onReconnectComplete.Subscribe(_ => Load()).AddTo(this);

    static LogEventRequest Helping(string handler) => Request("HELP_EVENTS", handler);
    static LogEventRequest BoxesOf(string owner) => Helping("LOAD_Help").SetEventAttribute("_auth_token", owner);

    static LogEventRequest About(LogEventRequest request, BuildingBase building, string id) => request
        .SetEventAttribute("_building_id", building.ID).SetEventAttribute("_building_index", building.Index)
        .SetEventAttribute("_item_id", id);

    /// <param name="callback">Also runs, at once, while the service is busy.</param>
    /// <param name="failed">Runs after an error reply.</param>
    public void LOAD_HELP_DATAS(Action? callback = null, Action? failed = null)
    {
        if (!NetworkHelper.Available()) return;
        if (!IsWait())
        {
            callback?.Invoke();
            return;
        }
        var request = new LogEventRequest().SetEventKey("HELP_EVENTS").SetEventAttribute("handler", "LOAD_HELP_SOCIAL")
            .SetEventAttribute("player_id", Me).SetEventAttribute("clan_id", GameSparksHelpers.GetClanTag());
        Fetch(request, reply =>
        {
            var ids = reply.GetStringList("id") ?? [];
            datas = [.. ids.Zip(reply.GetBooleanList("has_help") ?? [], (id, isHelp) => new DATA(id, isHelp))];
            foreach (var player in reply.GetGSDataList("present") ?? [])
            {
                Services.friends.me.Refresh(player);
                Services.clans.clan_info.Refresh(player);
            }
            callback?.Invoke();
        }, AtOnce, _ => failed?.Invoke());
    }

    /// <summary>What is known stays until the answer has come.</summary>
    public void LOAD_Helps(string id) => Fetch(BoxesOf(id), reply =>
    {
        IsLoadComplete = true;
        ResetData();
        reply.GetGSDataList("_list")?.ForEach(SetData);
        NoteRichFriend(reply.GetObject("rich_friend"));
    });

    /// <summary>What the rich friend asks for stands in the player's record, where the older airport looks for it.</summary>
    static void NoteRichFriend(AZData? wish)
    {
        var airport = User.me.rich_friend.airport;
        int id = wish.GetIntOrDefault("id"), total = wish.GetIntOrDefault("total");
        string helper = wish?.GetString("helper") ?? "";
        if (airport.items.FirstOrDefault() is var known && (known?.id ?? 0, known?.total ?? 0, known?.helper ?? "") == (id, total, helper)) return;
        airport.items.Clear();
        if (id > 0) airport.items.Add(new() { id = id, total = total, count = helper == "" ? 0 : total, help = true, helper = helper });
        User.me.rich_friend.isChanged = true;
    }

    public void LOAD_HelpCurrentTown(string id) => Fetch(BoxesOf(id), reply => ReadCurrentTown(id, reply), AtOnce);

    /// <summary>The same while the visitor looks around: nothing waits for it.</summary>
    public void RenewCurrentTown(string id) => Look(BoxesOf(id), reply => ReadCurrentTown(id, reply));

    void ReadCurrentTown(string id, AZData reply)
    {
        if (GameSparksVisit.data.id != id) return;
        current_help_data = new();
        foreach (var record in reply.GetGSDataList("_list") ?? [])
        {
            if (current_help_data.Add(record) is AIRPORT lasting) lasting.expiry_time = long.MaxValue;
        }
        // The answer may come when the player is home again, where ports have the same places.
        foreach (var record in SceneTown.owner ? [] : reply.GetGSDataList("boxes") ?? [])
            if (SceneTown.Instance.FindBuilding(record.GetLongOrDefault("id"))?.goWork is BuildingWorkBoxes port && record.GetObject("data") is { } boxes)
                port.Load(new GameSparksData(boxes));
        Publish(BEHAVIOUR.HELP_BUILDING_CHECK, count: 1);
    }

    /// <summary>The visitor may not help here, or no longer.</summary>
    public void ForgetCurrentTown()
    {
        if (current_help_data == null) return;
        current_help_data = null;
        Publish(BEHAVIOUR.HELP_BUILDING_CHECK, count: 1);
    }

    /// <summary>
    /// Takes in an own request. What nobody fills for long, the rich friend does, except on the ship.
    /// </summary>
    public void SetData(AZData record)
    {
        if (_own.Add(record) is not { } request) return;
        var clock = SyncTimeControl.Instance;
        request.be_helped_time = record.GetLong("_time_help") ?? clock.epoch_now;
        long patience = TownGlobalSetting.Instance.airport.end_help_time * TimeSpan.SecondsPerMinute;
        if (request is AIRPORT { helper: null } && clock.EpochSeconds >= request.time + patience
            && TownRichFriend.First is { } rich)
            request.helper = new() { name = rich.name, player_id = rich.auth_token };
    }

    /// <summary>The same, from a saved part.</summary>
    public void SetData(IData record) => SetData(new AZRequestData(record.toJSON()));

    public void AddAirportHelp(BuildingBase building, int index, int request_id, int request_count,
        long reset_time, Action? callback = null) =>
        Add(building, index, new(request_id, request_count), TimeControl.GetUtcNow(), reset_time, callback);

    /// <param name="reset_time">When the ship leaves, in ticks of the server's clock.</param>
    public void AddCruiseHelp(BuildingBase building, int index, int request_id, int request_count,
        long reset_time, Action? callback = null) =>
        Add(building, index, new(request_id, request_count), TimeControl.GetUtcNow(), reset_time, callback);

    public void AddHeliportHelp(
        BuildingBase building, int index, int request_id, int request_count, Action? callback = null) =>
        Add(building, index, new(request_id, request_count), SyncTimeControl.Instance.EpochSeconds,
            long.MaxValue, callback);

    void Add(BuildingBase building, int index, Item wanted, long time, long expiry, Action? callback)
    {
        if (!NetworkHelper.Available()) return;
        int kind = building.ID;
        // A call of the last voyage is still there if there was no connection when the ship left, nor when it came back.
        if (kind == BuildingIds.Cruise ? cruise.Exists(box => box.help_index == index && !box.IsExpiry()) : _own.Find(kind, "") != null)
        {
            Say(kind == BuildingIds.Cruise ? "295 Already requested." : "864 A help request is already...");
            return;
        }
        var box = new AZRequestData().AddNumber("building_id", kind).AddNumber("building_index", building.Index)
            .AddNumber("request_index", index).AddNumber("request_id", wanted.id)
            .AddNumber("request_count", wanted.count);
        var help = new AZRequestData().AddNumber("time", time).AddNumber("expiry_time", expiry).AddObject("data", box);
        Ask(Helping("HELP_ADD").SetEventAttribute("_help", help), reply =>
        {
            if (reply.GetObject("add") is { } added && _own.Add(kind) is { } request)
            {
                request.id = added.GetString("_id") ?? "";
                request.time = time;
                request.help_index = index;
                request.request_id = wanted.id;
                request.request_count = wanted.count;
                if (request is CRUISE) request.expiry_time = expiry;
            }
            callback?.Invoke();
        }, AtOnce, Load);       // the call may stand there all the same, and would outlast a box that the player fills himself
    }

    public void Remove(BuildingBase building, string id, Action? callback = null, Action? failed = null)
    {
        int kind = building.ID;
        Ask(About(Helping("HELP_REMOVE"), building, id), reply =>
        {
            int code = reply.GetIntOrDefault("return_code");
            if (code == HelpAnswer.Ended) Say("865 That request has ended.");
            _own.Remove(kind, id);
            (code == 0 ? callback : failed)?.Invoke();
            if (code == 0) Services.save.Receipt([$"help {id}"]);
        }, AtOnce, failed);
    }

    /// <summary>Ends a call, since the player fills the box himself. Fails if a friend has been quicker: his goods then wait there.</summary>
    public void Withdraw(BuildingBase building, string id, Action callback, Action failed)
    {
        int kind = building.ID;
        Ask(About(Helping("HELP_REMOVE"), building, id).SetEventAttribute("_withdraw", 1), reply =>
        {
            // A call that has ended already was withdrawn before, and the answer has been lost.
            bool late = reply.GetInt("error_code") == HelpError.SomebodyWasFirst;
            if (late) NoteHelper(kind, id, reply.GetObject("helper_info"), reply.GetLongOrDefault("time"));
            else _own.Remove(kind, id);
            (late ? failed : callback)();
        }, AtOnce, failed);
    }

    /// <summary>Withdraws all requests of the building.</summary>
    public void Clear(BuildingBase building, Action? callback = null)
    {
        int kind = building.ID;
        Ask(Helping("HELP_CLEAR").SetEventAttribute("_building_id", kind), reply =>
        {
            if (reply.GetIntOrDefault("result") != 0) return;
            DataClear(kind);
            callback?.Invoke();
        });
    }

    public override void GetMessages(ScriptMessage message)
    {
        if (message is { ExtCode: "HELP_Assist", Data: { } data }) SetFriendAssistData(data);
    }

    /// <summary>Somebody has filled a box of the player's.</summary>
    public void SetFriendAssistData(AZData data)
    {
        if (data.GetString("requester") == Me)
            NoteHelper(data.GetIntOrDefault("b_id"), data.GetString("itemID") ?? "", data.GetObject("info"), data.GetLongOrDefault("time"));
    }

    void NoteHelper(int kind, string id, AZData? helper, long time)
    {
        if (_own.Find(kind, id) is not { } request || request.id != id) return;
        request.helper = ProfileOf(helper) ?? new();
        // He may call himself otherwise by now, and the next who asks for his name looks there.
        if (Services.friends.me.Find(request.helper.player_id) is { } friend) friend.info = request.helper;
        request.be_helped_time = time;
        Publish(kind switch
        {
            BuildingIds.Airport => BEHAVIOUR.SOCIAL_AIRPORT_HELP_ASSIST_MESSAGE,
            BuildingIds.Cruise => BEHAVIOUR.SOCIAL_CRUISE_HELP_ASSIST_MESSAGE,
            _ => BEHAVIOUR.SOCIAL_HELIPORT_HELP_ASSIST_MESSAGE,
        });
    }

    /// <summary>A friend or clan mate has a box to fill, or no longer.</summary>
    public void NoteWish(string id, bool isHelp)
    {
        datas.RemoveAll(data => data.id == id);
        datas.Add(new(id, isHelp));
    }

    /// <summary>Takes the mark off the visited player once he has nothing left to fill.</summary>
    public void VisitHelpRefresh()
    {
        if (SceneTown.owner || current_help_data?.HasNeedHelp() != false) return;
        datas.Find(data => data.id == GameSparksVisit.data.id)?.isHelp = false;
    }

    public void HelpCheckerRemove()
    {
        if (airport?.helper != null) Services.friends.me.HelpRemove(GameSparksVisit.data.id);
    }
}
