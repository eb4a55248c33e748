using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Signing in. A player is known by the secret of his installation, of which only a hash is kept.</summary>
static class Accounts
{
    public const string Kind = "account";

    /// <summary>With its id, the device of an island that its player has left for another. Only a pass opens it.</summary>
    const string Left = "left:";
    /// <summary>Marks an account that has come to another machine, until the game there has heard of it.</summary>
    const string Moved = "moved";

    [Migration("accounts", 1)]
    const string Tables = """
        -- A player without a device is one whom nobody plays: a neighbour.
        CREATE TABLE player (id TEXT PRIMARY KEY, tag TEXT NOT NULL UNIQUE, device TEXT UNIQUE, seen INTEGER NOT NULL);
        CREATE TABLE session (device TEXT PRIMARY KEY, token TEXT NOT NULL UNIQUE);
        CREATE TABLE doc (player TEXT REFERENCES player ON DELETE CASCADE, kind TEXT, data TEXT NOT NULL,
            PRIMARY KEY (player, kind));
        """;

    /// <summary>Saving power, and normal. A height of -1 is that of the window.</summary>
    static readonly object[] PowerLevels = [PowerLevel(false, 30), PowerLevel(true, 60)];

    [Event("TIME_SYNC", From = Caller.Anybody)]
    static object Time(Call call) => new { time = call.Now, date = call.Date };

    /// <summary>An unknown device gets a session without a player, whichever id it claims, unless the back end has one owner.</summary>
    [Event("AUTHENTIC_CHECK", From = Caller.Anybody)]
    static object Check(Call call, string deviceUniqueIdentifier)
    {
        Refused.Unless(deviceUniqueIdentifier.Length is >= 16 and <= 128);
        call.Server.OpenSession(call, deviceUniqueIdentifier);
        call.Me = call.Store.Text("SELECT id FROM player WHERE device = ?1", call.Login.Device) ?? "";
        if (call.Me == "" && call.Server.HasOneOwner) call.Me = FindOwner(call) ?? "";
        if (call.Me == "") call.Server.DropStrangers();
        return new { isConnectable = true, playerID = call.Me, externalIDs = ExternalIds(call) };
    }

    /// <summary>Gives the island that was played last to the caller's device.</summary>
    static string? FindOwner(Call call) => call.Store.Text("""
        UPDATE player SET device = ?1
        WHERE id = (SELECT id FROM player WHERE device <> ?2 || id ORDER BY seen DESC LIMIT 1) RETURNING id
        """, call.Login.Device, Left);

    [Event("DEVICE_SIGN_IN", From = Caller.Anybody)]
    static object SignInDevice(Call call, string deviceId)
    {
        Check(call, deviceId);
        return SignedIn(call);
    }

    [Event("ACCOUNT_LINKS")]
    public static WholeReply SignedIn(Call call)
    {
        var externalIds = ExternalIds(call);
        return new(new { userId = call.Me, externalIds, scriptData = new { externalIds } });
    }

    public static JsonNode ExternalIds(Call call) => call.Doc(Kind)?["externalIds"] ?? new JsonObject();

    /// <summary>Gives an island to the caller's device. The machine that had it is denied from now on.</summary>
    public static void Switch(Call call, string island)
    {
        if (call.Me != "")
        {
            call.Store.Run("UPDATE player SET device = ?2 || id WHERE id = ?1", call.Me, Left);
            // A save of the island that is left may still be on its way.
            EndSession(call);
        }
        call.Store.Run("UPDATE player SET device = ?2 WHERE id = ?1", island, call.Login.Device);
        call.Me = island;
        call.Change(Kind, account => account[Moved] = true);
    }

    static void EndSession(Call call) => call.Store.Run("DELETE FROM session WHERE device = ?1", call.Login.Device);

