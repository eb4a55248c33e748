using System.Numerics;
using Engine;
using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>
/// A new player who does what the screen asks and is given nothing: he follows the story and the missions' "Go", taps
/// the bubbles, and makes what his guests and his mission want. Between two rounds he lets a little time pass.
/// He reads orders and stock from the game, but acts only through pointer and keys.
/// </summary>
static class Newcomer
{
    const int FactoryId = 51011, JuiceBarId = 51002, Stock = 4, RoundSeconds = 20;
    const string Board = "town_story_mission2";

    static readonly HashSet<string> Pictured = [];

    static SceneTown Town => SceneTown.Instance;
    static USER.Mission.ITEM? Mission => USER.User.me.mission.Find(UIWidgetMission.MAIN_MISSION_ID);
    static MissionData.SUBJECT? Goal => Mission?.GetData()!.subjects[0];

    [Step("play to level _ within _")]
    static void Play(int level, TimeSpan limit)
    {
        var began = Time.UtcNow;
        while (UserHelper.GetRank() < level)
        {
            if (Time.UtcNow - began > limit) throw new Refusal($"level {UserHelper.GetRank()}, at \"{Goal?.title}\"");
            foreach (var chore in (Action[])[Pursue, TapFinishedWork, Serve, Harvest, MixDrinks])
            {
                Settle();
                chore();
            }
            Do($"skip {RoundSeconds}s");
            Journey.Seconds(2);
        }
        Settle();
    }

    static void Do(string step) => Step.Play(step);
    static bool Reaches(string path) => Sight.Reach(new(path, false)) != null;

    static void Picture(string occasion)
    {
        if (!Pictured.Add(occasion)) return;
        Journey.Seconds(.5);
        StorySteps.Picture();
    }

    static bool TapIfThere(string path)
    {
        Journey.Seconds(.5);
        if (!Reaches(path)) return false;
        Picture($"{path} {Goal?.title}");
        Do($"tap {path}");
        return true;
    }

    /// <summary>Reads whatever has come up, and closes it.</summary>
    static void Settle()
    {
        Journey.Seconds(.3);
        for (int tries = 0; StorySteps.Leads || UIPopupRoot.Instance.IsOpen(); tries++)
        {
            if (tries == 30) throw new Refusal("the screen does not come free");
            StorySteps.ToItsEnd();
            bool answered = TapIfThere($"{Board}/img_reward_btn") || StorySteps.Obey(pictured: true);
            if (!answered && !StorySteps.Leads && UIPopupRoot.Instance.IsOpen()) Hand.Strike(Key.Escape);
            Journey.Seconds(.7);
        }
    }

    static void Pursue()
    {
        if (Mission is not { } mission) return;
        var goal = Goal!;
        bool builds = goal.behaviour is BUILDING_BUILD or BUILDING_COUNT or BUILDING_MAIN_COUNT;
        if (!mission.IsComplete() && (!builds && goal.behaviour is not (LAND_OPEN_COUNT or STORAGE_UPGRADE) || IsWaiting))
            return;
        Do($"tap wdg_missions/{mission.id}");
        if (mission.IsComplete() || !TapIfThere($"{Board}/img_shortcuts")) return;
        Journey.Seconds(1.5);
        if (builds) Build(goal.behaviour == BUILDING_MAIN_COUNT ? 54108 : goal.target);
        else if (goal.behaviour == STORAGE_UPGRADE && TapIfThere("btn_upgrade")) TapIfThere("btn_expand");
        else if (goal.behaviour == LAND_OPEN_COUNT) OpenLand();
    }

    /// <summary>Something is being built or cleared.</summary>
    static bool IsWaiting => Bubbles.Any(bubble => bubble is NPCWidgetTimer or NPCServiceComplete);

    static void Build(int id)
    {
        if (!TapIfThere($"town_shop/{id}")) return;
        Settle();
        TapIfThere("store/btn_ok");
        Settle();
        TapIfThere("store/btn_cancel");
    }

    static void OpenLand()
    {
        Picture($"parcel {Goal?.title}");
        var marked = Town.focus.WorldPosition;
        PanTo(marked);
        Do($"tap ground {MathF.Floor(marked.X)},{MathF.Floor(marked.Z)}");
        TapIfThere("btn_open");
    }

    static List<NPCWidget> Bubbles => SceneTownWidget.Instance.ui.GetAllBelow<NPCWidget>();

