using System.Collections;
using Engine;
using TOWN;

/// <summary>
/// Plays a dialogue line by line; each line waits for the player. Options are sent before "Open" and hold once.
/// </summary>
public abstract class ScriptPlayer : Component
{
    protected const float Pause = .2f;

    /// <summary>The marks that ask for a tap: before another line, and after the last.</summary>
    public SceneObject next = null!, finish = null!;

    [Runtime] public bool skip, close_other_popup = true;

    Action? onComplete;

    public static ScriptData? Find(int id) => GameDatabase.Instance.scripts.Find(script => script.id == id);

    public void CloseOtherPopup(bool value) => close_other_popup = value;
    public void OnComplete(Action? callback) => onComplete = callback;
    public void OnTouchScreen() => skip = true;

    protected virtual bool HidesPage => true;

    /// <summary>Brings the line's speaker on, and gives the label that the line goes into.</summary>
    protected abstract Label Introduce(ScriptData.VALUE line);
    protected virtual void Passed(ScriptData.VALUE line) { }
    protected abstract void Finished();

    public virtual void Open(int id)
    {
        StopRoutines();
        if (close_other_popup) UIPopupRoot.Instance.OtherClose(Object);
        close_other_popup = true;
        if (HidesPage) UIPageManager.Instance.Open(-1);
        StartRoutine(Play(id));
    }

    public virtual IEnumerator Play(int id)
    {
        next.Active = finish.Active = false;
        var lines = Find(id)?.list ?? [];
        foreach (var line in lines)
        {
            var label = Introduce(line);
            yield return Pause;
            Write(label, line.script);
            var mark = line == lines[^1] ? finish : next;
            mark.Active = true;
            for (skip = false; !skip;) yield return null;
            mark.Active = false;
            Passed(line);
        }
        FInish();
    }

    public static void Write(Label label, string line)
    {
        label.Text = ScriptMarkup.Format(line);
        SoundManager2.Instance.Play(Dice.Range(0, 2) == 0 ? "dialogue_1" : "dialogue_2");
    }

    public void FInish()
    {
        var done = onComplete;
        onComplete = null;
        // Shut before the callback runs, which may begin the next dialogue.
        Object.Active = false;
        if (SceneTown.Instance != null) SceneTown.Instance.camera.Sleep();
        Finished();
        done?.Invoke();
    }
}
