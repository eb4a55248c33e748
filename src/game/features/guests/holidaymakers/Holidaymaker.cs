using System.Numerics;
using Engine;
using static TOWN.HolidayPlaces;

namespace TOWN;

/// <summary>One of the <see cref="Holidaymakers"/>: strolls along a way, rests in a place, or keeps the one before it company.</summary>
public sealed class Holidaymaker(int number, Holidaymaker.Pastime pastime, Holidaymaker? companion)
{
    /// <summary>One strolls on paths, rambles over lawns and wanders along the beach. Company does what the one before does.</summary>
    public enum Pastime { Stroll, Ramble, Talk, Company, Rest, Wander, Sunbathe, Bathe }

    /// <summary>In the order of the crowd's acts.</summary>
    enum Act { Walk, Idle, Talk, Sit, Sunbathe, Bathe }

    const float FadeSeconds = 1.2f, TurnPace = 8, Behind = .6f, Apart = .46f, BathingDepth = .3f;
    const float Child = .74f, ChildShare = .4f, PauseShare = .06f;
    /// <summary>The clip of sunbathers shows them so much above their place, since their picture has little room below it.</summary>
    const float Lifted = .27f;
    /// <summary>Seconds after which its moments are counted anew. All acts go into them evenly.</summary>
    const float Round = 4200;

    readonly float _pace = Chance(number, 1, .75f, 1.05f), _late = Chance(number, 2, 0, 1);
    readonly float _size = pastime == Pastime.Company && companion!._does != Pastime.Talk && Chance(number, 3, 0, 1) < ChildShare ? Child : Chance(number, 4, .94f, 1.04f);
    Pastime _does = pastime;
    Stroll? _way;
    HolidaySeat? _seat;
    (int X, int Z) _tile;
    /// <summary>How far it has come on its way, in corners.</summary>
    float _done;
    float _pause, _moment = Chance(number, 5, 0, 20), _turn = Chance(number, 6, 0, 360), _shown;
    Vector3 _place;
    bool _evicted;
    Act _act;

    static float Chance(int number, int what, float from, float to) => float.Lerp(from, to, Scatter.Of(number, what, 3));