    /// <summary>Holds the arrow keys until the point is about the middle of the window.</summary>
    static void PanTo(Vector3 point)
    {
        const float Near = 130, MostFrames = 300;
        foreach (var (axis, less, more) in ((int, Key, Key)[])[(1, Key.Down, Key.Up), (0, Key.Left, Key.Right)])
        {
            if (MathF.Abs(Off(axis)) < Near) continue;
            int key = (int)(Off(axis) < 0 ? less : more);
            Input.Feed(new(InputKind.KeyDown, Code: key));
            for (int frame = 0; frame < MostFrames && MathF.Abs(Off(axis)) >= Near; frame++) Journey.Frames(1);
            Input.Feed(new(InputKind.KeyUp, Code: key));
            Journey.Seconds(.7);        // the view glides on
        }

        float Off(int axis) => Town.camera.Value.ToScreen(point)[axis] - Screen.Size[axis] / 2;
    }

    static void TapBuilding(int id)
    {
        PanTo(Town.FindBuilding(id)!.Object.WorldPosition);
        Do($"tap building {id}");
    }

    static void Tap(NPCWidget bubble)
    {
        PanTo(bubble.Object.WorldPosition);
        if (!bubble.Object.ActiveInTree) return;
        Picture(bubble.Name);
        var widget = bubble.Get<Widget>()!;
        Hand.Tap(widget.Canvas!.MiddleOf(widget));
    }

    static void TapFinishedWork()
    {
        foreach (var bubble in Bubbles.Where(bubble => bubble is NPCServiceComplete))
        {
            Tap(bubble);
            Journey.Seconds(2);
            Settle();
        }
    }

    static void Serve()
    {
        foreach (var order in ActionGuestRequest.Instance.doing.ToList())
        {
            bool isShort = order.order.Exists(good => AssetHelper.GetCount(good.id) < good.count);
            if (order.widget == null || isShort) continue;
            Tap(order.widget);
            TapIfThere("town_guest/button_yes");
            Settle();
        }
    }

    /// <summary>How many more of these goods the orders and the mission ask for than there are.</summary>
    static int Lack(RecipeData recipe) => ActionGuestRequest.Instance.doing.SelectMany(order => order.order)
        .Where(good => good.id == recipe.id).Sum(good => good.count) - AssetHelper.GetCount(recipe.id)
        + (Goal?.target == recipe.id ? AssetHelper.GetCount(recipe.id) + 1 : 0);

    static IEnumerable<RecipeData> Unlocked(BuildingWorkFactoryBase maker) =>
        maker.recipes.Where(recipe => !RecipeList.IsLocked(recipe));

    static void Harvest()
    {
        var factory = Town.FindBuildingWork<BuildingWorkFactory>(FactoryId)!;
        if (factory.Slots.All(factory.HasWork)) return;
        TapBuilding(FactoryId);
        Journey.Seconds(.5);
        if (!Reaches("town_factory/btn_close")) return;
        foreach (int slot in factory.Slots.Where(factory.HasComplete)) TapIfThere($"town_factory/GRID/{slot}");
        int wanted = Goal?.behaviour == GOOD_OBTAIN_IN_FACTORY ? Stock * 3 : Stock;
        foreach (var recipe in Unlocked(factory).Where(recipe => Lack(recipe) > -wanted).OrderByDescending(Lack))
            if (factory.GetEmptyIndex() >= 0) TapIfThere($"town_factory/{recipe.id}/img_working");
    }

    static void MixDrinks()
    {
        if (Town.FindBuildingWork<BuildingWorkProduct4>(JuiceBarId) is not { } bar || IsWaiting) return;
        var recipe = Unlocked(bar)
            .Where(one => Lack(one) >= 0 && BuildingWorkProduct4.TimesMakeable(one) > 0).MaxBy(Lack);
        if (!bar.HasFinishedGoods && (recipe == null || bar.list.Count > 1)) return;
        TapBuilding(JuiceBarId);
        StorySteps.ToItsEnd();
        foreach (var (place, good) in bar.complete_list.Index().Reverse())
            if (good != 0) TapIfThere($"town_product/right_grid/{place}");
        if (recipe == null) return;
        TapIfThere($"town_product/LIST/{bar.recipes.IndexOf(recipe)}/handle");
        TapIfThere("town_product/Sprite_18");
    }
}
