using System.Collections;
using Engine;
using Visitor = GameSparksVisitor.VISITOR;

namespace TOWN;

/// <summary>Who has visited the player's town, the latest first.</summary>
public class UIPopupMypageVisitor : UIMyPageMenu
{
    public ReuseGrid grid = null!;

    static GameSparksVisitor Service => Services.visitor;

    TypedList<Visitor> Rows => field ??= new(grid, Fill) { Order = all => all.OrderByDescending(visit => visit.time) };

    public override void Open()
    {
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
        Rows.Show(Service.data.visitors);
    }

    static void Fill(UIWidgetHelper row, Visitor visitor)
    {
        var who = visitor.info;
        row.SetPlayer("wdg_player", new(who.Name, who.Rank, who.Photo, who.TownRank, visitor.clan_icons))
            .SetText("txt_like_count", Figures.Number(visitor.like)).SetText("txt_time", OtherPlayer.Ago("544 {0} ago", visitor.time))
            .SetActive("img_friend", GameSparksVisit.IsFriend(visitor.id)).SetActive("img_new", visitor.isNew);
        Service.data.DeleteNew(visitor.id);
    }

    public void OnVisit(SceneObject row) => Services.visit.VISIT_TOWN(Rows.ItemOf(row).id);
}
