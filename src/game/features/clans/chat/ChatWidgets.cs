using Engine;
using R3;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;
using CLAN_CHAT = GameSparksClans.CLAN_CHAT;

/// <summary>
/// An entry of the clan chat on the screen. Each kind of entry has its class and its template, and the layout makes a
/// widget as high as its text.
/// </summary>
public abstract class UIWidgetChatBase : Component
{
    public Label label = null!;
    public Label? username;

    /// <summary>Cleared while an action on the entry is under way, and when its time is over.</summary>
    [Runtime] public bool enable = true;
    [Runtime] public CLAN_CHAT data = null!;

    public float Height => Get<Widget>()!.Height;

    protected static GameSparksClans Clans => GameSparksContents.Instance.clans;

    public virtual void Set(CLAN_CHAT entry)
    {
        // The chat finds its widgets by this name.
        Name = $"{entry.timestamp}";
        data = entry;
    }

    /// <summary>What depends on the player's own storage has changed.</summary>
    public virtual void UpdateSimple() { }
    /// <summary>Runs in every frame.</summary>
    public virtual void UpdateTime() { }

    protected string Text(string key) => data.data.GetString(key) ?? (data.data.GetNumber(key) is { } number ? $"{number}" : "");
    protected int Number(string key) => int.TryParse(Text(key), out int number) ? number : 0;
    protected string message_id => Text("message_id");

    /// <summary>Asks for the entry to be taken out of the chat.</summary>
    /// <param name="time">By which the back end knows it.</param>
    public void RequestRemove(long time) => FirebaseChat.Instance.RemoveMessage(data.id, data.user_name, data.user_id,
        Clans.GetClanTag(), (int)data.member_status, label.Text, time, (int)data.type);

    public virtual void RequestRemove() => RequestRemove(Number("ts"));
}

/// <summary>An entry of a member, with his picture and its age.</summary>
public abstract class UIWidgetChatMember : UIWidgetChatBase
{
    const int Second = 1000, Minute = 60;

    public Label time = null!;
    public Label? status;
    public Picture? profile;

    int photo;
    string photo_url = "";
    long _shownMinutes = -1;

    protected long Age => (SyncTimeControl.Instance.epoch_now - data.timestamp) / Second;

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        var member = Clans.clan_info.FindMember(entry.user_id);
        if (username != null) username.Text = member?.name ?? entry.user_name;
        ShowGrade(member?.grade ?? entry.member_status);
        // The clan's record of the player himself may be older than his picture.
        if (entry.Mine)
        {
            photo = USER.User.me.info.photo;
            photo_url = USER.User.me.info.photo_url;
        }
        else if (member != null)
        {
            photo = member.photo;
            photo_url = member.photo_url;
        }
        else if (entry.data.ContainsKey("photo"))
        {
            // Who wants to join is no member yet.
            photo = Number("photo");
            photo_url = Text("photo_url");
        }
        if (profile != null) profile.Texture = ProfileManager.Instance.Get(entry.user_id, photo, photo_url);
        _shownMinutes = -1;
        UpdateTime();
    }

    /// <summary>Who is in no clan has none.</summary>
    protected void ShowGrade(GameSparksClans.GRADE grade)
    {
        if (status == null) return;
        status.Text = Clans.GetGradeName(grade);
        status.Object.Active = status.Text != "";
    }

    public override void UpdateTime()
    {
        long minutes = enable ? Math.Max(1, Age / Minute) : 0;
        if (minutes == _shownMinutes) return;
        _shownMinutes = minutes;
        time.Text = minutes switch
        {
            0 => "",
            1 => Localization.Format("544 {0} ago", "1" + Localization.Get("18 m")),
            _ => Localization.Format("544 {0} ago", StringUtility.toTime((int)minutes * Minute)),
        };
    }
}

/// <summary>What a member has typed, his call for help with his boxes, or an invitation to a clan.</summary>
public class UIWidgetChatMessage : UIWidgetChatMember
{
    protected const int Day = 24 * 60 * 60;

