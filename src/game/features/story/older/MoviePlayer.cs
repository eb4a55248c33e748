using System.Collections;
using System.Numerics;
using Engine;
using TOWN;

/// <summary>Shows the picture story of a new game as a film, without its captions, on the screen that holds its object.</summary>
public class MoviePlayer : Component
{
    static readonly Vector3 OutOfSight = new(10_000, 0, 0);

    Chapter.INTRO? _film;

    protected override void OnEnable() => StartRoutine(Play());

    // Other popups may close the screen in the middle of the film.
    protected override void OnDisable()
    {
        if (_film != null) _film.main.Destroy();
        _film = null;
    }

    IEnumerator Play()
    {
        _film = new() { stage = Object.Parent! };
        _film.Load();
        _film.animation.Play(Chapter.IntroClip);
        Object.Position = OutOfSight;
        while (_film.animation.Playing) yield return null;
        _film.stage.Active = false;
    }
}
