using Engine;

namespace TOWN.ACTION;

/// <summary>The small things that a model does when its building enters a state. An action without a target does nothing.</summary>
public class ActionCollection : Component
{
    public Action[] list = [];

    public void Init() => Array.ForEach(list, action => action.Init());
    public void Execute() => Array.ForEach(list, action => action.Execute());
}

public class Action : Component
{
    public virtual void Init() { }
    public virtual void Execute() { }
}

public class ObjectActivityAction : Action
{
    public SceneObject? target;
    public bool active = true;

    public override void Execute()
    {
        if (target != null) target.Active = active;
    }
}

public class ObjectRandomActivityAction : Action
{
    public SceneObject[] targets = [];
    public bool active = true;

    public override void Execute()
    {
        if (targets.Length > 0) targets[Dice.Range(0, targets.Length)].Active = active;
    }
}

public class AnimationPlayAction : Action
{
    public ClipPlayer? animation;
    /// <summary>Empty: the player's own.</summary>
    public string clip = "";

    public override void Execute()
    {
        if (animation != null) animation.Play(clip == "" ? animation.Clip : clip);
    }
}

public class AnimationStopAction : Action
{
    public ClipPlayer? animation;

    public override void Execute()
    {
        if (animation != null) animation.Stop();
    }
}

public abstract class AnimatorParameterAction<T> : Action where T : struct
{
    public Animator? animator;
    public string name = "";
    public T value;
}

public class AnimatorParameterBoolAction : AnimatorParameterAction<bool>
{
    public override void Execute()
    {
        if (animator != null) animator.SetBool(name, value);
    }
}

public class AnimatorParameterFloatAction : AnimatorParameterAction<float>
{
    public override void Execute()
    {
        if (animator != null) animator.SetFloat(name, value);
    }
}

public class AnimatorParameterIntAction : AnimatorParameterAction<int>
{
    public override void Execute()
    {
        if (animator != null) animator.SetInteger(name, value);
    }
}

public class AnimatorPlayAction : Action
{
    public Animator? animator;
    public string clip = "";

    public override void Execute()
    {
        if (animator != null) animator.Play(clip);
    }
}

public class AnimatorStopAction : Action
{
    public Animator? animator;

    public override void Execute()
    {
        if (animator != null) animator.Stop();
    }
}

/// <summary>A timeline is the one clip of a player.</summary>
public class TimelineBehaviourAction : Action
{
    public enum ACTION { PLAY, STOP, PAUSE, RESUME }

    public ClipPlayer? animator;
    public ACTION action;

    public override void Execute()
    {
        if (animator == null) return;
        if (action == ACTION.STOP) animator.Stop();
        else animator[animator.Clip]?.Speed = action == ACTION.PAUSE ? 0 : 1;
        if (action == ACTION.PLAY) animator.Play();
    }
}

public class TimelinePlayAction : TimelineBehaviourAction;

public class TimelineStopAction : TimelineBehaviourAction
{
    public TimelineStopAction() => action = ACTION.STOP;
}

public class ParticleSystemAction : Action
{
    public Particles? target;
    public bool play = true;

    public override void Execute()
    {
        if (target == null) return;
        if (play) target.Play();
        else target.Stop();
    }
}
