using System.Collections;
using Engine;
using R3;
using Visitor = GameSparksVisitor.VISITOR;

namespace TOWN;

/// <summary>Who has visited the player's town, the latest first.</summary>
public class UIPopupMypageVisitor : UIMyPageMenu
{
    public ReuseGrid grid = null!;

    static GameSparksVisitor Service => Services.visitor;

    readonly NextLook others = new();
    /// <summary>Who is marked as new. He stays so while the player reads, though the list is filled again and again.</summary>
    readonly HashSet<string> new_ids = [];
    /// <summary>He has the list before him, and may have scrolled.</summary>
    bool _isListed;

    TypedList<Visitor> Rows => field ??= new(grid, Fill) { Order = all => all.OrderByDescending(visit => visit.time) };

    protected override void Awake() => GameEvent.Receive(GameEvent.BEHAVIOUR.VISITOR_LOAD).Where(_ => Object.ActiveInTree)
        .Subscribe(_ => List()).AddTo(this);

    /// <summary>The next one may come while the player reads.</summary>
    protected override void Update()
    {
        if (others.TakeTurn(Service)) Service.Reload(@lock: false);
    }

    public override void Open()
    {
        others.Note();
        new_ids.Clear();
        _isListed = false;
        Service.update_lock = true;
        StartRoutine(_Open());
    }

    public override void Close()
    {
        Service.update_lock = false;
        StopRoutines();
    }

    // A visit switches every popup off without telling it.
    protected override void OnDisable() => Service.update_lock = false;

    IEnumerator _Open()
    {
        while (!Service.IsWait()) yield return null;
        if (Service.IsRefreshable(auto: false)) Service.Reload(@lock: true);
        while (!Service.IsWait()) yield return null;
        if (!_isListed) List();
    }

    void List()
    {
        NoteNew();
        if (_isListed) Rows.Update(Service.data.visitors);
        else Rows.Show(Service.data.visitors);
        _isListed = true;
    }

    void NoteNew()
    {
        foreach (var visitor in Service.data.visitors) if (visitor.isNew) new_ids.Add(visitor.id);
        Service.VISITOR_ALL_NEW_VIEW();
    }

    void Fill(UIWidgetHelper row, Visitor visitor)
    {
        var who = visitor.info;
        row.SetPlayer("wdg_player", new(who.Name, who.Rank, who.Photo, who.PhotoUrl, who.TownRank, visitor.clan_icons))
            .SetText("txt_like_count", Figures.Number(visitor.like)).SetText("txt_time", OtherPlayer.Ago("544 {0} ago", visitor.time))
            .SetActive("img_friend", Acquaintance.IsFriend(visitor.id)).SetActive("img_new", new_ids.Contains(visitor.id));
    }

    public void OnVisit(SceneObject row) => Services.visit.VISIT_TOWN(Rows.ItemOf(row).id);
}
