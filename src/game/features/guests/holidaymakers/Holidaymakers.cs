using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.Holidaymaker;

namespace TOWN;

/// <summary>
/// People who are only there for the eye, as palms and boats are. They stroll, talk, sit, lie on the beach and bathe; nobody counts or
/// remembers them, and a tap goes through them.
/// </summary>
public class Holidaymakers : Component
{
    const int TilesForEach = 5;
    /// <summary>They look round for new places once building has paused: it costs as much as a whole frame.</summary>
    const float Patience = .3f;

    static readonly Pastime[] Usual =
    [
        Pastime.Stroll, Pastime.Sunbathe, Pastime.Rest, Pastime.Bathe, Pastime.Talk, Pastime.Company, Pastime.Ramble, Pastime.Rest,
        Pastime.Wander, Pastime.Stroll, Pastime.Company, Pastime.Sunbathe, Pastime.Rest, Pastime.Bathe, Pastime.Ramble, Pastime.Rest,
        Pastime.Stroll, Pastime.Sunbathe, Pastime.Ramble, Pastime.Company, Pastime.Rest, Pastime.Bathe, Pastime.Wander, Pastime.Rest,
    ];

    public Crowd crowd = null!;
    /// <summary>So many of the crowd's looks are dressed for the town, the others for the beach.</summary>
    public int dressed;

    readonly List<Holidaymaker> _people = [];
    HolidayPlaces? _places;
    NavGrid? _ground;
    /// <summary>When something last changed; null once they have taken that in.</summary>
    double? _changed;
    int _drawn;

    /// <summary>How many there are, as far as there is room.</summary>
    [Runtime] public int Wanted { get; set { if (field != value) _changed = Time.Now; field = value; } }
    /// <summary>The paths that were laid, and the water in which they may bathe.</summary>
    [Runtime] public Grid? Built { get; set; }

    protected override void Start() => GameEvent.Receive(TOWNRANK_UP, RANK_UP).Subscribe(_ => Invite()).AddTo(this);
    protected override void OnDestroy() => Watch(null);

    /// <summary>As many as suit the town that is shown; nobody where nobody sees them.</summary>
    public void Invite()
    {
        if (!Gpu.Ready) return;
        Built = SceneTown.Instance.grid;
        // The first guest of all comes to an empty beach.
        Wanted = UserHelper.GetRank(User.current) == 1 ? 0 : GuestHelper.GetHolidaymakerCount(UserHelper.GetTownRank(User.current));
    }

    void Watch(NavGrid? ground)
    {
        if (_ground != null) _ground.Changed -= OnGroundChanged;
        _ground = ground;
        if (_ground != null) _ground.Changed += OnGroundChanged;
        _changed = Time.Now;
    }

    void OnGroundChanged(Vector2 place) => _changed = Time.Now;

    protected override void Update()
    {
        var ground = Ground.Current;
        if (Wanted == 0 && _people.Count == 0 || ground == null || ground.Map == null) return;
        if (_ground != Navigation.Grid) Watch(Navigation.Grid);
        if (Time.Now - _changed >= Patience) Settle(_places = new(ground, Built));
        float night = Light.Now.Night;
        crowd.People.Clear();
        foreach (var person in _people)
        {
            person.GiveWay(_people);
            person.Live(Time.Delta);
            if (person.IsHomeless) person.Settle(_places!, _people.ConvertAll(other => other.Place), _drawn++);
            crowd.People.Add(person.Show(night, crowd.Looks.Length, dressed, Time.Delta));
        }
    }

    // Those whose place is taken go and come back elsewhere; the others notice nothing.
    void Settle(HolidayPlaces places)
    {
        _changed = null;
        // Where building has made it narrower, nobody vanishes for that.
        int count = Math.Min(Wanted, Math.Max(_people.Count, places.Room / TilesForEach));
        if (_people.Count > count) _people.RemoveRange(count, _people.Count - count);
        var taken = _people.ConvertAll(person => person.Place);
        foreach (var person in _people)
            if (person.HasRoom(places)) person.Claim(places);
            else person.Leave();
        // Who draws only corners that are too narrow does not come, but others do.
        for (int left = 2 * count; left > 0 && _people.Count < count; left--)
        {
            var person = new Holidaymaker(_people.Count, Usual[_people.Count % Usual.Length], _people.LastOrDefault());
            if (!person.Settle(places, taken, _drawn++)) continue;
            _people.Add(person);
            taken.Add(person.Place);
        }
    }
}
