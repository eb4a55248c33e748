using System.Collections;
using System.Numerics;
using Engine;
using QelJSON.Convert;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The lobby: the door to its owner's page. It wears a style, and one bubble for the most pressing news.
/// </summary>
public class BuildingWorkResort : BuildingWork
{
    public const int FirstStyle = 1;

    const string ProfilePhotoSaveName = "ProfilePhotoSave";
    const float NearlyFull = .8f, FeeCheckSeconds = 10, UnveilSeconds = .6f;

    /// <summary>The marks that the bubble stands for, the most pressing first.</summary>
    static readonly Notice[] Notices =
    [
        new("lobby_ranking", "crown", UIPopupMyPage.RankingTab),
        new("lobby_profile", "camera", UIPopupMyPage.RecordsTab),
        new("lobby_servicefee", "coin", UIPopupMyPage.FeesTab),
        new("lobby_guestbook", "guest_book", UIPopupMyPage.GuestBookTab),
        new("lobby_guestbook_new", "guest_book", UIPopupMyPage.GuestBookTab),
        new("achievement", "star", UIPopupMyPage.RecordsTab),
    ];

    /// <param name="Tab">Where a click on the bubble leads.</param>
    sealed record Notice(string Badge, string Icon, int Tab);

    /// <summary>The style of the lobby, and the finest that it may have: none while the lobby of a further map is closed.</summary>
    [Runtime] public int resource = FirstStyle, finest = FirstStyle;
    /// <summary>A new style has yet to be put up.</summary>
    [Runtime] public bool resource_change;
    /// <summary>The rankings have opened, and the player has not looked at them yet.</summary>
    [Runtime] public bool IsNoticeRanking;
    /// <summary>The lobby opens no page meanwhile.</summary>
    [Runtime] public bool customizing;

    NPCWidget? bubble;
    /// <summary>Where the page opens the next time, if the player comes for something.</summary>
    int? wanted;
    /// <summary>The box will soon take no more.</summary>
    bool fees_due;

    /// <summary>The profile pictures that are no longer new to the player.</summary>
    public List<int> check_profile_ids =>
        field ??= JsonConverter.ToObject<List<int>>(Preferences.Text(ProfilePhotoSaveName, "[]")) ?? [];

    public void SaveProfileNew() => Preferences.Set(ProfilePhotoSaveName, JsonConverter.ToJSON(check_profile_ids));

    public override bool IsSerialize() => true;

    public override void Save(IData stream) =>
        stream.AddNumber("resource", resource).AddNumber("finest", finest).AddBoolean("isNoticeRanking", IsNoticeRanking);

    public override void Load(IData stream)
    {
        resource = stream.GetInt("resource") ?? FirstStyle;
        finest = stream.GetInt("finest") ?? resource;
        IsNoticeRanking = stream.GetBoolean("isNoticeRanking") ?? false;
    }

    public override void Load()
    {
        Dress();
        building.Add(Selectable.Attribute.LONGPRESS);
        GameEvent.Receive(RANK_UP, TOWNRANK_UP, SERVICE_FEE_COMPLETE, GUEST_BOOK_NEW_NOTICE_CHECK)
            .Subscribe(OnNews).AddTo(this);
        GameEvent.Receive(PROFILE_UNLOCK).Subscribe(unlock => UnlockProfile(unlock.id)).AddTo(this);
        GameEvent.Receive(LOBBY_UNLOCK).Subscribe(unlock => UnlockLobby(unlock.id)).AddTo(this);
        GameEvent.onLoadComplete.Subscribe(_ => WatchFees()).AddTo(this);
        Observable.Interval(TimeSpan.FromSeconds(FeeCheckSeconds)).Subscribe(_ => WatchFees()).AddTo(this);
    }

    public override void Visit()
    {
        Dress();
        GameEvent.onLoadComplete.Subscribe(_ => CheckBadges()).AddTo(this);
    }

    public bool IsClosed => finest < FirstStyle;