    public SceneObject? report_button;

    static FirebaseTranslateText Translator => FirebaseTranslateText.Instance;

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        SetLabel();
        if (report_button != null) report_button.Active = entry is { type: CHAT_TYPE.MESSAGE, Mine: false };
    }

    protected virtual void SetLabel()
    {
        if (data.type == CHAT_TYPE.HELP) return;
        if (data.data.ContainsKey("message")) label.Text = data.type == CHAT_TYPE.MESSAGE ? GetMessageString() : Text("message");
        else if (message_id == "1007") label.Text = Localization.Format("1007 {0} wants to join.", Text("name"));
    }

    public string GetMessageString() => Translator.GetString(data.id, Text("message"));

    public override void UpdateTime()
    {
        if (!enable) return;
        if (data.type == CHAT_TYPE.HELP && SyncTimeControl.Instance.epoch_now / 1000 - (data.data.GetNumber("ts") ?? 0) > Day)
        {
            enable = false;
            RequestRemove();
        }
        base.UpdateTime();
    }

    public override void RequestRemove() => RequestRemove(data.data.GetNumber("ts") ?? 0);
}

/// <summary>Goods that a member needs, with the button that gives him one.</summary>
public class UIWidgetChatGoodsRequest : UIWidgetChatMember
{
    const int Day = 24 * 60 * 60;

    public Sprite icon = null!, count_gague = null!;
    public Label count = null!;
    public Label? user_count;
    public SceneObject? btn_assist;

    [Runtime] public int goods_id;
    int count_current, count_total;

    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.GOODS_OBTAIN, GameEvent.BEHAVIOUR.GOODS_USE, GameEvent.BEHAVIOUR.STORAGE_UPDATE)
            .Where(happening => happening.id == goods_id).Subscribe(_ => UpdateSimple()).AddTo(this);

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        // What an older answer says is no longer true.
        if (data.data.ContainsKey("count") && Number("count") < count_current) return;
        count_current = Number("count");
        goods_id = Number("id");
        if (data.data.ContainsKey("total")) count_total = Number("total");
        Object.GetWidgetHelper().SetItemImage(icon.Name, goods_id);
        label.Text = AssetHelper.GetName(goods_id);
        count.Text = $"{count_current}/{count_total}";
        count_gague.Amount = count_current < 1 ? 0 : count_current / (float)count_total;
        UpdateSimple();
        ShowAssist();
        if (count_current >= count_total || Clans.IsJoinClan() && !IsOfMember) RequestRemove();
    }

    bool IsOfMember => Clans.clan_info.IsContainMember(data.user_id);

    void ShowAssist()
    {
        if (btn_assist != null) btn_assist.Active = count_current < count_total && IsOfMember;
    }

    public override void UpdateSimple()
    {
        if (goods_id >= 1 && user_count != null)
            user_count.Text = Localization.Format("1011 You have {0}", AssetHelper.GetCount(goods_id));
    }

    public override void UpdateTime()
    {
        if (!enable) return;
        if (Age > Day)
        {
            enable = false;
            if (btn_assist != null) btn_assist.Active = false;
            RequestRemove();
        }
        // A new member's wish may be here before the news that he has joined.
        else ShowAssist();
        base.UpdateTime();
    }

    public override void RequestRemove() => RequestRemove(data.data.GetNumber("ts") ?? 0);
}

/// <summary>Somebody who wants to join. Who may answer him has the buttons for it.</summary>
public class UIWidgetChatJoinRequest : UIWidgetChatMember
{
    public SceneObject btn_refuse = null!, btn_accept = null!;

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        if (message_id != "1007") return;
        label.Text = Localization.Format("1007 {0} wants to join.", Text("name"));
    }

    public override void UpdateTime()
    {
        // The player's grade may change while it is on the screen.
        btn_accept.Parent!.Active = Clans.ClanEditable(Clans.clan_info.MyGrade());
        base.UpdateTime();
    }
}

