using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>Guests of the sample resort come down the paths to the benches below this object, listen, applaud and stroll off.</summary>
public sealed class Concert : Component
{
    /// <summary>The models that the guests take in turn; there are two guests for each bench.</summary>
    public string[] looks = [];
    /// <summary>Corners of the open ground around the benches, as x and z. Elsewhere guests keep to paths and stairs.</summary>
    public Vector2 from, to;

    readonly List<Vector3> _paths = [];

    public List<ConcertGuest> Guests { get; } = [];
    /// <summary>Since when all have been seated.</summary>
    public double FullSince { get; private set; } = double.PositiveInfinity;

    public Vector3 Somewhere => _paths[Dice.Range(0, _paths.Count)];

    protected override void Start()
    {
        var benches = Object.Children.ToList();
        LayWays(Ground.Current!.Map!, benches);
        for (int i = 0; i < 2 * benches.Count; i++)
        {
            var guest = Model.Make(looks[(i + i / looks.Length) % looks.Length]).Object;
            guest.WorldPosition = _paths[(2 * i + 1) * _paths.Count / (4 * benches.Count)];
            guest.WorldRotation = benches[0].WorldRotation;
            var seat = new SceneObject("seat", benches[i / 2]) { Position = new(i % 2 == 0 ? -.21f : .21f, .1f, .02f) };
            Guests.Add(guest.Add(new ConcertGuest { concert = this, seat = seat }));
        }
        BGMManager.Instance.PlayMain(fade: false);
    }

    protected override void Update()
    {
        if (!Guests.Exists(static guest => guest.Seated)) FullSince = double.PositiveInfinity;
        else if (Guests.TrueForAll(static guest => guest.Seated) && FullSince > Time.Now)
        {
            FullSince = Time.Now;
            Tweens.After(ConcertGuest.Listens, static () => SoundManager2.Instance.Play("applause")).For(Object);
        }
    }

    void LayWays(Map map, List<SceneObject> benches)
    {
        var fountain = map.Props.First(prop => prop.Model == "fountain").Position;
        var grid = Navigation.Grid = map.MakeNavGrid();
        for (int z = 0; z < map.Depth; z++)
            for (int x = 0; x < map.Width; x++)
            {
                var (tile, at) = (map[x, z], map.Middle(x, z));
                bool open = at.X > from.X && at.X < to.X && at.Z > from.Y && at.Z < to.Y;
                bool taken = Vector3.Distance(at, fountain) < 1 || benches.Exists(bench => map.TileAt(bench.WorldPosition) == (x, z));
                if (taken || !(open || tile.Stairs || tile.Cover == Cover.Paving)) grid[x, z] = default;
                else if (tile.Cover == Cover.Paving) _paths.Add(at);
            }
        // Pieces of path that only the lawn leads to are no place to start from.
        var entrance = benches[0].ToWorld(Vector3.UnitZ);
        _paths.RemoveAll(at => Navigation.Find(new(at.X, at.Z), new(entrance.X, entrance.Z), []) != PathStatus.Complete);
    }
}

public sealed class ConcertGuest : Component
{
    public const float Listens = 4, Applauds = 5;

    public Concert concert = null!;
    public SceneObject seat = null!;

    NavAgent _agent = null!;
    Animator _animator = null!;
    BehaviourTree _evening = null!;

    public bool Seated { get; private set; }

    protected override void Start()
    {
        _animator = Object.Add(new Animator { Definition = "guest", Speed = Dice.Range(.9f, 1.15f) });
        _agent = Object.Add(new NavAgent { Speed = Dice.Range(.9f, 1.2f), AngularSpeed = 540 });
        var before = seat.ToWorld(new(0, -seat.Position.Y, .6f));
        _evening = new(
            WalkTo(() => before),
            Do.Call(() => Shift(seat.WorldPosition, "sit").OnFinished(() => Seated = true)),
            Do.Until(() => Time.Now > concert.FullSince + Listens),
            Do.Wait(() => Dice.Range(0, .6f)),
            Do.Call(() => _animator.CrossFade("sit_applause", .2f)),
            Do.Wait(Applauds),
            Do.Call(() => Shift(before, "locomotion").OnFinished(() => (Seated, _agent.Enabled) = (false, true))),
            Do.Until(() => !Seated),
            WalkTo(() => concert.Somewhere));
    }

    Do WalkTo(Func<Vector3> place) => Do.If(() => true, Do.Call(() => _agent.Destination = place()), Do.Until(() => _agent.RemainingDistance == 0));

    /// <summary>Onto the bench or off it.</summary>
    Tweener Shift(Vector3 to, string motion)
    {
        _agent.Enabled = false;
        _animator.CrossFade(motion, .4f);
        Object.RotateTo(seat.WorldRotation, .3f);
        return Object.MoveTo(to, .5f);
    }

    protected override void Update()
    {
        _evening.Tick();
        _animator.SetFloat("speed", Math.Min(_agent.Velocity.Length(), .8f), dampTime: .1f, Time.Delta);
    }
}
