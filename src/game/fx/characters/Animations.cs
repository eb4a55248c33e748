using System.Collections;
using Engine;
using R3;

/// <summary>The ids of the animator states and parameters that code names.</summary>
public static class AnimatorHash
{
    public static readonly int speed = Animator.Hash("speed"), locomotion = Animator.Hash("locomotion");
    public static readonly int change = Animator.Hash("change"), idle = Animator.Hash("idle");
    public static readonly int walk = Animator.Hash("walk"), move = Animator.Hash("move");
    public static readonly int Dance01 = Animator.Hash("Dance01"), Dance02 = Animator.Hash("Dance02");
    public static readonly int @in = Animator.Hash("in"), @out = Animator.Hash("out");
    public static readonly int in_idle = Animator.Hash("in_idle"), out_idle = Animator.Hash("out_idle");
    public static readonly int start = Animator.Hash("start"), back = Animator.Hash("back");
    public static readonly int play = Animator.Hash("play"), off = Animator.Hash("off");
    public static readonly int open = Animator.Hash("open"), dock = Animator.Hash("dock");
}

/// <summary>Plays one drawn state after the other, without end.</summary>
public class AnimationRandomPlay : Component
{
    [Record]
    public class CLIP
    {
        public string name = "";
        public int rate;

        public int hash_name => Animator.Hash("Base Layer." + name);
    }

    /// <summary>
    /// Both carry the name of the state that begins; onExit comes first, when the one before it has ended.
    /// </summary>
    public readonly Subject<string> onEnter = new(), onExit = new();
    public Animator? animator;
    public List<CLIP> clips = [];

    public void Set(Animator animator, IEnumerable<CLIP> clips)
    {
        this.animator = animator;
        this.clips = [.. clips];
    }

    public void Play() => StartRoutine(PlayOn());

    public void Stop()
    {
        if (animator != null) animator.Stop();
        StopRoutines();
    }

    IEnumerator PlayOn()
    {
        var chances = new Chances<CLIP>();
        foreach (var one in clips) chances.Push(one.rate, one);
        var clip = chances.Get();
        while (clip != null && animator != null)
        {
            animator.Play(clip.name, 0);
            onEnter.OnNext(clip.name);
            yield return null;
            yield return new WaitForAnimator(animator, clip.hash_name);
            clip = chances.Get()!;
            onExit.OnNext(clip.name);
        }
    }
}

public class AnimatorAutoPlay : Component
{
    public Animator? animator;
    public string clip = "";

    protected override void Start()
    {
        if (animator != null) animator.Play(clip);
    }
}

/// <summary>Repeats the clip "idle_0", and after every ten to twenty of them plays "idle_1" once.</summary>
public class MasterIdle : Component
{
    const string Usual = "idle_0", Rare = "idle_1";

    int count;
    ClipPlayer? _animation;
    ClipState? current;

    protected override void Start()
    {
        _animation = Get<ClipPlayer>();
        SetAnimation(Usual);
        DrawCount();
        current?.NormalizedTime = Dice.Value;
    }

    protected override void Update()
    {
        if (current is { Enabled: true, NormalizedTime: < 1 }) return;
        bool rare = current is { Enabled: true } && --count <= 0;
        if (rare) DrawCount();
        SetAnimation(rare ? Rare : Usual);
    }

    public void SetAnimation(string name)
    {
        if (_animation == null || _animation[name] is not { } state) return;
        current = state;
        _animation.Stop(name);
        _animation.Play(name);
    }

    void DrawCount() => count = Dice.Range(10, 20);
}

/// <summary>Gives a clip player clips of other files, named "file/clip", under their own names.</summary>
public class AddAnimationClip : Component
{
    public string[] clip = [];

    public void Apply()
    {
        if (Get<ClipPlayer>() is not { } player) return;
        foreach (string path in clip)
            if (MotionFiles.Clip(path) is { } found) player.Add(found);
    }
}

/// <summary>What the events of a clip can do to the objects below the one that plays it.</summary>
public class AnimationEvent : Component
{
    public void PlayParticle(string path)
    {
        if (ParticlesAt(path) is { Playing: false } particles) particles.Play();
    }

    public void StopParticle(string path)
    {
        if (ParticlesAt(path) is { Playing: true } particles) particles.Stop();
    }

    /// <summary>Of the children with an animator, only the first plays.</summary>
    public void PlayAnimator(string name)
    {
        if (Object.Children.Select(child => child.Get<Animator>())
            .FirstOrDefault(found => found != null) is { } animator)
            animator.Play(name);
    }

    /// <summary>Clips may send it; it has no effect.</summary>
    public void SetBool(Animator animator, bool value) { }

    Particles? ParticlesAt(string path) => Object.Find(path) is { } found ? found.Get<Particles>() : null;
}

/// <summary>Runs the callback whose number an event of a clip names.</summary>
public class AnimationEventReicver : Component
{
    public List<Callback?> events = [];

    public void OnAnimationEvent(int index) => events.ElementAtOrDefault(index)?.Run();
}

/// <summary>Marks a character whose states are named by <see cref="AnimatorHash"/>.</summary>
public class NPCAnimationHash : Component;

/// <summary>Marks a collider that belongs to a joint.</summary>
public class SABoneColliderChild : Component;