/// <summary>News of the clan and its quests.</summary>
public class UIWidgetChatSystem : UIWidgetChatMember
{
    const string Unknown = "..";

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        label.Text = Sentence();
    }

    string Sentence()
    {
        // A new grade is given by somebody else.
        string name = NameNow(message_id == "1009" ? Text("player") : data.user_id);
        bool hasItem = data.data.ContainsKey("item_id");
        return message_id switch
        {
            "1013" => Localization.Get("1013 Clan created."),
            "1012" or "1007" => Localization.Format(message_id, name),
            "1010" when name != "" => Localization.Format("1010 {0} left the clan.", name),
            "1009" when name != "" => NewGrade(name),
            "1124" when hasItem => Localization.Format("1124 {0} removed a scroll.", username!.Text, AssetHelper.GetName(Number("item_id"))),
            "1133" or "1134" => Localization.Format(message_id, AssetHelper.GetName(Number("item_id"))),
            _ => Unknown,
        };
    }

    /// <summary>Members may have changed their names since. Who has left is named as he was.</summary>
    string NameNow(string player) => Clans.clan_info.FindMember(player)?.name ?? Text("name");

    string NewGrade(string name)
    {
        if (Number("type") == 0)
            return Localization.Format("1009 {0} is now {1}.", name, Clans.GetGradeName((GameSparksClans.GRADE)Number("grade")));
        string other = string.IsNullOrWhiteSpace(username!.Text) ? Text("new_master_name") : username.Text;
        return Localization.Format("1377 {0} passed the clan to {1}.", name, other);
    }
}

/// <summary>A notice to all. It has no author and no age.</summary>
public class UIWidgetChatNotice : UIWidgetChatBase
{
    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        username!.Text = Localization.Get("678 Notice");
        label.Text = message_id switch
        {
            "1008" => Localization.Format("1008 {0} changed the mission...", Text("name")),
            "1425" => Localization.Format("1425 {1} leads in {0}", Activity(), Text("name")),
            _ => "..",
        };
    }

    string Activity()
    {
        int place = data.data.ContainsKey("activity_type") ? Number("activity_type") + 1 : 0;
        return GameDatabase.Instance.club_activity.Find(row => row.id == place) is { } activity && int.TryParse(activity.string_id, out int text)
            ? GameDatabase.Instance.language[text] : "";
    }
}

/// <summary>A line of the player's own log: who has given him goods or filled a box of his.</summary>
public class UIWidgetChatLog : UIWidgetChatMessage
{
    public SceneObject icon = null!, new_mark = null!;
    public Label clubname = null!;
    public Sprite item1 = null!, item2 = null!;

    public override void Set(CLAN_CHAT entry)
    {
        base.Set(entry);
        bool isMate = Clans.clan_info.IsContainMember(entry.user_id);
        clubname.Text = isMate ? Clans.clan_info.name : "";
        SetItems();
        Object.GetWidgetHelper().SetClanMark(icon.Name, isMate ? Clans.clan_info.icon : null);
        SetNewMark();
    }

    protected override void SetLabel() => label.Text = Text("message").Replace(FirebaseChat.HelperName, username!.Text);

    void SetItems()
    {
        string? kind = Text("assist") switch
        {
            FirebaseChat.ASSIST_GOODS => "icon_item_box",
            FirebaseChat.ASSIST_AIRPORT => "icon_airport",
            FirebaseChat.ASSIST_CRUISE => "icon_cruise",
            FirebaseChat.ASSIST_HELIPORT => "icon_helicopter",
            _ => null,
        };
        if (kind == null) return;
        UIAtlasManager.Instance.Set(item1, AssetHelper.GetResource(Number("id")));
        UIAtlasManager.Instance.Set(item2, kind);
    }

    /// <summary>The badge of the tab says how many are new; single lines are not marked.</summary>
    public void SetNewMark() => new_mark.Active = false;
}
