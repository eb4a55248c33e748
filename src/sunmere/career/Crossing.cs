using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// The two towns of a player who has both. Every few minutes he lets a goal lead him on or goes over to the other one, and finds what he had:
/// nothing that he owns or has been promised may depend on where he stands.
/// </summary>
static class Crossing
{
    const int StayMinutes = 4;

    static DateTime _arrived;
    static int _ways;

    static int Other => Maps.Other;

    static bool IsTimeToGo
    {
        get
        {
            if (_arrived == default) _arrived = Time.UtcNow;
            return Maps.IsOpen(Other) && Time.UtcNow >= _arrived.AddMinutes(StayMinutes);
        }
    }

    /// <summary>What waits to be collected, whatever town is shown: goals, achievements, missions and bingo.</summary>
    static HashSet<string> Promises
    {
        get
        {
            var me = USER.User.me;
            return
            [
                .. me.achievement.data.Where(Achievement.CanCollect).Select(item => $"the achievement {item.id}"),
                .. me.mission.list.Where(item => !item.reward && item.IsComplete()).Select(item => $"the mission {item.id}"),
                .. BuildingWorkDaily.bingo_blocks.Where(block => block.state == USER.Mission.BINGO_STATE.ABLE).Select(block => $"bingo's {block.id}"),
            ];
        }
    }

    public static bool ToTheOtherTown()
    {
        if (!IsTimeToGo) return false;
        int there = Other;
        var (promised, owned) = (Promises, Holdings.Now());
        if (!Try.Tap("btn_map") || !Try.Tap($"img_maps/{there}/btn_move") || !Try.Tap("message_system/btn_ok")) return false;
        _arrived = Time.UtcNow;
        Journey.Until(() => SceneTown.map_id == there, $"map {there} does not load");
        TownSteps.WaitForTown();
        // The ground that was lacking is lacking over there.
        Constructing.LookAgain();
        var lost = promised.Except(Promises).ToList();
        if (lost.Count > 0) throw new Refusal($"on map {there} these rewards are gone: {string.Join(", ", lost)}");
        Holdings.Now().Audit(owned);
        return true;
    }

    /// <summary>The button "Go" beside one of the day's goals. It has to lead somewhere, or to say why it does not.</summary>
    public static bool ByGo()
    {
        var goals = USER.User.me.daily_mission;
        if (!IsTimeToGo || goals.GetData()?.subjects.Get(_ways) is not { } goal) return false;
        // Whoever stands before the place already would see nothing happen.
        Step.Play("hold key Left for 1s");
        if (!Try.Tap("btn_missions") || !Try.Tap("tab_0")) return false;
        int place = _ways++, map = SceneTown.map_id;
        var view = SceneTown.Instance.camera.root.Position;
        if (!Try.Tap($"page_daily/{place}/img_shortcuts", patience: .5)) return true;
        Journey.Until(() => Leads(map, view), $"\"Go\" leads nowhere beside \"{goal.title}\" on map {map}");
        if (Try.Tap("message_system/btn_ok", patience: .5)) Journey.Until(() => SceneTown.map_id != map, () => $"\"Go\" does not leave map {map}");
        TownSteps.WaitForTown();
        if (SceneTown.map_id != map) _arrived = Time.UtcNow;
        Player.Tell($"  is led from map {map} to map {SceneTown.map_id} for \"{goal.title}\"");
        return true;
    }

    static bool Leads(int map, Vector3 view) => !SceneTown.done || SceneTown.map_id != map || UIPopupRoot.Instance.IsOpen()
        || SceneTown.Instance.focus.Active || SceneTown.Instance.camera.root.Position != view || World.FindAny<UIToastItem>() != null;
}