    [Event("ACCOUNT_DETAIL", From = Caller.Session)]
    static object Detail(Call call, int createNewPlayer = 0, Dictionary<string, string?>? externalIDs = null)
    {
        if (HouseRules.Refuse(call) is { } refusal) return refusal;
        if (call.Me == "" && createNewPlayer == 1) Create(call, externalIDs ?? []);
        Refused.Unless(call.Me != "", Refused.Denied);
        var account = call.Doc(Kind)!;
        WelcomeBack(call);
        return new
        {
            playerID = call.Me,
            private_tag = call.Store.Text("UPDATE player SET seen = ?2 WHERE id = ?1 RETURNING tag", call.Me, call.Now),
            externalIds = account["externalIds"],
            event_reward = Islands.RewardsOf(call),
            // No outsider learns anything about the player, so there is nothing to agree to.
            privatepolicy = true,
            NAME_IS_BANNED = HouseRules.IsNameBanned(call, call.Me, Records.NameOf(call, call.Me)),
            deviceUniqueIdentifier = "",
            lastDeviceUniqueIdentifier = account.ContainsKey(Moved) ? "another" : "",
            archive_timestamp = 0,
            server_ver = "1",
            next_ad_time = Adverts.NextAdTime(call),
            is_purchaser = Shop.IsPurchaser(call),
            facerbookRewardIsRecived = Passes.IsRewarded(call),
            segments = new { },
            downloads = call.Server.Downloads?.Any == true,
            versions = HouseRules.Versions(call),
            store = (call.Server.Content.RemoteGroups["addresses"] as JsonObject)?["store"],
            platform = new { firebase_storage_url = call.Server.Downloads == null ? "" : Server.FilesPrefix, web_client_id = "", admob_app_id_android = "", admob_ad_unit_id_android = "" },
            power_options = new { options = PowerLevels },
            global = new { market_lifeTime = Market.LifetimeDays, advertisment_android_enabled = true },
        };
    }

    static object PowerLevel(bool rich, int targetframe) =>
        new { height = rich ? -1 : 720, shadow = rich, bloom = rich, water = rich, targetframe, vsync = true, sound_effect_volume = .7, sound_bgn_volume = .35 };

    static void Create(Call call, Dictionary<string, string?> externalIDs)
    {
        call.Me = call.Server.RandomHex(12);
        string tag;
        do tag = call.Server.RandomHex(4).ToUpperInvariant();
        while (call.Store.Text("SELECT id FROM player WHERE tag = ?1", tag) != null);
        call.Store.Run("INSERT INTO player VALUES (?1, ?2, ?3, ?4)", call.Me, tag, call.Login.Device, call.Now);
        call.Keep(Kind, new() { ["externalIds"] = Linked(externalIDs), ["event_reward"] = new JsonArray(), ["sns_notice"] = new JsonObject() });
        Records.Begin(call);
    }

    static JsonObject Linked(Dictionary<string, string?> ids)
    {
        Refused.Unless(ids.Count <= 8 && ids.All(id => id.Key.Length <= 8 && id.Value is null or { Length: <= 128 }));
        return [.. ids.Where(id => !string.IsNullOrEmpty(id.Value)).Select(id => KeyValuePair.Create(id.Key, (JsonNode?)id.Value))];
    }

    [Event("AUTHENTIC_UPDATE")]
    static object Link(Call call, Dictionary<string, string?> externalIDs)
    {
        call.Change(Kind, account => account["externalIds"] = Linked(externalIDs));
        return new { externalIDs };
    }

    [Event("AUTHENTIC_COMPLETE")]
    static object Complete(Call call)
    {
        var account = call.Doc(Kind)!;
        if (account.Remove(Moved)) call.Keep(Kind, account);
        return new { sns_notice = account["sns_notice"], return_player_info = call.Doc("return") };
    }

    /// <summary>Notes when the player has seen the notices of the game's pages.</summary>
    [Event("SNS_NOTICE_UPDATE")]
    static void SeeNotices(Call call, string platformID = "", List<string>? platformIDs = null) =>
        call.Change(Kind, account =>
        {
            foreach (string page in (platformIDs ?? [platformID]).Where(page => page != ""))
                account["sns_notice"]![page] = call.Now;
        });

