using System.Text;
using Engine;
using R3;
using TOWN;

namespace Sunmere;

/// <summary>
/// The fiddler with the world against him: popups that open unasked, a back end that comes and goes, and a process that is killed. Whatever
/// he has when it ends he must find again.
/// </summary>
static partial class Fiddler
{
    /// <summary>Of the island's folder: each popup and page, and how often it has opened in all sittings.</summary>
    public const string ReachedFile = "wild-reached";

    const int BetweenHomecomings = 60, LongestOutage = 20, BetweenOccasions = 15, BetweenClicks = 12, BuildingsAtHome = 6;

    static readonly Dictionary<int, string> Records = new() { [1] = "storyless", [12] = "level8", [35] = "showcase" };
    /// <summary>Buildings that few towns have: letter beach, cash tree, the older event island, a banana tree, a garden bed and a staff house.</summary>
    static readonly int[] Rarities = [50044, 50046, 50071, 51031, 51034, 52040];

    static readonly (int Least, KZMType Of)[] Purse = [(100_000, KZMType.Gold), (1000, KZMType.BlueStone), (500, KZMType.Clover), (200, KZMType.Bell)];

    static readonly string[] Outages = ["backend off", "backend off", "backend takes 0.5s", "backend loses its replies"];
    static readonly string[] Sizes = ["1280x720", "1920x1080", "1024x768", "2560x1080"];
    static readonly int[] Parcels = [10001, 10002, 30004, 33018, 54005];

    /// <summary>All but those that open the developers' screens.</summary>
    static readonly Key[] Keys = [.. Enum.GetValues<Key>().Except([Key.None, Key.BackQuote, Key.F12])];

    /// <summary>What the machine, the calendar and the post do to him now and then.</summary>
    static readonly Func<string>[] Incidents =
    [
        () => $"resize {Sizes[Chance.Next(Sizes.Length)]}", () => $"minimise for {Chance.Next(1, 60)}m", () => $"skip {Chance.Next(1, 20)}d",
        () => $"mail {Chance.Next(1, 10)} of {Parcels[Chance.Next(Parcels.Length)]}",
    ];

    static readonly Dictionary<string, int> Reached = [];

    static HashSet<string> _open = [];
    static int _acted, _outage;
    static bool _occasionWaits;
    /// <summary>His clan has sent him goods, an event greets him or pays what he did for it, so that he has more than when he left.</summary>
    static bool _hasPresents;

    static int Level => (int)Journey.Arguments.Number("level", 12);

    [Step("start wild player")]
    static void StartWild()
    {
        BackendSteps.Answered += key => _hasPresents |= key == "CLAN_ASSIST_GOODS_EVENTS";
        Step.Play($"start player {Records[Level]}");
        GameEvent.Receive(GameEvent.BEHAVIOUR.MISSION_REWARD).Subscribe(static _ => _hasPresents = true);
    }

    [Step("go wild")]
    static void GoWild() => GoWild((int)Journey.Arguments.Number("actions", 500));

    /// <summary>It may end by a kill, so that the next line must be "restart".</summary>
    [Step("go wild for _ actions")]
    static void GoWild(int actions)
    {
        _hasPresents |= RewardsOnShow().Count > 0;
        if (!_hasPresents) CompareWithLast();
        Storage.Delete(LeftFile);
        Storage.Delete(TrailFile);
        // When the town opens the next time: what they bring would not have been there before.
        if (Chance.Next(2) == 0) Step.Play("let events greet the player");
        foreach (string name in Layouts.Screens.Select(screen => screen.Name).Except(Doors.Private)) Reached[name] = 0;
        foreach (var line in Read(ReachedFile)) Reached[line.Split(' ')[0]] = int.Parse(line.Split(' ')[1]);
        if (Storage.Load(ReachedFile) == null) BeginIsland();
        foreach (var (least, currency) in Purse)
            if (AssetHelper.GetCount((int)currency) < least) AssetHelper.SetCount((int)currency, least);
        _haste = .6;
        bool dies = Chance.Next(2) == 0;
        Fiddle(actions, Meddle, withGifts: true);
        if (dies) DieSoon();
        Write(ReachedFile, Reached.Select(one => $"{one.Key} {one.Value}"));
        if (Window.Closed)      // one of the buttons does that
        {
            LeaveTrail();
            return;
        }
        GoHomeAndLook();
        LeaveNote();
    }

