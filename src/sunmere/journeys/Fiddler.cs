using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// A player without a plan, who touches whatever is within reach. <c>seed=N</c> makes another of him, <c>--trace</c> prints what he does
/// and what it gains or costs, and with <c>--on</c> he goes on after a fault.
/// </summary>
static partial class Fiddler
{
    const int Remembered = 12, LongestBare = 10;

    static readonly (int Weight, Func<string> Do)[] Habits =
    [
        (56, TapWidget), (3, TapTwice), (3, DragWidget), (12, TapBuilding), (4, HoldBuilding), (5, TapAnywhere), (6, DragAnywhere),
        (2, Wheel), (1, Turn), (4, () => Strike(Key.Escape)), (1, () => Strike(Key.Space)), (2, Wait), (2, Skip),
    ];

    static readonly string[] Words =
    [
        "Mia", "sun", "Palm tree", "x", "[b]{0}", "바다", "", " ", "0", "-1", "99999999999", "%s\n</x>", "🌴é\u0301", new('W', 3000),
    ];

    static readonly Queue<string> Last = [];
    static readonly Dictionary<string, int> Touched = [];
    static readonly Random Chance = new(Journey.Seed);

    /// <summary>How often he is quicker than the animations.</summary>
    static double _haste = .25;

    static bool AskedToQuit => IsAsked("465");
    static bool IsAsked(string question) => UIPopupRoot.Instance.IsOpen() && Sight.Find(new(Localization.Get(question), true)).Any();
    static bool AtHome => SceneTown.done && !UIPopupRoot.Instance.IsOpen() && UIPageManager.Instance.Current == 0;

    [Step("fiddle _")]
    static void Fiddle(int actions) => Fiddle(actions, within: null);

    /// <summary>He keeps coming back to some tab of the storage, and likes the menus of its cards.</summary>
    [Step("fiddle _ in the storage")]
    static void FiddleInStorage(int actions) => Fiddle(actions, () =>
    {
        LeaveOffers();
        var popup = UIPopupRoot.Instance.Find("town_shop")!;
        if (AtHome) UIPopupRoot.Instance.Open("town_shop");
        if (popup.Active && popup.Get<UIPopupShop>() is { current: not UIPopupShopStorage } shop)
        {
            shop.GoStorage();
            shop.storage_panel.OnSelectCategory(Chance.Next(shop.storage_panel.list.Length));
            Journey.Seconds(.5);
        }
        if (Sight.WithinReach.Where(widget => widget.Name is "img_sell" or "btn_menu").ToList() is [_, ..] menus
            && Chance.Next(4) > 0 && Pick(menus, _ => 1) is var menu)
            Hand.Tap(menu.Canvas!.MiddleOf(menu));
    });

    // A counter leads there, where buildings do come for money that is none of the game's.
    static void LeaveOffers() => UIPopupRoot.Instance.Close("town_event_shop");

    /// <summary>He keeps coming back to the edit page, and likes to frame whatever stands in the view.</summary>
    [Step("fiddle _ while editing")]
    static void FiddleWhileEditing(int actions) => Fiddle(actions, () =>
    {
        LeaveOffers();
        if (AtHome) UIPageManager.Instance.Open("edit_mode");
        if (UIPageManager.Instance.current_page is not UIPageEditMode { selection.Count: 0 } page) return;
        if (UIPopupRoot.Instance.IsOpen() || Chance.Next(3) > 0) return;
        if (!page.drag_enable) page.OnDragMode();
        Journey.Frames(2);
        Hand.Press(NearTheMiddle());
        Hand.Slide(NearTheMiddle());
        Hand.Release();

        static Vector2 NearTheMiddle() =>
            Screen.Size * (new Vector2(Chance.NextSingle(), Chance.NextSingle()) / 2 + new Vector2(.25f));
    });

    static void Fiddle(int actions, Action? within, bool withGifts = false)
    {
        for (int i = 1; i <= actions && !Window.Closed; i++)
        {
            try { Act(within, withGifts || within == null); }
            catch (Refusal refusal)
            {
                string complaint = $"{refusal.Message}, after\n    {string.Join("\n    ", Last)}";
                if (!Journey.Arguments.Has("on")) throw new Refusal(complaint);
                Console.WriteLine($"FAULT {complaint}");
                Journey.Forgive();
            }
        }
    }

    static void Act(Action? within, bool withGifts)
    {
        AwaitGame();
        within?.Invoke();
        var before = Holdings.Now();
        int page = UIPageManager.Instance.Current;
        Remember(AskedToQuit ? Strike(Key.Escape) : Pick(Habits, habit => habit.Weight).Do());
        Journey.Seconds(Chance.NextDouble() < _haste ? .05 : .4);
        var after = Holdings.Now();
        if (after.Since(before) is not "" and var change) Remember(change);
        if (UIPageManager.Instance.Current != page) Remember($"[page {page} to {UIPageManager.Instance.Current}]");
        if (withGifts) after.Audit(before);
        else after.AuditWithoutGifts(before);
    }

    /// <summary>A game that starts anew without its back end tries for a minute before it asks.</summary>
    static void AwaitGame() => Journey.Until(() =>
    {
        if (SceneTown.done) return !Pointer.IgnoreAll;
        if (Alerts.Current != null) TryAgain();
        return false;
    }, "the game takes no input any more", seconds: 90);

    /// <summary>Where the game could not start anew without the back end, or still shows a notice. The first button goes on.</summary>
    static void TryAgain()
    {
        EndOutage();
        Alerts.Current?.Answer(0);
    }

    static void Remember(string did)
    {
        Last.Enqueue(did);
        if (Last.Count > Remembered) Last.Dequeue();
        if (Journey.Arguments.Has("trace")) Console.WriteLine(did);
    }

