using System.Collections;
using System.Globalization;
using Engine;
using static DialogueData.BEHAVIOR;

namespace TOWN;

/// <summary>
/// Plays a dialogue of the table in the living town: lines, portraits, bubbles, motions, camera and music.
/// </summary>
public class SceneTownDialogue : Component
{
    /// <summary>The popup with the two speakers.</summary>
    public const string Popup = "event";

    const float ZoomSpeed = 15, ZoomStep = 10;
    const int FarthestLevel = 2;
    const float Surprise = .5f;

    public static SceneTownDialogue Instance { get; private set; } = null!;

    /// <summary>Runs once, however the dialogue ends.</summary>
    [Runtime] public Action? onComplete;
    /// <summary>The player has tapped past the line.</summary>
    [Runtime] public bool skip;
    [Runtime] public List<DialogueData>? current_data;

    static SceneTownCamera Camera => SceneTown.Instance.camera;

    protected override void Awake() => Instance = this;

    public void Play(int id)
    {
        var rows = GameDatabase.Instance.dialogues.FindAll(row => row.id == id);
        if (rows.Count == 0) return;
        current_data = rows;
        StopRoutines();
        StartRoutine(_Update(rows));
    }

    /// <summary>Ends the dialogue at once, with the view at the distance and everybody in the motion in which it would have left them.</summary>
    public void Exit()
    {
        if (current_data == null) return;
        foreach (var row in current_data)
            if (row.behavior is NPC_3D_ICON_END or NPC_3D_SCRIPT_END) SceneTownWidget.Instance.Remove(FindNpc(row.target));
            else if (row.behavior is NPC_3D_MOTION or NPC_3D_MOTION_CROSSFADE && FindNpc(row.target) is { } npc) SceneTownNpc.PlayMotion(npc, row.value);
        if (current_data.FindLast(row => row.behavior == CAMERA_ZOOM) is { } last)
            StoryView.ZoomIn(ZoomOf(last), 0).Complete();
        StopRoutines();
        Finish();
    }

    public void OnTouchScreen() => skip = true;

    IEnumerator _Update(List<DialogueData> rows)
    {
        foreach (var row in rows)
            if (Perform(row) is { } wait) yield return wait;
        Finish();
    }

    void Finish()
    {
        ShowLetterBox(false);
        Camera.Sleep();
        FinishScript();
        current_data = null;
        var ended = onComplete;
        onComplete = null;
        ended?.Invoke();
    }

    /// <summary>Gives what is to be waited for, if anything.</summary>
    object? Perform(DialogueData row)
    {
        switch (row.behavior)
        {
            case CAMERA_ZOOM: return Zoom(ZoomOf(row));
            case TIME_WAIT: return ConvertToFloat(row.value, 0);
            case NPC_2D_SCRIPT_LEFT or NPC_2D_SCRIPT_RIGHT: return Say(row);
            case NPC_2D_IMAGE_LEFT or NPC_2D_IMAGE_RIGHT:
                if (GetScript() is { } script) SetScriptNpc(SlotOf(script, row), row.target, row.value);
                break;
            case NPC_2D_TERMINATE:
                FinishScript();
                break;
            case LETTERBOX_START or LETTERBOX_END:
                ShowLetterBox(row.behavior == LETTERBOX_START);
                break;
            case BGM_START:
                BGMManager.Instance.PlaySub(row.value, true);
                break;
            case BGM_END:
                BGMManager.Instance.Stop();
                break;
            case PLAY_SOUND_EFFECT:
                SoundManager2.Instance.Play(row.value);
                break;
            default: return FindNpc(row.target) is { } npc ? Direct(npc, row) : null;
        }
        return null;
    }

