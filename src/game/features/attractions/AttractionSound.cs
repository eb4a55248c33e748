using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The noises of the attractions. Heard near the middle of the view, and not through a popup.</summary>
public static class AttractionSound
{
    /// <summary>In tiles.</summary>
    const float Earshot = 8;
    const float Faintest = .05f;

    public static void Play(Sound? sound, SceneObject at)
    {
        if (sound == null || !SceneTown.done || UIPopupRoot.Instance.IsOpen()) return;
        var camera = SceneTown.Instance.camera;
        float distance = Vector3.Distance(at.WorldPosition, camera.root.WorldPosition);
        float volume = (1 - distance / Earshot) * (1 - camera.Zoom);
        if (volume > Faintest) SoundManager2.Instance.Play(sound, volume);
    }
}
