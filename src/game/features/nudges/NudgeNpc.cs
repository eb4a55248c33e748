using System.Collections;
using Engine;
using R3;

namespace TOWN;

/// <summary>
/// A character who has something to remind the player of: it shows a marker and, tapped, says its line.
/// </summary>
public class NudgeNpc : Component
{
    const float CheckSeconds = 1;

    public NPC component = null!;

    /// <summary>From its marker to the end of the guide.</summary>
    [Runtime] public bool play;
    [Runtime] public NudgeData data = null!;
    /// <summary>The guide has ended.</summary>
    [Runtime] public bool completed;

    static ActionTownNudge Nudges => ActionTownNudge.Instance;
    static SceneTownWidget Bubbles => SceneTownWidget.Instance;

    // Not the post: that may have a bubble which asks for goods.
    SceneObject Figure => component.model;

    protected override void Start() => Nudges.onNudgeTutorialEnd.Subscribe(_ => completed = true).AddTo(this);

    public void Active(NudgeData data)
    {
        this.data = data;
        play = true;
        Bubbles.Add("npc_nudge", Figure, component.HEAD, _ => OnNudgeClick(),
            marker => ((NPCWidgetNudge)marker).Set(component.ID));
        StartRoutine(CheckState());
    }

    public void Stop()
    {
        // An idle figure's bubble is the story's.
        if (play) Bubbles.Remove(Figure);
        play = false;
        StopRoutines();
    }

    public void OnNudgeClick()
    {
        StopRoutines();
        StartRoutine(Remind());
    }

    IEnumerator CheckState()
    {
        while (ActionTownNudge.HasTownState(data) && component.IsNudge()) yield return CheckSeconds;
        Nudges.SetCoolTime(data);
        Nudges.FinishDoing(data);
        Stop();
    }

    IEnumerator Remind()
    {
        UIPopupRankup2.delay = true;
        try
        {
            SceneTown.Instance.ui_on.OnNext(0);
            yield return NudgeTutorial.Fly(component.Object.Position);
            yield return SayLine();
            // The press that cuts a line short may have been meant for something else, which has opened or begun then.
            while (Input.AnyHeld) yield return null;
            yield return null;
            completed = !Quiet.IsFree;
            if (!completed) Nudges.onNudgeTutorialBegin.OnNext(data);
            while (!completed) yield return null;
            Nudges.FinishDoing(data);
            play = false;
        }
        finally { UIPopupRankup2.delay = false; }
    }

    IEnumerator SayLine()
    {
        Nudges.onNudgeScript.OnNext(0);
        Bubbles.Remove(Figure);
        Nudges.SetCoolTime(data);
        Bubbles.Add("script_event", Figure, component.HEAD,
            onInit: line => ((NPCScriptEvent)line).SetRight(data.script));
        for (float left = Reading.Seconds(data.script); left > 0 && !Input.AnyHeld; left -= Time.Delta) yield return null;
        Bubbles.Remove(Figure);
    }
}