    static float? Direct(SceneObject npc, DialogueData row)
    {
        float seconds = ConvertToFloat(row.value, 0);
        switch (row.behavior)
        {
            case CAMERA_MOVE:
                Chapter.MoveCamera(npc.WorldPosition.X, npc.WorldPosition.Z, seconds);
                return seconds > 0 ? seconds : null;
            case NPC_3D_LOOK_AT_CAMERA when seconds > 0:
                npc.TurnTowards(npc.WorldPosition + Camera.GetCameraDirection(), seconds);
                return seconds;
            case NPC_3D_LOOK_AT_CAMERA:
                npc.Forward = Camera.GetCameraDirection();
                break;
            case NPC_3D_SCRIPT_START_RIGHT:
                Bubble<NPCScriptEvent>("script_event", npc, bubble => bubble.SetRight(row.value));
                break;
            case NPC_3D_SCRIPT_START_LEFT:
                Bubble<NPCScriptEvent>("script_event", npc, bubble => bubble.SetLeft(row.value));
                break;
            case NPC_3D_ICON_START:
                Bubble<NPCEmotion>("emotion", npc, bubble => bubble.Set(row.value));
                break;
            case NPC_3D_SCRIPT_END or NPC_3D_ICON_END:
                SceneTownWidget.Instance.Remove(npc);
                break;
            case NPC_3D_MOTION:
                SceneTownNpc.PlayMotion(npc, row.value);
                if (row.value is "surprise" or "applause") SoundManager2.Instance.Play("dialogue_1");
                break;
            case NPC_3D_MOTION_CROSSFADE:
                Chapter.CrossFadeNpcMotion(npc, row.value);
                break;
        }
        return null;
    }

    static void Bubble<T>(string name, SceneObject npc, Action<T> fill) where T : NPCWidget
    {
        if (npc.FindDeep(Characters.Crown) is { } head && SceneTownWidget.Instance.Add(name, npc, head) is T bubble)
            fill(bubble);
    }

    /// <summary>Levels run from -2, the nearest, to 2; any other is the usual view.</summary>
    static float ZoomOf(DialogueData row) =>
        ConvertToInt(row.value, 0) is >= -FarthestLevel and <= FarthestLevel and var level
            ? StoryView.Usual - level * ZoomStep
            : StoryView.Usual;

    static IEnumerator Zoom(float zoom)
    {
        var zooming = StoryView.ZoomAtSpeed(zoom, ZoomSpeed);
        while (zooming.Playing) yield return null;
    }

    static MissionScript.NPC SlotOf(MissionScript script, DialogueData row) =>
        row.behavior is NPC_2D_IMAGE_LEFT or NPC_2D_SCRIPT_LEFT ? script.left : script.right;

    IEnumerator Say(DialogueData row)
    {
        if (GetScript() is not { } script) yield break;
        var slot = SlotOf(script, row);
        bool first = script.current == null;
        script.next.Active = script.finish.Active = false;
        if (script.current != null && script.current != slot) script.current.Back();
        script.current = slot;
        if (slot.enter) slot.Enter();
        else slot.Front();
        slot.enter = false;
        slot.Write(row.value);
        // A click that was on its way when the talk began does not pass its first line.
        if (first) yield return Surprise;
        script.next.Active = true;
        skip = false;
        while (!skip) yield return null;
        script.next.Active = false;
    }

    static void ShowLetterBox(bool shown) => UIPopupRoot.Instance.letter_box!.Active = shown;

    /// <summary>The popup, switched on and empty if it was not open.</summary>
    public static MissionScript? GetScript()
    {
        if (UIPopupRoot.Instance.Find(Popup) is not { } popup) return null;
        if (popup.Active) return popup.Get<MissionScript>();
        UIPageManager.Instance.Open(-1);
        UIPageManager.Instance.CloseTop();
        popup.Active = true;
        // A lesson speaks over the window that it is about.
        UIPopupRoot.Instance.Raise(popup);
        popup.Send("Reset");
        return popup.Get<MissionScript>();
    }

    public static void FinishScript()
    {
        if (UIPopupRoot.Instance.Find(Popup) is { Active: true } popup) popup.Send("FInish");
    }

    public static void SetScriptNpc(MissionScript.NPC slot, string target, string value)
    {
        string resource = GetNpcPortraitResource(target, value);
        int id = ConvertToInt(target, 0);
        slot.enter |= slot.Load(resource, GetNpcName(target));
        slot.resource = resource;
        slot.id = id;
    }

    public static SceneObject? FindNpc(string target) => SceneTownNpc.Instance.FindShown(ConvertToInt(target, 0));

    public static string GetNpcName(string target) => GameDatabase.FindNpc(ConvertToInt(target, 0))?.name ?? "";

    public static string GetNpcPortraitResource(string target, string value) =>
        Portrait.Resource(ConvertToInt(target, 0), value);

    public static int ConvertToInt(string text, int fallback) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : fallback;

    public static float ConvertToFloat(string text, float fallback) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number : fallback;
}
