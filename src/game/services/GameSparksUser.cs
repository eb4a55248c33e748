using AzureClient;
using USER;

/// <summary>A stage of loading the player's record.</summary>
public class GameSparksUser : GameSparksItem
{
    public override void Load()
    {
        state = STATE.WAIT;
        IsLoadComplete = false;
        OnLoad();
    }

    public virtual void OnLoad() => IsLoadComplete = true;
}

/// <summary>Fetches every saved part. One that the back end does not have yet is stored there as the game makes it.</summary>
public class GameSparksLoadUser : GameSparksUser
{
    /// <summary>What the player reads when the island does not come, as a text's key.</summary>
    public static string Trouble { get; private set; } = "boot.unread";

    public override void OnLoad()
    {
        // It reads the preferences, which may have been another island's until the sign-in.
        User.me.buff.wheel = new();
        var parts = User.me.GetList();
        if (Array.Find(parts, part => !Common.ChangePackets.Keys.Contains(part.key)) is { } unknown)
            throw new InvalidOperationException($"The back end keeps no part {unknown.key}: name it in ChangePackets.Keys.");
        var offers = parts.Select(part => new AZRequestData().AddString("key", part.key)
            .Add("value", (part is Outbox ? FormerOutbox.Read() : part).ToData().BaseData));
        Send(new LogEventRequest_LOAD_USER_3().Set_Data(new AZRequestData().AddObjectList("list", [.. offers]))
            .Set_AuthToken(GameSparksHelpers.GetPlayerID()), Take);
    }

    void Take(LogEventResponse reply)
    {
        // Only an older back end finds fault with the parts of a record.
        Trouble = reply.ErrorWord() == "malformed" ? "boot.older_server" : "boot.unread";
        if (reply.HasErrors) return;
        Archive.Instance.Forget();
        foreach (var entry in reply.ScriptData?.GetGSDataList("result") ?? [])
        {
            if (User.me.Find(entry.GetString("Key")) is not { } part || entry.GetGSData("Data") is not { } stored) continue;
            part._id = entry.GetString("PlayerId") ?? "";
            part.Load(new GameSparksData(stored));
        }
        FormerOutbox.Forget();
        // The last game ended, or lost the reply, before it had booked them.
        foreach (var price in reply.ScriptData?.GetGSDataList("unpaid") ?? [])
        {
            AssetHelper.AddCount(price.GetIntOrDefault("id"), price.GetIntOrDefault("count"));
            GameSparksContents.Instance.save.Receipt([price.GetString("claim")!]);
        }
        base.OnLoad();
    }
}

/// <summary>Makes the record that has arrived ready for play.</summary>
public class GameSparksPostLoadUser : GameSparksUser
{
    public override void OnLoad()
    {
        var (me, shown) = (User.me, Temp.me.info);
        if (TOWN.TownRichFriend.First is { } rich) me.rich_friend.player_id = rich.auth_token;
        shown.rank = me.info.rank;
        shown.exp = me.info.exp;
        shown.town_rank = me.info.town_rank;
        shown.town_exp = me.info.town_exp;
        shown.town_rank2 = me.info.town_rank2;
        shown.town_exp2 = me.info.town_exp2;
        GameSparksSave.TakeReturnInfo(NetEventAccountDetail.Return);
        me.daily_mission.Initialize();
        me.map_state.Open(me.map_state.FindMapState(0).id, save: false);
        ChapterHelper.Build();
        BuildingHelper.CheckVersion(me);
        FacebookManager.KeepPhotoInStep();
        base.OnLoad();
    }
}
