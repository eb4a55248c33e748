using Engine;
using TOWN;
using User = USER.User;

namespace Sunmere;

/// <summary>Reminders, guides and lessons, which the records for journeys have behind them or switched off.</summary>
static class NudgeSteps
{
    [Step("have reminders")]
    static void SwitchOn() => User.me.tutorial.SetNudge(true);

    /// <summary>Whatever its conditions say, with any kind of way.</summary>
    [Step("be reminded of way _ to _"), Step("be reminded of way _ to _ by _")]
    static void Remind(int way, int target, int npc = SceneTownNpc.LinaId)
    {
        var row = new NudgeData { npc = npc, tutorial = [way, target], script = "This way." };
        ActionTownNudge.Instance.doing.Add(row);
        ActionTownNudge.Instance.FindNpc(row.npc)!.Active(row);
    }

    /// <summary>For some seconds, in which whoever they hang over moves his head.</summary>
    [Step("expect the bubbles _ and _ to rest side by side")]
    static void ExpectRest(string one, string other)
    {
        const int Looks = 50, Rim = 4;
        Journey.Seconds(1);
        bool began = Place(one).Center.X < Place(other).Center.X;
        for (int look = 0; look < Looks; look++)
        {
            Journey.Frames(5);
            var (place, neighbour) = (Place(one), Place(other));
            if (place.Meets(neighbour)) throw new Refusal("one covers the other");
            if (place.Center.X < neighbour.Center.X != began) throw new Refusal("they have changed places");
        }

        static Rect Place(string name)
        {
            var widget = World.FindAll<NPCWidget>().First(bubble => bubble.Name == name).Get<Widget>()!;
            return widget.Canvas!.PixelsOf(widget).Grow(-Rim);
        }
    }

    [Step("tap the reminder")]
    static void Tap()
    {
        Journey.Until(() => Marker() != null, "nobody has a reminder within reach");
        Hand.Tap(Marker()!.Value);

        static System.Numerics.Vector2? Marker() =>
            Sight.Reach(new Token("npc_indicator", false)) ?? Sight.Reach(new Token("npc_nudge", false));
    }

    [Step("expect reminder _")]
    static void Expect(int id) => Journey.Until(() => ActionTownNudge.Instance.doing.Exists(row => row.id == id),
        () => $"the reminders are [{string.Join(' ', ActionTownNudge.Instance.doing.Select(row => row.id))}]");

    /// <summary>And nothing is left of the last one.</summary>
    [Step("expect nobody to remind")]
    static void ExpectNone()
    {
        Journey.Until(() => !ActionTownNudge.Instance.npcs.Exists(npc => npc.play), "somebody is reminding");
        Journey.Until(() => !UIPopupRankup2.delay && !UIWidgetNudges.Instance.block.Active
            && SceneTown.Instance.camera.control_update, "level-ups, taps or the camera are still held");
    }

    [Step("expect the marker over _")]
    static void ExpectMarker(int building)
    {
        const float Near = 1.5f;
        var town = SceneTown.Instance;
        Journey.Until(() => town.focus.Active && SceneTown.Buildings.Any(one => one.ID == building
            && ((one.Object.WorldPosition - town.focus.WorldPosition) with { Y = 0 }).Length() < Near),
                "it is not there");
    }

    /// <summary>It holds from the next start.</summary>
    [Step("forget the guides and lessons")]
    static void Forget() => User.me.tutorial.Guide = User.me.tutorial.Trigger = 0;

    [Step("forget the lessons")]
    static void ForgetLessons() => User.me.tutorial.Trigger = 0;

    [Step("publish _")]
    static void Publish(string behaviour) => GameEvent.Publish(Enum.Parse<GameEvent.BEHAVIOUR>(behaviour), count: 1);

    [Step("publish _ of _")]
    static void Publish(string behaviour, int id) =>
        GameEvent.Publish(Enum.Parse<GameEvent.BEHAVIOUR>(behaviour), id, 1);

    [Step("lock widget _")]
    static void LockWidget(int id) => User.me.widget.list.Remove(id);

    /// <summary>As a stage of the story does: 1 locks, 0 frees.</summary>
    [Step("have the bubbles locked _")]
    static void LockBubbles(int locked) => Chapter.IsWidgetLock = locked == 1;

    [Step("read every guide")]
    static void ReadGuides()
    {
        foreach (var guide in GameDatabase.Instance.guides)
        {
            Step.Play($"open {Guide.Popup} with {guide.id}");
            Step.Play($"expect {Guide.Popup}/btn_ok");
            Step.Play($"shot guide-{guide.id:000}");
            Step.Play($"tap {Guide.Popup}/btn_ok");
        }
        foreach (var pages in GameDatabase.Instance.guide_advances.GroupBy(page => page.id))
        {
            Step.Play($"open {Guide.PagedPopup} with {pages.Key}");
            foreach (var page in pages)
            {
                Step.Play($"expect {Guide.PagedPopup}/{page.resource}");
                Step.Play($"shot page-{page.id:00}-{page.index}");
                Step.Play("tap btn_next");
            }
            Step.Play("key Escape");
        }
    }
}