    /// <summary>Leaves whatever is open by Escape. What cannot be left that way is played to its end.</summary>
    [Step("go home")]
    static void GoHome()
    {
        for (int tries = 0; tries < 100; tries++)
        {
            Journey.Seconds(AtHome ? 5 : 1);
            if (IsBare) Hand.Move(Anywhere());      // a resting HUD comes back
            if (AtHome) return;
            ExpectSomethingToTap();
            // Escape brings the question up, and takes it back.
            if (IsAsked("2 Skip this scene?") && TapAll("btn_ok")) continue;
            string before = Choices();
            Hand.Strike(Key.Escape);
            Journey.Seconds(.5);
            if (AskedToQuit)
            {
                // What is open does not take the key: it goes on to the question, which a second press takes back.
                Hand.Strike(Key.Escape);
                Journey.Seconds(.5);
            }
            // A popup may lie over what the story asks for.
            bool obeys = tries % 2 == 0 && StorySteps.Leads;
            if (Choices() == before && !(obeys && StorySteps.Obey(pictured: false))) TapWidget();
        }
        throw new Refusal($"there is no way back to the town\n{Sight.Describe()}");
    }

    /// <summary>A town that nobody has taken over, with nothing open and yet no HUD: only luck would lead a player out of it.</summary>
    static void ExpectSomethingToTap()
    {
        for (int seconds = 0; IsBare; seconds++)
        {
            if (seconds == LongestBare) throw new Refusal($"the HUD is gone, though nothing is open\n{Sight.Describe()}");
            Journey.Seconds(1);
        }
    }

    static bool IsBare => SceneTown.done && UIPageManager.Instance.Current < 0 && !UIPopupRoot.Instance.IsOpen() && !StorySteps.Leads;

    /// <summary>What the interface offers. Its texts do not count, since clocks tick and bubbles come by themselves.</summary>
    static string Choices() =>
        string.Join(' ', Sight.WithinReach.Where(widget => widget.Canvas is not WorldCanvas).Select(widget => widget.Object.Path));

    static T Pick<T>(IReadOnlyList<T> among, Func<T, double> weight)
    {
        double left = Chance.NextDouble() * among.Sum(weight);
        return among.FirstOrDefault(one => (left -= weight(one)) < 0) ?? among[^1];
    }

    static Vector2 Anywhere() => Vector2.Round(Screen.Size * new Vector2(Chance.NextSingle(), Chance.NextSingle()));

    // What he has seldom touched draws him more, so that he gets beyond the first screens.
    static string OnWidget(string verb, Action<Vector2> act)
    {
        if (Sight.WithinReach.ToList() is not [_, ..] widgets) return TapAnywhere();
        var alike = widgets.CountBy(one => one.Object.Path).ToDictionary();
        var widget = Pick(widgets, one => Appeal(one) / Math.Sqrt(1 + Touched.GetValueOrDefault(one.Object.Path)) / alike[one.Object.Path]);
        string path = widget.Object.Path;
        Touched[path] = Touched.GetValueOrDefault(path) + 1;
        act(widget.Canvas!.MiddleOf(widget));
        if (widget != null && widget.Get<InputField>() != null && Pointer.Selected != null) Play($"type \"{Words[Chance.Next(Words.Length)]}\"");
        return $"{verb} {path}";
    }

    static double Appeal(Widget widget) => widget switch
    {
        Sprite { Image: "btn_green" or "btn_yellow" or "round_build" } => 10,
        Sprite { Image: "card" } => 3,
        _ => widget.Get<Button>() != null ? 1 : .4,
    };

    static string TapWidget() => OnWidget("tap", Hand.Tap);
    static string DragWidget() => OnWidget("drag", at => Hand.Drag(at, (Anywhere() - at) / 2));

    static string TapTwice() => OnWidget("tap twice", static at => Hand.TapOften(at, 2));

    static string OnBuilding(string verb, double seconds)
    {
        // The story has turned the view to where it wants a tap, and holds it there.
        if (UIPopupRoot.Instance.IsOpen() || StorySteps.Leads) return TapWidget();
        var all = SceneTown.Instance.build.GetAllBelow<BuildingBase>();
        if (all.Count == 0) return TapAnywhere();
        var building = Pick(all, one => USER.Town2.IsDecoration(one.ID) ? 1 : 8);
        string name = building.data?.name ?? building.Name;
        var place = building.Object.WorldPosition;
        TownSteps.LookAt(new(place.X, place.Z));
        Hand.Press(SceneTown.Instance.camera.Value.ToScreen(place).AsVector2());
        Journey.Seconds(seconds);
        Hand.Release();
        return $"{verb} building \"{name}\"";
    }

    static string TapBuilding() => OnBuilding("tap", 0);
    static string HoldBuilding() => OnBuilding("hold", .8);

    static string TapAnywhere()
    {
        var at = Anywhere();
        Hand.Tap(at);
        return $"tap at {at}";
    }

    // What is in the hand is mostly in the middle.
    static string DragAnywhere()
    {
        var from = Chance.Next(2) == 0 ? Screen.Size / 2 : Anywhere();
        var by = (Anywhere() - from) / 2;
        Hand.Drag(from, by);
        return $"drag from {from} by {by}";
    }

    static string Wheel() => Play($"wheel {Chance.Next(-6, 7)}");
    static string Turn() => Play($"turn by {Chance.Next(-300, 300)}");
    static string Strike(Key key) => Play($"key {key}");
    static string Wait() => Play($"wait {Chance.Next(1, 5)}s");
    static string Skip() => Play($"skip {1 << Chance.Next(11)}m");

    static string Play(string line)
    {
        Step.Play(line);
        return line;
    }
}