    static void BeginIsland()
    {
        Step.Play($"have level {Level}");
        RepairSome();
        foreach (int id in Rarities.Where(id => GameDatabaseSearch.Building(id)!.level <= Level)) FeatureSteps.HaveBuilding(id, new(56, 25));
        // Else the score rises at some later occasion, which may be the next start.
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
    }

    /// <summary>So that he meets each of the town's own buildings both in ruins and at work.</summary>
    static void RepairSome()
    {
        foreach (var ruin in SceneTown.Instance.build.GetAllBelow<BuildingWorkRepair>()
            .Where(ruin => ruin.GetCompleteData().level <= UserHelper.GetRank() && Chance.Next(4) == 0))
        {
            var building = ruin.building;
            building.Init(ruin.Data.products[0], true);
            building.Save();
        }
    }

    /// <summary>Once the back end has carried out one of the next requests, but before the game knows.</summary>
    static void DieSoon()
    {
        int left = Chance.Next(1, 6);
        Write(ReachedFile, Reached.Select(one => $"{one.Key} {one.Value}"));
        BackendSteps.Answered += _ =>
        {
            if (Interlocked.Decrement(ref left) != 0) return;       // several requests may be answered at once
            // What the back end has just paid for him, he cannot have had before.
            if (!ServerPayment.IsBusy) LeaveTrail();
            Journey.Kill();
        };
        if (Chance.Next(2) == 0) TakeOccasion(Triumphs);
        Fiddle(100, Meddle, withGifts: true);
    }

    static string[] Read(string file) => Storage.Load(file) is { } kept ? Encoding.UTF8.GetString(kept).Split('\n') : [];
    static void Write(string file, IEnumerable<string> lines) => Storage.Save(file, Encoding.UTF8.GetBytes(string.Join('\n', lines)));

    static void Meddle()
    {
        KeepBooks();
        if (_outage > 0 && --_outage == 0) Play("backend on");
        else if (_outage == 0 && Chance.Next(100) == 0)
        {
            _outage = Chance.Next(1, LongestOutage);
            Remember(Play(Outages[Chance.Next(Outages.Length)]));
        }
        // While answers are on their way, the most is left to go wrong.
        if (Http.Delay > 0 ? Chance.Next(10) == 0 : _outage == 0 && Chance.Next(100) == 0)
        {
            Remember(Play(Incidents[Chance.Next(Incidents.Length)]()));
            Journey.Seconds(.5);
            // After a long pause the game starts anew.
            AwaitGame();
        }
        if (Chance.Next(20) == 0) Remember(Strike(Keys[Chance.Next(Keys.Length)]));
        if (++_acted % BetweenHomecomings == 0)
        {
            GoHomeAndLook();
            for (int i = 0; i < BuildingsAtHome; i++) TakeOccasion([ClickOnBuilding]);
        }
        _occasionWaits |= Chance.Next(BetweenOccasions) == 0;
        if (_occasionWaits) _occasionWaits = !TakeOccasion(Occasions);
        if (Chance.Next(BetweenClicks) == 0) Remember(ClickOnWidget());
        // Which may have sent him to the other island.
        AwaitGame();
        // What he has paid would hide what he earns next.
        KeepBooks();
        // Nothing opens by itself on a visit, or while the story has the screen.
        if (Chance.Next(5) == 0 && SceneTown.owner && !StorySteps.Leads) OpenByName();
        Count();
    }

    static void Count()
    {
        var open = Layouts.Screens.Where(screen => screen.ActiveInTree).Select(screen => screen.Name).ToHashSet();
        foreach (string name in open.Except(_open)) Reached[name] = Reached.GetValueOrDefault(name) + 1;
        _open = open;
    }

    static void OpenByName()
    {
        var screens = Layouts.Screens.Where(one => Doors.Pages.Contains(one.Name)).Concat(UIPopupRoot.Instance.items).ToList();
        var popup = Pick(screens, one => Math.Pow(.3, Math.Min(20, Reached.GetValueOrDefault(one.Name))));
        Remember($"open {popup.Name}{(Doors.Open(popup, Chance) ? "" : ": nothing in the town opens it")}");
        ExpectNothing();
        Journey.Frames(2);
        Count();
    }

    static void EndOutage()
    {
        if (_outage > 0) Play("backend on");
        _outage = 0;
    }

    static void GoHomeAndLook()
    {
        EndOutage();
        GoHome();
        Journey.Until(() => Sight.WithinReach.Any(), "nothing can be touched in the town");
    }
}
