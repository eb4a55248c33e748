using System.Numerics;

namespace Engine;

/// <summary>What carries somebody: the own feet, a seat or the water, or the ground all along the body.</summary>
public enum Posture : byte { Standing, Carried, Lying }

/// <summary>Somebody who is only there for the eye. Look and Act count in the lists of the crowd.</summary>
/// <param name="Turn">The heading in degrees.</param>
/// <param name="Moment">Seconds into what is done.</param>
/// <param name="Shown">0 to 1: those who come and go fade.</param>
public record struct Extra(int Look, int Act, Vector3 Place, float Turn, float Moment, float Size = 1, float Shown = 1, Posture Posture = Posture.Standing);

/// <summary>
/// Many figures that cost little: from afar each is a picture that was drawn beforehand, near the camera a model. They are no objects
/// of the scene; code keeps their list.
/// </summary>
public sealed class Crowd : Component
{
    internal static readonly List<Crowd> All = [];

    /// <summary>Their models.</summary>
    public string[] Looks { get; set; } = [];
    /// <summary>The clips that they play. "walk*4" has four pictures, spread over its length.</summary>
    public string[] Acts { get; set; } = [];
    [Runtime] public List<Extra> People { get; } = [];

    internal CrowdPictures Pictures => field ??= CrowdPictures.Of(Looks, Acts);

    protected override void OnEnable()
    {
        if (!Gpu.Ready) return;
        All.Add(this);
        _ = Pictures;       // read in the background from now on
    }

    protected override void OnDisable() => All.Remove(this);
}