    /// <summary>Whatever the query says, only the newest version is told: that of this back end.</summary>
    [Event("QUERY_META_COLLECTION")]
    static object NewestVersion(Call call)
    {
        var version = typeof(Accounts).Assembly.GetName().Version!;
        int code = (version.Major * 1000 + version.Minor) * 1000 + version.Build;
        return new { list = new[] { new { _data = new JsonObject { ["googleplay-newest"] = code } } } };
    }

    /// <summary>Asked right after a new check, when the game comes back from a pause. It reloads unless it hears its own device.</summary>
    [Event("AUTHENTIC_INFO_DETAIL")]
    static object Reconnect(Call call)
    {
        var account = call.Doc(Kind)!;
        return new { event_reward = Islands.RewardsOf(call), sns_notice = account["sns_notice"], deviceUniqueIdentifier = call.Login.Secret };
    }

    [Event("PRIVATEPOLICY_AGREE"), Event("LOG_SEND")]
    static void Acknowledge(Call call) { }

    /// <summary>Who has been away for so long gets missions of his own.</summary>
    const long LongAbsence = 3 * Calendar.Week;
    /// <summary>One that a developer has only made up, for the next start.</summary>
    const string Absence = "absence";

    public static void WelcomeBack(Call call)
    {
        long seen = (long?)call.Doc(Absence)?["since"] ?? call.Store.Number("SELECT seen FROM player WHERE id = ?1", call.Me);
        call.Store.Run("DELETE FROM doc WHERE player = ?1 AND kind = ?2", call.Me, Absence);
        if (call.Now - seen < LongAbsence) return;
        int rank = Records.Value<int>(Records.Part.Load(call, Records.Info)?.Data["rank"]);
        call.Keep("return", new() { ["begin"] = call.Date, ["rank"] = rank, ["reset"] = true });
    }

    /// <summary>When the player last came back after a long absence; 0 for never.</summary>
    public static long ReturnOf(Call call) => (long?)call.Doc("return")?["begin"] is { } begin && begin <= call.Date ? begin : 0;

    sealed record Return(long begin = 0, int rank = 0, bool reset = false, long time = 0);

    [Event("RETURN_PLAYER_INFO")]
    static object Returned(Call call, string op, Return value)
    {
        if (op == "set_lastseen" && call.Server.IsForDevelopers)
        {
            call.Keep(Absence, new() { ["since"] = value.time });
            return new { };
        }
        Refused.Unless(op is "set" or "reset", Refused.Unknown);
        // Presents depend on it, so a player can only confirm the return that has been noted here.
        bool isTest = op == "reset" && call.Server.IsForDevelopers;
        var returnPlayerInfo = !isTest && call.Doc("return") is { } noted ? noted : new() { ["begin"] = 0, ["rank"] = 0 };
        if (isTest) (returnPlayerInfo["begin"], returnPlayerInfo["rank"]) = (value.begin, value.rank);
        returnPlayerInfo["reset"] = false;
        call.Keep("return", returnPlayerInfo);
        return new { returnPlayerInfo };
    }

    /// <summary>Whoever has heard no answer asks again: he still has his session, and the island may be gone.</summary>
    [Event("ACCOUNT_DELETE", From = Caller.Session), Event("REMOVE_USER")]
    static void Delete(Call call, string? _auth_token = null, string? playerID = null)
    {
        string island = _auth_token ?? playerID ?? call.Me;
        if (call.Me == "" && call.Store.Text("SELECT id FROM player WHERE id = ?1", island) == null) return;
        Refused.Unless(island == call.Me && !call.IsShutOut, Refused.Denied);
        Messages.DropAbout(call);
        Friends.TakeLeave(call);
        Clans.TakeLeave(call);
        ClanQuests.TakeLeave(call);
        GuestBook.TakeLeave(call);
        // After the line with which a clan that he has led passes on.
        ChatTree.DropAbout(call);
        call.Store.Run("DELETE FROM player WHERE id = ?1", call.Me);
        call.RenewsCopy = true;
    }
}
