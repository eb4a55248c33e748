using Engine;

/// <summary>Plays the clip of its object's own source, where it stands, when the object appears.</summary>
public class SoundOnTrigger : Component
{
    public enum TIGGER { Start, Enable }

    public TIGGER trigger = TIGGER.Enable;

    protected override void Start() => PlayAt(TIGGER.Start);
    protected override void OnEnable() => PlayAt(TIGGER.Enable);

    void PlayAt(TIGGER moment)
    {
        if (moment == trigger && Get<AudioSource>() is { } source && !SoundManager2.Instance.isStop)
            source.PlayOnce(source.Clip, SoundManager2.Instance.Volume);
    }
}

/// <summary>An effect at the beginning of an animator's state.</summary>
public class AnimationPlaySound : StateBehaviour
{
    public Sound? clip;

    protected override void OnEnter(Animator animator) => SoundManager2.Instance.Play(clip);
}
