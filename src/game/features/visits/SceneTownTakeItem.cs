using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The daily gift: one workshop of a friend's town offers the visitor one of its goods.</summary>
public class SceneTownTakeItem : Component
{
    const string DeviceKey = "player_guid", AutoMoveKey = "VISIT_TOWN_AUTO_MOVE_PRESENT";
    const int DeviceNumbers = 10_000_000, BarnTolerance = 10, EveryBuilding = 0;
    const long LessonBuilding = 1109;
    const float SettleSeconds = .4f, BubbleMiddle = .7f, PoofSeconds = 1, FlightLift = 15;

    /// <summary>The instance on which the story wants the next gift; 0 for none.</summary>
    public static long tutorial_select_building;

    /// <summary>In whose town the visitor has asked for the way to a gift on the other map. He may never come there.</summary>
    static string? _askedOf;

    int item_id;
    BuildingBase? building;
    /// <summary>The gift is the story's, which the back end does not count.</summary>
    bool tutorial;

    static GameSparksContents Services => GameSparksContents.Instance;
    static string Giver => GameSparksVisit.data.id;

    static bool IsDue => (Giver == User.me.rich_friend.player_id || Acquaintance.IsFriend(Giver))
        && !Services.take.take.HasID(Giver);

    SceneObject Pivot => building!.goWork!.Object.Find("UI") ?? Standing.mark;

    /// <summary>What is seen of the maker: a workshop inside the work center has no roof of its own.</summary>
    BuildingWork Standing => building is BuildingInside ? Services.work_center.Building_work! : building!.goWork!;

    /// <summary>The middle of the gift's bubble, if there is a gift.</summary>
    public Vector3? Place => building == null ? null : Pivot.WorldPosition + Vector3.UnitY * BubbleMiddle;

    /// <summary>The goods in that bubble.</summary>
    public SceneObject? Picture { get; private set; }

    protected override void Start()
    {
        if (SceneTown.owner)
        {
            _askedOf = null;        // whoever has gone home sets out anew
            return;
        }
        GameEvent.onLoadComplete.Subscribe(_ => Offer()).AddTo(this);
        // While the player looks around, the host may become a friend, and a new day bring a new gift.
        GameEvent.Receive(FRIEND_ACCEPT, FRIEND_ACCEPT_MESSAGE, FRIEND_INVITE, FRIEND_INVITE_MESSAGE, DAY_REFRESH).Where(_ => building == null)
            .Subscribe(_ => Offer()).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => StartRoutine(GoOnMoving())).AddTo(this);
        GameEvent.Receive(MOVE_TAKE_ITEM).Subscribe(_ => MoveToGift()).AddTo(this);
    }

    public void SetTutorialItem()
    {
        if (building != null) SceneTownWidget.Instance.Remove(building.Object);
        tutorial_select_building = LessonBuilding;
        Offer();
    }

    void Offer()
    {
        if (tutorial_select_building < 1 && !IsDue) return;
        item_id = 0;
        long number = TodaysNumber();
        int level = UserHelper.GetRank();
        if (SelectBuilding(level, number) is not { } maker
            || SelectRecipe(level, maker, number) is not { } goods) return;
        item_id = goods.id;
        building = maker;
        if (SceneTownWidget.Instance.Add("take_item", maker.Object, Pivot, _ => OnSelect()) is not BuildingTakeItem bubble) return;
        bubble.SetIcon(AssetHelper.GetResource(item_id));
        Picture = bubble.icon.Object;
    }

    /// <summary>The same all day for one town on one machine, so that coming back brings no other gift.</summary>
    static long TodaysNumber()
    {
        if (!Preferences.Has(DeviceKey)) Preferences.Set(DeviceKey, Dice.Range(0, DeviceNumbers));
        long day = DayCount.Date;
        return day * TimeSpan.TicksPerDay + day + Giver.LastOrDefault() + Preferences.Int(DeviceKey);
    }

    BuildingBase? SelectBuilding(int level, long number)
    {
        var groups = SceneTownGroup.Instance;
        var factories = groups.factory.GetComponent<ECS.BuildingWorkFactory>().Select(member => member.work.building);
        var workshops = groups.product.GetComponent<ECS.BuildingWorkProduct>().Select(member => member.work.building);
        var makers = factories.Concat(workshops).Where(maker => maker.data!.level <= level).ToList();
        if (makers.Count == 0 || tutorial_select_building < 1) return Chosen(makers, number);
        var wanted = makers.Find(maker => maker.Index == tutorial_select_building);
        tutorial_select_building = 0;
        tutorial = true;
        return wanted != null ? wanted : Chosen(makers, number);
    }

    static RecipeData? SelectRecipe(int level, BuildingBase maker, long number)
    {
        if (maker.data is not BuildingProductData { products: var made }) return null;
        var recipes = GameDatabase.Instance.recipes;
        return Chosen(recipes.FindAll(row => row.player_rank <= level && row.view && made.Contains(row.id)), number);
    }

    static T? Chosen<T>(List<T> choices, long number) where T : class =>
        choices.Count == 0 ? null : choices[(int)(number % choices.Count)];

    void MoveToGift()
    {
        var page = UIPageFriend.Instance;
        if (building != null) SceneTown.Instance.GlideTo(building);
        else if (IsDue && page.map.next_id != GameSparksVisit.AnyMap)
        {
            Preferences.Set(AutoMoveKey, 1);
            _askedOf = Giver;
            page.OnMapMove();
        }
        else if (Services.take.take.HasID(Giver)) GameSparksItem.NotToday("349 Already collected.");
        else UIToast.Message(Localization.Get("visit.no_gift"));
    }

    IEnumerator GoOnMoving()
    {
        if (Preferences.Int(AutoMoveKey) == 0) yield break;
        Preferences.Set(AutoMoveKey, 0);
        if (building == null || _askedOf != Giver) yield break;
        yield return SettleSeconds;
        MoveToGift();
    }

    public void OnSelect() => OnTake(item_id);

    public void OnTake(int id)
    {
        long now = SyncTimeControl.Instance.date_time_now;
        float doubling = BuffHelper.GetBuffRateValue(User.me, EveryBuilding, BuildingUpgradeBuff.TAKE_ADD, now);
        var gift = new Item(id, doubling >= Dice.Value ? 2 : 1);
        if (tutorial)
        {
            tutorial = false;
            OnTakeEvent(gift);
        }
        else if (User.me.barn.GetCount() >= User.me.info.GetBarnCapacity() + BarnTolerance)
            UIToast.Message(Localization.Get("1872 Not enough room in the barn."));
        else Services.take.TAKE_TOWN_ITEM(Giver, gift, () => OnTakeEvent(gift));
    }

    // The player may have left the town before the answer came. The gift is his all the same.
    public void OnTakeEvent(Item gift)
    {
        var from = building == null ? default : UITools.GetPosition(Pivot) + Vector3.UnitY * FlightLift;
        GameEvent.Obtain(gift.id, gift.count, from);
        GameEvent.Publish(TOWN_TAKE, count: 1);
        if (building == null) return;
        if (SceneTownReward.Instance != null)
            foreach (var extra in SceneTownReward.Instance.FriendRecipeGet().ToArray())
                GameEvent.Obtain(extra.id, extra.count, from);
        var poof = Resources.Load<SceneObject>("etc/HeartPoof")!.Copy(building.Object);
        poof.WorldPosition = building.Object.WorldPosition + Vector3.UnitY;
        poof.Destroy(PoofSeconds);
        SceneTownWidget.Instance.Remove(building.Object);
        building = null;
        Offer();        // the day's own gift, after the story's
    }
}
