using System.Collections;
using Engine;

namespace TOWN;

/// <summary>A step of a reminder, from the time when reminders were chains of such steps.</summary>
public class NudgeCommand : Component
{
    public virtual void Enter(ActionTownNudge nudge) { }
    public virtual void Exit(ActionTownNudge nudge) { }
}

/// <summary>Waits for a widget to appear, and then for a tap on it.</summary>
public class NudgeCommandWidgetSelect : NudgeCommand
{
    public enum STATE { FIND, CHECK, FINISH }

    public string path = "";
    /// <summary>The press counts, without its release.</summary>
    public bool check_press;
    public STATE state;

    [Runtime] public SceneObject? target;
    [Runtime] public bool complete;

    public void Initialize(string path, bool check_press)
    {
        this.path = path;
        this.check_press = check_press;
    }

    public override void Enter(ActionTownNudge nudge)
    {
        Forget();
        Pointer.Ui.Clicked += OnAnyClick;
        Pointer.Ui.Pressed += OnAnyPress;
        StartRoutine(Watch());
    }

    public override void Exit(ActionTownNudge nudge) => Forget();

    protected override void OnDestroy() => Forget();

    void Forget()
    {
        StopRoutines();
        target = null;
        complete = false;
        Pointer.Ui.Clicked -= OnAnyClick;
        Pointer.Ui.Pressed -= OnAnyPress;
    }

    // Not called OnClick and OnPress: the pointer would send these messages to the command's own object.
    void OnAnyClick(SceneObject go) => complete = go == target;

    void OnAnyPress(SceneObject go, bool pressed)
    {
        if (check_press) complete = pressed && go == target;
    }

    IEnumerator Watch()
    {
        yield return null;
        yield return Chapter.WaitForWidgetFInd(path);
        yield return null;
        target = WidgetPath.Find(path);
        while (target != null && target.ActiveInTree && !complete) yield return null;
    }
}
