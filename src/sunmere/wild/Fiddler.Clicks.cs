using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>He clicks at one spot, twice or on and on, whatever comes up there, and pays for nothing but what the first click was on.</summary>
static partial class Fiddler
{
    static readonly HashSet<int> Windowless = [];
    static readonly (int Times, double Pause)[] Paces = [(2, .15), (2, .3), (6, .5)];

    static string ClickOnWidget() => OnWidget("click on at", ClickOn);

    /// <summary>On a building that stands where its window has a button.</summary>
    static string? ClickOnBuilding()
    {
        var kinds = SceneTown.Instance.build.GetAllBelow<BuildingBase>().Where(static building => !Windowless.Contains(building.ID))
            .DistinctBy(static building => building.ID).ToList();
        if (kinds.Count == 0) return null;
        var building = PickSeldom(kinds, static kind => 1, static kind => $"click {kind.ID}");
        var place = building.Object.WorldPosition;
        TownSteps.LookAt(new(place.X, place.Z));
        if (TownSteps.Reach(building) is not { } at) return null;
        Hand.Tap(at);
        Journey.Seconds(1);
        var buttons = Sight.WithinReach.Where(static widget => widget.Canvas is not WorldCanvas && widget.Get<Button>() != null).ToList();
        if (!UIPopupRoot.Instance.IsOpen() || buttons.Count == 0)
        {
            Windowless.Add(building.ID);
            return null;
        }
        var button = PickSeldom(buttons, Appeal, widget => $"click {building.ID} {widget.Object.Path}");
        var (name, spot) = (button.Object.Path, button.Canvas!.MiddleOf(button));
        GoHome();
        var way = TownSteps.GroundUnder(at) - TownSteps.GroundUnder(spot);
        TownSteps.LookAt(new(place.X + way.X, place.Z + way.Z));
        ClickOn(spot);
        return $"click on at building {building.ID}, where {name} comes up";
    }

    static T PickSeldom<T>(IReadOnlyList<T> among, Func<T, double> appeal, Func<T, string> name)
    {
        var picked = Pick(among, one => appeal(one) / Math.Pow(1 + Touched.GetValueOrDefault(name(one)), 2));
        Touched[name(picked)] = Touched.GetValueOrDefault(name(picked)) + 1;
        return picked;
    }

    static void ClickOn(Vector2 spot)
    {
        var (times, pause) = Paces[Chance.Next(Paces.Length)];
        string? first = Sight.HitAt(spot)?.Path, overpaid = null;
        var purse = Holdings.Now();
        PointerFamily[] families = [Pointer.Ui, Pointer.Town];
        foreach (var family in families)
        {
            family.Pressed += Count;
            family.Clicked += Judge;
        }
        Play(Chance.Next(2) == 0 ? "use a finger" : "use the mouse");
        try { Hand.Click(spot, times, TimeSpan.FromSeconds(pause)); }
        finally
        {
            Play("use the mouse");
            foreach (var family in families)
            {
                family.Pressed -= Count;
                family.Clicked -= Judge;
            }
        }
        if (overpaid != null) throw new Refusal($"{times} clicks at {spot}, {pause} s apart, began on {first ?? "the town"}, and have paid {overpaid}");

        void Count(SceneObject pressed, bool down) => purse = Holdings.Now();

        void Judge(SceneObject clicked)
        {
            var now = Holdings.Now();
            if (clicked.Path != first && now.HasPaid(purse)) overpaid ??= $"{now.Since(purse)} on {clicked.Path}";
        }
    }
}