    void Dress()
    {
        if (UIPopupMyPageCustomUpgrade.Opening != null) finest = 0;
        base.Load();
        UpdateMesh(resource, open: false);
        SceneTown.objectSelected.Where(_ => SceneTown.done).Subscribe(chosen =>
        {
            // Whoever turns to another building no longer comes for anything here.
            if (chosen != null && chosen != building) wanted = null;
            CheckBadges();
        }).AddTo(this);
    }

    void OnNews(GameEvent news)
    {
        if (news.behaviour == RANK_UP && UserHelper.GetRank() == UIPopupMyPage.SocialLevel)
        {
            IsNoticeRanking = true;
            Save(false);
        }
        WatchFees();
    }

    void WatchFees()
    {
        if (!SceneTown.owner) return;
        var box = SceneTownServiceFee.Instance;
        var level = UserHelper.GetRankData(UserHelper.GetRank());
        int gathered = box.Value;
        TownState.Instance.SetValue(TownStateID.SERVICE_FEE_UP_80, gathered >= level.calc_bonus_limit);
        TownState.Instance.SetValue(TownStateID.SERVICE_FEE_FULL, box.Collectable && gathered >= box.Expected);
        fees_due = box.Collectable && gathered >= box.Full * NearlyFull;
        CheckBadges();
    }

    public bool CheckBadgeNewProfile() => BadgeBuilder.Check("lobby_profile");

    public void CheckBadges()
    {
        BadgeBuilder.Clear();
        var notice = Array.Find(Notices, notice => IsLit(notice.Badge));
        if (notice == null || SceneTown.objectSelected.Value != null)
        {
            SceneTownWidget.Instance.Dispose(ref bubble);
            return;
        }
        bubble = SceneTownWidget.Instance.Add("lobby_notice", building.Object, mark, _ => OnBubble());
        if (bubble is BuildingTakeItem picture) picture.SetIcon(notice.Icon);
    }

    void OnBubble()
    {
        wanted = Array.Find(Notices, notice => IsLit(notice.Badge))?.Tab;
        OnSelect();
    }

    /// <summary>The player is on his way to the fees.</summary>
    public void ExpectForFees() => wanted = UIPopupMyPage.FeesTab;

    bool IsLit(string badge) => BadgeBuilder.Check(badge) || fees_due && badge == "lobby_servicefee";

    public static LobbyData? StyleOf(int id) =>
        GameDatabase.Instance.lobbys.Find(row => row.id == id && row.map_index == SceneTown.map_id);

    /// <param name="open">The new model springs up before the player's eyes.</param>
    public void UpdateMesh(int id, bool open)
    {
        if (StyleOf(id == 0 ? FirstStyle : id) is not { } style) return;
        var model = Get<Model>()!;
        if (model.Src != style.resource) model.Src = style.resource;
        if (!open) return;
        building.BounceOnSelect();
        SceneTownFX.Instance.Add(mark, "confetti", "effects");
    }

    /// <summary>
    /// The style is the lobby's at once. Whoever celebrates it changes the model, or else the next load.
    /// </summary>
    public void UnlockLobby(int id)
    {
        if (StyleOf(id) == null || id <= finest) return;
        resource_change = resource != id;
        resource = id;
        finest = id;
        CheckBadges();
        Save(false);
    }

    /// <summary>Gives the lobby one of the styles that it may have.</summary>
    public void Wear(int id)
    {
        if (id > finest || id == resource) return;
        resource = id;
        UpdateMesh(id, open: true);
        Save(false);
    }

    public void UnlockProfile(int id)
    {
        if (!GameDatabase.Instance.profile_photos.Exists(row => row.id == id)) return;
        CheckBadges();
        Save(false);
    }

    /// <summary>Brings the view over the lobby.</summary>
    public IEnumerator Upgrade()
    {
        var view = SceneTown.Instance.camera;
        view.MoveTo(Object.WorldPosition with { Y = view.root.WorldPosition.Y }, 0, isForce: false);
        while (view.tween_moving) yield return null;
    }

    /// <summary>Shows the player the style that he has just got.</summary>
    public IEnumerator Unveil()
    {
        resource_change = false;
        yield return Upgrade();
        yield return UnveilSeconds;
        UpdateMesh(resource, open: true);
        SoundManager2.Instance.Play("upgrade_2");
    }

