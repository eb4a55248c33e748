using System.Numerics;
using Engine;
using R3;

/// <summary>
/// A happening that more than one place cares about. It is delivered at once to all who listen, in the order in which they began to; what a
/// listener publishes in turn is delivered in full before the next listener hears the first. Nothing is kept for latecomers.
/// </summary>
public partial struct GameEvent(GameEvent.BEHAVIOUR behaviour, int id = 0, int count = 0, Vector3 position = default, Space space = Space.Self)
{
    public BEHAVIOUR behaviour = behaviour;
    /// <summary>What it is about, as the kind defines: an asset, a building, a mission, a level.</summary>
    public int id = id;
    public int count = count;
    /// <summary>Where an obtained asset starts its flight, as <c>UITools.GetPosition</c> gives it; from zero nothing flies.</summary>
    public Vector3 position = position;
    public Space space = space;
    /// <summary>The map on which it happened; null for the one that is shown.</summary>
    public int? map;

    public readonly GameEvent Clone() => this;

    public static void Publish(BEHAVIOUR behaviour, int id = 0, int count = 0, Vector3 position = default, Space space = Space.Self) =>
        Streams.Send(new(behaviour, id, count, position, space));

    /// <summary>
    /// Gives the player an asset, by the event that belongs to its kind. A currency's counter rises with its
    /// flight; without one, show it in a reward dialog (<c>Open(true)</c>) or raise <c>SceneTownCurrency</c> yourself.
    /// </summary>
    public static void Obtain(int id, int count, Vector3 from = default)
    {
        var kind = AssetHelper.GetBehaviour(id, obtain: true);
        if (kind == BEHAVIOUR.NONE) Log.Error($"{count} of {id} cannot be given: a box is opened first, and some things have a way of their own.");
        Publish(kind, id, count, from);
    }

    public static void Obtain(KZMType currency, int count, Vector3 from = default) => Obtain((int)currency, count, from);

    /// <summary>Takes one away; of too few, all that there are.</summary>
    public static void Use(int id, int count) => Publish(AssetHelper.GetBehaviour(id, obtain: false), id, count);
    public static void Use(KZMType currency, int count) => Use((int)currency, count);
    public static void Use(CostData price) => Use(price.type, price.count);

    /// <summary>The events of these kinds; all of them when no kind is named.</summary>
    public static Observable<GameEvent> Receive(params BEHAVIOUR[] kinds) => Observable.Create<GameEvent>(listener =>
        Disposable.Combine([.. Streams.Of(kinds).Select(stream => stream.Subscribe(listener.OnNext))]));

    /// <summary>One stream for each kind, so that an event costs nothing to the many who listen for another.</summary>
    internal static class Streams
    {
        static Subject<GameEvent>[] _byKind = Fresh();

        static Streams() => World.Emptied += static () => _byKind = Fresh();

        static Subject<GameEvent>[] Fresh() => [.. Enum.GetValues<BEHAVIOUR>().Select(_ => new Subject<GameEvent>())];

        public static void Send(GameEvent happening) => _byKind[(int)happening.behaviour].OnNext(happening);

        public static IEnumerable<Subject<GameEvent>> Of(BEHAVIOUR[] kinds) =>
            kinds.Length == 0 ? _byKind : kinds.Distinct().Select(kind => _byKind[(int)kind]);
    }

    /// <summary>The seasonal events whose popups are to be shown.</summary>
    public struct EVENT_POPUP
    {
        public bool check_reward;
        public KZMEvent[] types;
    }
}

/// <summary>Puts an event together step by step. Naming the kind begins a fresh one.</summary>
public class GameEventHelper
{
    GameEvent @event = new(GameEvent.BEHAVIOUR.NONE);

    public static GameEventHelper Instance { get; } = new();

    public GameEventHelper SetBehaviour(GameEvent.BEHAVIOUR behaviour) => Hold(new(behaviour));
    public GameEventHelper SetID(int id) => Hold(@event with { id = id });
    public GameEventHelper SetCount(int count) => Hold(@event with { count = count });
    public GameEventHelper SetTargetPosition(Vector3 position, Space space) => Hold(@event with { position = position, space = space });
    public GameEventHelper SetMap(int map) => Hold(@event with { map = map });
    public void Publish() => GameEvent.Streams.Send(@event);

    GameEventHelper Hold(GameEvent changed)
    {
        @event = changed;
        return this;
    }
}
