using Engine;

namespace TOWN;

/// <summary>Keeps particles in step with a clip that loops: sparks at the blow of a hammer.</summary>
public class Sequence : Component
{
    const float FrameRate = 30;

    public ClipPlayer _animation = null!;
    public string clip = "";
    public PARTICLE[] particles = [];

    [Record]
    public class PARTICLE
    {
        /// <summary>Of the clip, at which the particles start.</summary>
        public int frame;
        public Particles particle = null!;
    }

    protected override void LateUpdate()
    {
        if (_animation[clip] is not { } state) return;
        foreach (var item in particles)
        {
            item.particle.Object.Active = true;
            item.particle.Age = (float)(state.Time % state.Clip.Length) - item.frame / FrameRate;
        }
    }
}