    public Vector3 GetDestination(int slot) => (Object.FindDeep("door") ?? Object).WorldPosition;

    public override void LongPress()
    {
        if (!SceneTown.owner || building is not BuildingSlot) return;
        if (!SceneTown.Instance.EditMode) SceneTown.Instance.StartEditMode();
        UIPageManager.Instance.Open(UIPageLobbyCustomize.Page);
    }

    /// <summary>Missions do not count it.</summary>
    public override void Select() { }

    /// <summary>Nobody hears this: a building says no by itself on a visit, and a visitor's tap opens the page, as his button does.</summary>
    public override bool HasCompletedWork() => !User.current.own;

    public void OnSelect() => SceneTown.Instance.BuildingSelect(building);

    /// <summary>The player has his page also while the lobby of a further map is closed.</summary>
    public void OpenMyPage() => OpenPage();

    public override SceneObject? OpenPopup()
    {
        if (customizing) return null;
        return IsClosed && wanted == null && SceneTown.owner ? UIPopupMyPageCustomUpgrade.OfferOpening(this) : OpenPage();
    }

    SceneObject? OpenPage()
    {
        if (UIPopupRoot.Activate<UIPopupMyPage>(UIPopupMyPage.Layout) is not { } page) return null;
        page.SetResort(this);
        page.OpenAt(wanted);
        wanted = null;
        return page.Object;
    }
}

/// <summary>Announces, once each, the profile pictures and lobby styles that the player earns.</summary>
public class BuildingWorkResortEvent : Component
{
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    protected override void Start() =>
        GameEvent.onLoadComplete.Take(1).Where(_ => SceneTown.owner).Subscribe(_ => OnTownLoaded()).AddTo(this);

    void OnTownLoaded()
    {
        var subjects = Tables.profile_photos.Select(row => row.subject)
            .Concat(Tables.lobbys.Select(row => row.subject));
        GameEvent.Receive([.. subjects.Select(subject => subject.behaviour).Distinct().Except([RECORD_UPDATE])])
            .Subscribe(Check).AddTo(this);
        // A lobby that opens late has at once what the town's rank has brought meanwhile: nobody is to pay for that.
        GameEvent.Receive(LOBBY_UNLOCK).Where(unlock => unlock.id == BuildingWorkResort.FirstStyle).Subscribe(_ => CheckTownRank()).AddTo(this);
        var calendar = EventManager.Instace;
        calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        foreach (int id in calendar.GetActiveEventIds().ToArray()) GameEvent.Publish(EVENT_JOIN, id, 1);
        Check(new(RANK, UserHelper.GetRank(), 1));
        CheckTownRank();
    }

    static void CheckTownRank() => Check(new(TOWNRANK_UP, UserHelper.GetTownRank(), 1));

    static void Check(GameEvent happening)
    {
        // Several rows may ask for the same, so all are judged before any is noted.
        var photos = Tables.profile_photos.FindAll(row => IsMet(row.subject, happening) && !User.me.record.Contains(row.subject));
        foreach (var photo in photos) Announce(PROFILE_UNLOCK, photo.id, photo.subject);
        // Each lobby knows which styles it has had. The record cannot tell: both maps ask for the same.
        // A closed one has to be opened first, which has its price.
        if (SceneTown.Instance.FindBuildingWorkResort() is not { IsClosed: false } lobby) return;
        foreach (var style in Tables.lobbys)
            if (style.map_index == SceneTown.map_id && style.id > lobby.finest && IsMet(style.subject, happening))
                GameEvent.Publish(LOBBY_UNLOCK, style.id, 1);
    }

    static bool IsMet(MissionData.SUBJECT subject, GameEvent happening) =>
        subject.behaviour != NONE && subject.Matches(happening) && subject.After(0, happening) >= subject.count;

    static void Announce(GameEvent.BEHAVIOUR unlock, int id, MissionData.SUBJECT earned)
    {
        User.me.record.Add(earned.behaviour, earned.target, earned.count);
        GameEvent.Publish(unlock, id, 1);
    }
}
