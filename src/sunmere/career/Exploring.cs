using TOWN;

namespace Sunmere;

/// <summary>When nothing else is to be done, the player looks into what he has not tried yet: a building, or a button of the HUD.</summary>
static class Exploring
{
    const int MostASitting = 4, Features = 50;

    /// <summary>One takes the buttons away, the other only shows more counters.</summary>
    static readonly string[] LeftAlone = ["btn_view", "btn_detail"];

    static int _looks;

    static HashSet<string> Tried => Ledger.Open.Tried;

    public static bool SomethingNew()
    {
        if (_looks >= MostASitting) return false;
        _looks++;
        return Building() || Button();
    }

    static bool Building()
    {
        var unknown = SceneTown.Buildings.FirstOrDefault(building => building.ID / 1000 is Features or 57 or 59
            && building.data!.level <= UserHelper.GetRank() && building.goWork is not BuildingWorkClearable && Tried.Add($"{building.ID}"));
        return unknown != null && Try.Tap(unknown) && Wait();
    }

    static bool Button()
    {
        var unknown = Sight.WithinReach.Concat(Sight.Folded).FirstOrDefault(widget => widget.Name.StartsWith("btn_") && !LeftAlone.Contains(widget.Name)
            && Tried.Add(widget.Name));
        return unknown != null && Try.Tap(unknown.Name) && Wait();
    }

    static bool Wait()
    {
        Journey.Seconds(1.5);
        Ledger.Look();
        return true;
    }
}
