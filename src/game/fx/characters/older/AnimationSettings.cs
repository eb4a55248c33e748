using Engine;

namespace KZM;

/// <summary>Puts clips on layers, so that they play side by side.</summary>
public class AnimationSettings : Component
{
    [Record]
    public class CLIP
    {
        public string name = "";
        public int layer;
    }

    public ClipPlayer animation = null!;
    public CLIP[] clips = [];

    protected override void Start()
    {
        foreach (var clip in clips) animation[clip.name]?.Layer = clip.layer;
    }
}
