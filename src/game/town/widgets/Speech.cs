using System.Collections;
using Engine;

namespace TOWN;

/// <summary>A bubble that pops up and shrinks away: the states "enter" and "exit" of its animator.</summary>
public abstract class NPCPopWidget : NPCWidget
{
    protected const float ExitSeconds = 1 / 3f;

    public Animator animator = null!;

    public override void Reset()
    {
        animator.Play("hidden");
        animator.Advance(0);
    }

    /// <summary>Gives it back at once.</summary>
    public void Remove() => base.Dispose();

    /// <summary>In front of the other bubbles, since it has to be read while it lasts.</summary>
    protected void PopUp()
    {
        Object.SiblingIndex = Object.Parent!.Children.Count - 1;
        animator.Play("enter", 0);
    }

    protected IEnumerator ShowFor(float seconds)
    {
        PopUp();
        yield return seconds - ExitSeconds;
        animator.Play("exit");
        yield return ExitSeconds;
    }
}

/// <summary>
/// A line that a character says. It plays to its end and then gives itself back, also when <see cref="BubbleManners"/> leave it unheard.
/// </summary>
public class NPCScript : NPCPopWidget
{
    public Sprite image = null!;
    public Label[] labels = [];
    /// <summary>Seconds on show, with its exit.</summary>
    public float duration = 1;
    /// <summary>The pictures of the kinds of bubble.</summary>
    public string[] sprites = [];

    Action? onComplete;

    /// <summary>It has popped up, and covers nothing that matters more.</summary>
    internal bool IsHeard { get; set; }

    public override void Reset()
    {
        base.Reset();
        onComplete = null;
        IsHeard = false;
        SetType(0);
    }

    public NPCScript Set(string value, int type, bool check_count, float delay) =>
        SetScript(value).SetType(type).Play(delay);

    public NPCScript SetScript(string value)
    {
        foreach (var label in labels) label.Text = value;
        GuestLines.NoteHeard(value);
        return this;
    }

    public NPCScript SetType(int type)
    {
        image.Image = sprites[type];
        return this;
    }

    public NPCScript SetComplete(Action? callback)
    {
        onComplete = callback;
        return this;
    }

    /// <summary>A new line in a bubble that still shows gets its full time.</summary>
    public NPCScript Play(float delay)
    {
        StopRoutines();
        StartRoutine(DoUpdate(delay));
        return this;
    }

    public override void Dispose() { }

    IEnumerator DoUpdate(float delay)
    {
        if (delay > 0) yield return delay;
        IsHeard = true;
        yield return ShowFor(duration);
        var complete = onComplete;
        Remove();
        complete?.Invoke();
    }
}

/// <summary>
/// A bubble that stays where it was put when its character walks on, and is destroyed after its exit.
/// </summary>
public abstract class NPCPlacedWidget : NPCPopWidget
{
    const float AttachSeconds = .1f;

    /// <summary>Until when it follows its pivot.</summary>
    double time;
    bool _leaving;

    protected void Attach() => time = Time.Now + AttachSeconds;

    public override void Follow()
    {
        if (time > Time.Now) base.Follow();
        else Object.Scale = SceneTownWidget.Instance.Scale;
    }

    public override void Dispose()
    {
        if (_leaving) return;
        _leaving = true;
        SceneTownWidget.Instance.Forget(this);
        animator.Play("exit");
        Object.Destroy(ExitSeconds);
    }
}

/// <summary>A line of the story, to the right or to the left of who says it.</summary>
public class NPCScriptEvent : NPCPlacedWidget
{
    public Label[] right = [], left = [];

    public void SetRight(string value) => Set(right, left, value);
    public void SetLeft(string value) => Set(left, right, value);

    void Set(Label[] shown, Label[] hidden, string value)
    {
        PopUp();
        foreach (var label in hidden) Side(label).Active = false;
        foreach (var label in shown)
        {
            Side(label).Active = true;
            label.Text = value;
        }
        Attach();
    }

    static SceneObject Side(Label label) => label.Object.Parent!;
}

/// <summary>A feeling, as a picture.</summary>
public class NPCEmotion : NPCPlacedWidget
{
    public Sprite image = null!;
    public float duration = 1;
    public string[] sprites = [];

    /// <summary>With a name that it lacks it keeps its picture.</summary>
    public void Set(string type)
    {
        PopUp();
        if (!sprites.Contains(type)) return;
        image.Image = type;
        Attach();
    }

    /// <summary>Shows it for its duration, where otherwise its owner removes it.</summary>
    public IEnumerator DoUpdate(float delay)
    {
        yield return ShowFor(duration);
        Remove();
    }
}

public class NPCHeart : NPCWidget
{
    /// <summary>New hearts point at themselves.</summary>
    public static bool tutorial;

    public SceneObject arrow = null!;

    protected override void Start() => arrow.Active = tutorial;
}

public class NPCExclamation : NPCWidget
{
    public Sprite icon = null!;
}
