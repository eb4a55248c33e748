using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>
/// The book of all buildings that the player has ever owned, each under the first of its forms. The back end keeps it;
/// what could not be sent is sent again.
/// </summary>
public class GameSparksItemBook : GameSparksItem
{
    const int Loaded = 0, NoBookYet = 2;
    /// <summary>The items of this event belong to no collection.</summary>
    const int NoEvent = 9999;
    const float RetryAfter = 5;

    readonly SortedSet<int> list = [];
    /// <summary>Won in this run, and not looked at.</summary>
    readonly HashSet<int> _new = [];
    readonly HashSet<int> _unsent = [];
    double _nextTry;

    public GameSparksItemBook() => IsUseLock = false;

    public override void Init()
    {
        base.Init();
        list.Clear();
        _new.Clear();
        _unsent.Clear();
    }

    public override void Load() => LOAD_ITEM_BOOK();

    static LogEventRequest Request(string @operator) =>
        GameSparksHelpers.Request("ITEM_BOOK2").SetEventAttribute("operator", @operator);

    public void LOAD_ITEM_BOOK(Action? done = null) => Send(Request("load"), reply =>
    {
        int result = reply.HasErrors ? -1 : reply.ScriptData?.GetInt("result") ?? -1;
        if (result is not (Loaded or NoBookYet)) return;
        list.UnionWith(reply.ScriptData!.GetIntList("list") ?? []);
        if (result == NoBookYet) FirstCalc();
        done?.Invoke();
        IsLoadComplete = true;
    });

    /// <summary>The first book of a player holds what he owns of the events' collections.</summary>
    void FirstCalc()
    {
        var collected = GameDatabase.Instance.event_items.Where(item => item.event_id != NoEvent).Select(item => item.id);
        list.UnionWith(Owned().Where(data => !data.IsReform).Select(data => data.First).Intersect(collected));
        SET([.. list]);
    }

    /// <summary>The services and decorations that stand on either map, and all that is stored.</summary>
    public static IEnumerable<BuildingData> Owned() => new[] { User.me.town2, User.me.town3 }
        .SelectMany(town => town.data.BaseData.Keys.Where(id => town.GetCount(id) > 0 || town.data.GetIntList(id)?.Count > 0))
        .Select(StringUtility.GetID)
        .Where(id => BuildingHelper.GetCategory(id) is KZMBuilding.SERVICE or KZMBuilding.DECO)
        .Select(GameDatabaseSearch.Building).OfType<BuildingData>()
        .Concat(Shelf.Special.Prepend(Shelf.Normal).SelectMany(shelf => shelf.Buildings));

    void SET(List<int> ids) => Tell("set", ids);
    void ADD(List<int> ids) => Tell("add", ids);

    void Tell(string @operator, List<int> ids)
    {
        _unsent.UnionWith(ids);
        Send(Request(@operator).SetEventAttribute("data", ids), reply =>
        {
            if (reply.HasErrors) _nextTry = Time.RealNow + RetryAfter;
            else _unsent.ExceptWith(ids);
        });
    }

    protected override void Update()
    {
        if (_unsent.Count > 0 && IsLoadComplete && IsWait() && Time.RealNow >= _nextTry) ADD([.. _unsent]);
    }

    public void Obtain(int id, bool is_new)
    {
        if (GameDatabaseSearch.Building(id) is not { } data || !list.Add(data.First)) return;
        _unsent.Add(data.First);
        if (is_new) _new.Add(data.First);
    }

    public void Obtain(IEnumerable<int> ids)
    {
        foreach (int id in ids) Obtain(id, is_new: false);
    }

    public bool Check(int id) => list.Contains(id);
    public int HasCount(IEnumerable<EventItemData> items) => items.Count(item => Check(item.id));
    public bool HasNew => _new.Count > 0;
    public bool IsNew(int id) => _new.Contains(id);
    public void NewView(int id) => _new.Remove(id);
    public void ViewClear() => _new.Clear();

    /// <summary>A building that comes by several ways is listed once for each.</summary>
    public static List<EventItemData> GetEventItemList(int event_id) => [.. GameDatabase.Instance.event_items
        .Where(item => item.event_id == event_id).DistinctBy(item => (item.id, item.type))];

    public static List<int> GetEventItemIdList(int event_id) => GetEventItemList(event_id).ConvertAll(item => item.id);
}
