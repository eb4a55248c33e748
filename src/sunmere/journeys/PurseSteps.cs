using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>The lines of a journey about what the player owns, and how it gets to the counters.</summary>
static class PurseSteps
{
    /// <summary>A flying icon comes close to one of the places of <see cref="UIPosition"/>.</summary>
    [Step("expect _ to land at _")]
    static void Lands(string icon, string place)
    {
        var places = UIPosition.Instance;
        Journey.Until(() => places.pivot.GetAllBelow<Sprite>().Exists(IsThere), $"no {icon} has come there");

        bool IsThere(Sprite sprite) =>
            sprite.Image == icon && Vector3.Distance(places.GetLocalPosition(sprite.Object), places.GetLocalPosition(places[place])) < 30;
    }
}
