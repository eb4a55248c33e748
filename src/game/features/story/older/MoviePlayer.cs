using System.Collections;
using System.Numerics;
using Engine;
using TOWN;

/// <summary>Shows the picture story of a new game as a film, without its captions, on the screen that holds its object.</summary>
public class MoviePlayer : Component
{
    static readonly Vector3 OutOfSight = new(10_000, 0, 0);

    protected override void Start() => StartRoutine(Play());

    IEnumerator Play()
    {
        var film = new Chapter.INTRO { stage = Object.Parent! };
        film.Load();
        film.animation.Play(Chapter.IntroClip);
        Object.Position = OutOfSight;
        while (film.animation.Playing) yield return null;
        film.main.Destroy();
        film.stage.Active = false;
    }
}