    public Vector3 Place => _place;
    Vector3 Ahead => Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(new(0, _turn, 0)));
    /// <summary>Something was built in its way, a guest wants the seat, or that was taken away.</summary>
    bool MustLeave => _evicted || _does == Pastime.Rest && !_seat!.Free;
    /// <summary>It has gone, and looks for another place.</summary>
    public bool IsHomeless => MustLeave && _shown == 0;
    bool Undressed => _does == Pastime.Rest ? _seat!.Undressed : _does > Pastime.Rest;
    bool IsOnTheWay => _shown > 0 && (_way != null || _does == Pastime.Company && companion!._way != null);
    /// <summary>For so many seconds more.</summary>
    float Stands => MathF.Max(0, _does == Pastime.Company ? companion!._pause : _pause);
    bool Walks => _does is Pastime.Stroll or Pastime.Ramble or Pastime.Wander;
    Kind Ground => _does switch
    {
        Pastime.Bathe => Kind.Water,
        Pastime.Wander or Pastime.Sunbathe => Kind.Beach,
        Pastime.Ramble => Kind.Lawn,
        Pastime.Talk => Kind.Lamp,
        _ => Kind.Path,
    };

    /// <summary>Whether nothing was built where this one is, or will come by.</summary>
    public bool HasRoom(HolidayPlaces places) => _does switch
    {
        Pastime.Company or Pastime.Rest => true,
        _ when _way != null => _way.Tiles.All(tile => places.Is(Ground, tile)),
        _ => places.Is(Ground, _tile),
    };

    /// <summary>Keeps its place or way free of those who come later.</summary>
    public void Claim(HolidayPlaces places)
    {
        if (_way != null) places.WalkOn(_way);
        else if (_does == Pastime.Rest) places.SitOn(_seat!);
        else if (_does == Pastime.Sunbathe) places.LieOn(_tile);
    }

    /// <summary>Goes out of sight, and is <see cref="IsHomeless"/> then.</summary>
    public void Leave() => _evicted = true;

    /// <summary>Finds a place. Where there is none for the pastime, one strolls; false when not even that can be done: it stays out of sight.</summary>
    public bool Settle(HolidayPlaces places, List<Vector3> others, int seed)
    {
        Leave();
        if (!Choose(places, others, seed))
        {
            _does = Pastime.Stroll;
            if (!Choose(places, others, seed)) return false;
        }
        _evicted = false;
        _pause = 0;
        Claim(places);
        Live(0);
        return true;
    }

    bool Choose(HolidayPlaces places, List<Vector3> others, int seed)
    {
        if (_does == Pastime.Company) return true;
        if (_does == Pastime.Rest)
        {
            if (_seat != null) places.GetUpFrom(_seat);
            return (_seat = places.DrawSeat(seed, others)) is not null;
        }
        for (int attempt = 0; attempt < 4; attempt++)
        {
            if (places.Draw(Ground, seed * 4 + attempt, others) is not { } tile) return false;
            if (_does == Pastime.Sunbathe && places.IsTaken(tile)) continue;
            _tile = tile;
            _place = places.Middle(tile);
            if (_does == Pastime.Talk) _place -= Ahead * Apart / 2;
            if (!Walks) return true;
            if (places.WayFrom(tile, Ground, seed) is not { } way) continue;
            _way = way;
            _done = Chance(seed, 7, 0, _way.Length);
            return true;
        }
        return false;
    }

    /// <summary>Goes on for some seconds.</summary>
    public void Live(float seconds)
    {
        // In a game that is open for days they would be so many that a frame no longer counts among them.
        _moment = (_moment + seconds) % Round;
        switch (_does)
        {
            case Pastime.Stroll or Pastime.Ramble or Pastime.Wander when _way != null:
                Walk(seconds);
                break;
            case Pastime.Company when companion!._way != null:
                _act = companion._act;
                Follow(companion._way, companion._done + companion._way.Length - Behind, seconds);
                break;
            case Pastime.Company:
                _act = companion!._act == Act.Talk ? Act.Idle : Act.Talk;
                _place = companion._place + companion.Ahead * Apart;
                _turn = companion._turn + 180;
                break;
            case Pastime.Talk:
                _act = (int)(_moment / 7) % 2 == 0 ? Act.Talk : Act.Idle;
                break;
            case Pastime.Rest when _seat!.Free:
                _act = _seat.Lies ? Act.Sunbathe : Act.Sit;
                _place = _seat.Spot.WorldPosition;
                _turn = Turn.ToAngles(_seat.Spot.WorldRotation).Y;
                break;
            case Pastime.Sunbathe:
                _act = Act.Sunbathe;
                break;
            case Pastime.Bathe:
                _act = Act.Bathe;
                _place.Y = -BathingDepth;
                break;
        }
    }

    /// <summary>Who has caught up with another stroller waits until that one has gone on, and does not walk on inside it.</summary>
    public void GiveWay(List<Holidaymaker> others)
    {
        const int EveryFrames = 8;
        if (_way == null || _pause > 0 || (Time.Frame + number) % EveryFrames != 0) return;
        foreach (var other in others)
            if (IsRightAhead(other)) _pause = MathF.Max(_pause, 1 + other.Stands);
    }

    bool IsRightAhead(Holidaymaker other)
    {
        // Whoever has come from the side and is inside one who stands there goes on.
        const float Near = .45f, Inside = .2f;
        var gap = other._place - _place;
        return gap.Length() is var far && far < Near && (far > Inside || other._act == Act.Walk) && other != this && other.IsOnTheWay
            && Vector3.Dot(gap, Ahead) > 0 && Vector3.Dot(other.Ahead, Ahead) > .5f;
    }

    void Walk(float seconds)
    {
        _pause -= seconds;
        _act = _pause > 0 ? Act.Idle : Act.Walk;
        if (_pause > 0) return;
        int corner = (int)_done;
        _done = (_done + _pace * seconds) % _way!.Length;
        // Where the way turns back, company would stand in this one.
        bool turns = (int)_done % (_way.Length / 2) == 0;
        if ((int)_done != corner && !turns && Scatter.Of(corner, number, (int)_moment) < PauseShare) _pause = Chance(corner, number, 2, 7);
        Follow(_way, _done, seconds);
    }

    void Follow(Stroll way, float done, float seconds)
    {
        var (at, ahead) = way.At(done);
        _place = new(at.X, Navigation.Grid.HeightAt(at), at.Y);
        float off = MathF.IEEERemainder(float.RadiansToDegrees(MathF.Atan2(ahead.X, ahead.Y)) - _turn, 360);
        _turn += seconds == 0 ? off : off * Math.Min(1, TurnPace * seconds);
    }

    /// <summary>How the crowd shows this one. By night the beach empties, and fewer go on strolling.</summary>
    /// <param name="dressed">So many of the looks are for the town, the others for the beach.</param>
    public Extra Show(float night, int looks, int dressed, float seconds)
    {
        bool shown = !MustLeave && (Undressed ? night < .42f + .5f * _late : _late > night * .4f);
        _shown = Math.Clamp(_shown + (shown ? seconds : -seconds) / FadeSeconds, 0, _does == Pastime.Company ? companion!._shown : 1);
        int look = Undressed ? dressed + (int)Chance(number, 8, 0, looks - dressed) : (int)Chance(number, 8, 0, dressed);
        var place = _act == Act.Sunbathe ? _place - Vector3.UnitY * Lifted * _size : _place;
        return new(look, (int)_act, place, _turn, _moment, _size, _shown,
            _act <= Act.Talk ? Posture.Standing : _act == Act.Sunbathe ? Posture.Lying : Posture.Carried);
    }
}
