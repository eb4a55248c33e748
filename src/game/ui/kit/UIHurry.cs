using System.Collections;
using Engine;

/// <summary>Lies over a window while there is something to wait for. Who has seen enough clicks, and the rest is left out.</summary>
public class UIHurry : Component
{
    public void Begin() => Object.Active = true;
    public void End() => Object.Active = false;

    /// <summary>A click ends it, and all that follow until the next <see cref="Begin"/>.</summary>
    public IEnumerator Wait(float seconds)
    {
        for (double end = Time.Now + seconds; Time.Now < end && Object.Active;) yield return null;
    }
}
