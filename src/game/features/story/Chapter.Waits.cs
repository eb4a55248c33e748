using System.Collections;
using System.Numerics;
using Engine;
using static GameEvent;

namespace TOWN;

// The steps that scripts wait on. Each leaves the blocker in a known state, on which the next step relies.
public partial class Chapter
{
    /// <summary>Single lines of the islanders, without a dialogue.</summary>
    const string LinesPopup = "event2";
    const float UsualSpeed = 15;

    static readonly int[] UnskippableDialogues = [6000, 3000, 3006, 3001];

    /// <summary>Covers the screen between two pictures of a scene.</summary>
    public Widget fade = null!;
    public SceneObject fade_label = null!;

    int _fades;

    IEnumerator UntilComplete()
    {
        while (!complete) yield return null;
    }

    void ShowBoard(string? text, string anchor)
    {
        if (!string.IsNullOrEmpty(text)) desc.Show(text, anchor);
    }

    // ------- lines

    public IEnumerator WaitForScript(int id, bool close_other_popup, Action<ScriptData.VALUE>? onScriptEnter = null,
        Action<ScriptData.VALUE>? onScriptExit = null)
    {
        yield return LetLand();
        var popup = PrepareScript(SceneTownDialogue.Popup, close_other_popup);
        if (onScriptEnter != null) popup.Send("OnScriptEnter", onScriptEnter);
        if (onScriptExit != null) popup.Send("OnScriptExit", onScriptExit);
        popup.Send("Open", id);
        yield return UntilComplete();
    }

    public IEnumerator WaitForScript2(int id, bool close_other_popup = false, string anchor = "bottom",
        bool control_page = true)
    {
        yield return LetLand();
        var popup = PrepareScript(LinesPopup, close_other_popup);
        popup.Send("PivotSetting", anchor);
        popup.Send("SetControlPage", control_page);
        popup.Send("Open", id);
        yield return UntilComplete();
    }

    // Nothing flies over the words, and nobody can begin something else meanwhile.
    IEnumerator LetLand()
    {
        if (!UI.Flights.UnderWay) yield break;
        bool blocked = IsBlocking;
        BlockActive(true);
        yield return UI.Flights.Landing();
        BlockActive(blocked);
    }

    SceneObject PrepareScript(string name, bool close_other_popup)
    {
        complete = false;
        var popup = Popups.Find(name) ?? throw new InvalidDataException($"There is no popup '{name}'");
        popup.Active = true;
        popup.SiblingIndex = int.MaxValue;      // in front of what the lines are about
        popup.Send("CloseOtherPopup", close_other_popup);
        popup.Send("OnComplete", (Action)OnComplete);
        return popup;
    }

    /// <summary>Ends with the blocker off.</summary>
    public IEnumerator WaitForDialogue(int id)
    {
        if (!GameDatabase.Instance.dialogues.Exists(row => row.id == id)) yield break;
        yield return LetLand();
        complete = false;
        bool skippable = !UnskippableDialogues.Contains(id) && !skip_button.Active;
        SceneTownDialogue.Instance.onComplete = OnComplete;
        SceneTownDialogue.Instance.Play(id);
        BlockActive(true);
        while (!complete)
        {
            // The button stands where the HUD has the level, which stays until the first line.
            skip_dialogue_button.Active = skippable && Pages.Current < 0;
            yield return null;
        }
        skip_dialogue_button.Active = false;
        BlockActive(false);
    }

    // ------- the town

    /// <summary>Counts so many events about an id (any, below 1). Ends with the blocker off.</summary>
    public IEnumerator WaitForGameEvent(BEHAVIOUR behaviour, int id, int count, string path = "", string text = "",
        string anchor = "", Action? move_end_event = null)
    {
        BlockActive(true);
        if (path != "")
        {
            yield return BringFinger(path);
            move_end_event?.Invoke();
        }
        BlockActive(false);
        ShowBoard(text, anchor);
        yield return Until(behaviour, id, count);
        finger.Hide();
        desc.Hide();
    }

    /// <summary>The same, and the screen stays whose it is.</summary>
    IEnumerator Until(BEHAVIOUR behaviour, int id, int count)
    {
        var counter = new SUBJECT { behaviour = behaviour, target = id, count = count };
        subjects.Add(counter);
        try
        {
            while (counter.value < count) yield return null;
        }
        finally { subjects.Remove(counter); }
    }

    IEnumerator InSpotlight(IEnumerator wait, string text, string anchor, Action? towards = null)
    {
        aim = towards;
        aim?.Invoke();
        black_building.Show();
        _spotlit = true;
        _spotlitView = Town.camera.Root.Position;
        fence.Show(black_building.widget, shaded: false);
        ShowBoard(text, anchor);
        yield return wait;
        _spotlit = false;
        Town.Unfocus();
        fence.Hide();
        desc.Hide();
        black_building.Hide();
    }

    public IEnumerator WaitForLandSelect(int id, string text, string anchor)
    {
        Town.input_update = Town.land_selectable = true;
        yield return InSpotlight(WaitForGameEvent(BEHAVIOUR.LAND_SELECT, id, 1), text, anchor, () => Town.FocusLand(id));
        BlockActive(true);
    }

    public IEnumerator WaitForNpcSelect(KZMJob job, string text, string anchor) =>
        InSpotlight(WaitForGameEvent(BEHAVIOUR.NPC_SELECT, (int)job, 1), text, anchor);

    /// <summary>Ends with the blocker on and the town's input off.</summary>
    public IEnumerator WaitForBuildingSelect(int id, string text, string anchor)
    {
        const int MostTries = 10;      // a tap counts for the building and for its work
        BlockActive(true);
        while (Town.FindBuilding(id) == null) yield return null;
        yield return LetPickBuilding(UntilSelected(), text, anchor, () => Town.FocusBuild(id));

        // A building with nothing to show lets go at once. After some taps the script goes on, and is ended if it misses the popup.
        IEnumerator UntilSelected()
        {
            var tries = new SUBJECT { behaviour = BEHAVIOUR.BUILDING_SELECT, target = id, count = MostTries };
            subjects.Add(tries);
            try
            {
                while (tries.value < MostTries && (SceneTown.objectSelected.Value == null || SceneTown.objectSelected.Value.ID != id)) yield return null;
            }
            finally { subjects.Remove(tries); }
        }
    }

    /// <summary>Any building of the same kind will do.</summary>
    public IEnumerator WaitForBuildingIndexSelect(long index, string text, string anchor)
    {
        if (Town.FindBuilding(index) is not { } building) yield break;
        yield return LetPickBuilding(WaitForGameEvent(BEHAVIOUR.BUILDING_SELECT, building.ID, 1), text, anchor,
            () => Town.FocusBuildingIndex(index));
    }

    IEnumerator LetPickBuilding(IEnumerator picked, string text, string anchor, Action towards)
    {
        BlockActive(false);
        Town.input_update = true;
        Town.land_selectable = false;
        black_building.Show(Vector3.Zero, 300, 260);
        yield return InSpotlight(picked, text, anchor, towards);
        BlockActive(true);
        Town.input_update = false;
        Town.land_selectable = true;
    }

    public IEnumerator WaitForDecoSelect(int index, string text, string anchor)
    {
        yield return InSpotlight(WaitForGameEvent(BEHAVIOUR.DECO_SELECT, index, 1), text, anchor, () => Town.FocusDecoIndex(index));
    }

    /// <summary>
    /// The spotlight stands where a guest in the middle of the view has the bubble. Ends with the blocker on.
    /// </summary>
    public IEnumerator WaitForGuestSelect(int id, string text, string anchor)
    {
        black_building.Show(new Vector3(0, 60, 0), 260, 300);
        yield return InSpotlight(WaitForGameEvent(BEHAVIOUR.GUEST_SELECT, id, 1), text, anchor);
        BlockActive(true);
    }

    /// <summary>Missions are waited for by their rows of the story, not by scripts.</summary>
    public static IEnumerator WaitForMissionComplete(int id)
    {
        yield break;
    }

    public static IEnumerator WaitForChapterComplete(int job)
    {
        yield return null;
    }

    /// <summary>
    /// Until the level is reached and celebrated; with <paramref name="own"/> off, until it is stopped.
    /// </summary>
    public IEnumerator WaitForRankup(int level, bool _block, bool own)
    {
        while (!own || Popups.IsOpen(SceneTownDialogue.Popup)) yield return null;
        BlockActive(_block);
        do yield return null;
        while (USER.Temp.me.info.rank < level);
        BlockActive(false);
        while (Popups.IsOpen(SceneTownDialogue.Popup)) yield return null;
        while (Popups.IsOpen("town_rankup")) yield return null;
        var next = GameDatabase.Instance.chapter.Find(row => row.id == Progress.index);
        bool missionFollows = Popups.IsOpen("town_story_mission2") || next?.behaviour == CHAPTER_BEHAVIOUR.MISSION;
        if (!missionFollows) yield return WaitForAllPopupClose(1);
    }

    // ------- the camera

    /// <summary>At the usual speed unless forced. Ends with the blocker off.</summary>
    public IEnumerator WaitForCameraMoveTo(Vector3 position, float speed = UsualSpeed, bool isForce = false)
    {
        BlockActive(true);
        Town.camera.MoveTo(position, speed, isForce);
        while (Town.camera.tween_moving) yield return null;
        BlockActive(false);
    }

    IEnumerator MoveCameraOnto(Selectable? target)
    {
        if (target != null) yield return WaitForCameraMoveTo(GetGridPositionByTarget(target.Object.WorldPosition));
    }

    public IEnumerator WaitForCameraMoveToBuilding(int id) => MoveCameraOnto(Town.FindBuilding(id));
    public IEnumerator WaitForCameraMoveToBuildingIndex(long index) => MoveCameraOnto(Town.FindBuilding(index));

    public IEnumerator WaitForCameraMoveToLand(int id)
    {
        yield return MoveCameraOnto(Town.FindLand(id));
        BlockActive(false);
    }

    public IEnumerator WaitForCameraMoveToDecoIndex(long id)
    {
        yield return MoveCameraOnto(Town.FindDecoIndex(id));
        BlockActive(false);
    }

    public IEnumerator WaitForCameraZoom(float zoom, float speed, bool _block)
    {
        if (_block) BlockActive(true);
        var zooming = StoryView.ZoomAtSpeed(zoom, speed);
        while (zooming.Playing) yield return null;
        if (_block) BlockActive(false);
    }

    public static IEnumerator WaitForCameraFllow(SceneObject target, Func<bool> onCondition)
    {
        SceneTown.objectFollow = target;
        Town.camera.root.Position = target.WorldPosition with { Y = Town.camera.root.Position.Y };
        while (onCondition()) yield return null;
        SceneTown.objectFollow = null;
    }

    // ------- widgets and popups

    /// <summary>Waits for a <see cref="WidgetPath"/>.</summary>
    public static IEnumerator WaitForWidgetFInd(string path)
    {
        while (WidgetPath.Find(path) == null) yield return null;
    }

    IEnumerator BringFinger(string path)
    {
        const float HeadStart = .4f, GlideSeconds = .5f, Rest = .1f;
        if (WidgetPath.Find(path) is not { } target) yield break;
        UIHudGroup.Reveal(target);
        finger.ShowShadow();
        var shadow = finger.shadow_finger.Object;
        shadow.Position = Vector3.Lerp(shadow.Position, LessonHand.PlaceAt(target), HeadStart);
        finger.Glide(target, GlideSeconds);
        yield return GlideSeconds + Rest;
        finger.HideShadow();
        if (target != null) finger.Show(target);
    }

    /// <summary>Leaves finger and board on a widget, and nothing else within reach.</summary>
    public IEnumerator WaitForWidgetGuide(string path, string text, string anchor)
    {
        BlockActive(true);
        yield return null;
        yield return WaitForWidgetFInd(path);
        yield return null;
        yield return BringFinger(path);
        BlockActive(false);
        fence.Show(finger.widget);
        ShowBoard(text, anchor);
    }

    /// <summary>Until the widget is tapped or gone. Ends with the blocker on.</summary>
    public IEnumerator WaitForWidgetSelect(string path, string text = "", string anchor = "", bool _isPress = false)
    {
        yield return WaitForWidgetGuide(path, text, anchor);
        complete = false;
        Pointer.Ui.Clicked += OnAnyClick;
        if (_isPress) Pointer.Ui.Pressed += OnAnyPress;
        try
        {
            while (finger.current != null && finger.current.ActiveInTree && !complete) yield return null;
        }
        finally
        {
            Pointer.Ui.Clicked -= OnAnyClick;
            Pointer.Ui.Pressed -= OnAnyPress;
        }
        finger.Hide();
        desc.Hide();
        BlockActive(true);
    }

    public IEnumerator WaitForWidgetGuideAfterPopupOpen(string _path, string _popup_name, string _desc, string _anchor)
    {
        yield return WaitForWidgetGuide(_path, _desc, _anchor);
        yield return WaitForPopupOpen(_popup_name);
        finger.Hide();
        desc.Hide();
    }

    /// <summary>The tap does not reach the widget. Ends with the blocker on.</summary>
    public IEnumerator WaitForSelect(string _path, string _desc, string _anchor)
    {
        BlockActive(true);
        yield return WaitForWidgetFInd(_path);
        var target = WidgetPath.Find(_path)!;
        select.Setting();
        select.ShowShadow();
        select.Move(target);
        while (select.isShadowMoving) yield return null;
        select.HideShadow();
        select.ShowFinger(target);
        fence.Show(select.finger);
        ShowBoard(_desc, _anchor);
        BlockActive(false);
        while (!select.isOk) yield return null;
        BlockActive(true);
        select.HideFinger();
        desc.Hide();
    }

    public static IEnumerator WaitForPopupOpen(string name)
    {
        if (Popups.Find(name) is not { } popup) yield break;
        while (!popup.Active) yield return null;
        yield return null;
    }

    /// <summary>Lowers the blocker meanwhile, and ends with it on.</summary>
    public IEnumerator WaitForPopupClose(string name)
    {
        BlockActive(false);
        if (Popups.Find(name) is not { } popup) yield break;
        while (popup.Active) yield return null;
        BlockActive(true);
    }

    public IEnumerator WaitForAnyKeyDown(string path, string text, string anchor)
    {
        if (path != "" && WidgetPath.Find(path) is { } target) black.Show(target, 1f, 1f);
        ShowBoard(text, anchor);
        while (!Input.AnyDown) yield return null;
        black.Hide();
        desc.Hide();
        yield return null;
    }

    // ------- time

    /// <summary>Raises the blocker meanwhile, and ends with it off.</summary>
    public IEnumerator WaitForSecond(float time, string text = "", string anchor = "")
    {
        BlockActive(true);
        ShowBoard(text, anchor);
        yield return time;
        desc.Hide();
        BlockActive(false);
    }

    /// <summary>Covers the screen.</summary>
    public IEnumerator WaitForFadeIn(float time)
    {
        yield return Fade(time, covering: true);
        BlockActive(block.Active);
    }

    /// <summary>Uncovers it.</summary>
    public IEnumerator WaitForFadeOut(float time, bool is_cutscene_skip_button_open = false)
    {
        int mine = _fades + 1;
        yield return Fade(time, covering: false);
        if (is_cutscene_skip_button_open) skip_button.Active = true;
        if (mine == _fades) fade.Object.Active = false;
    }

    // Some fades are not waited for. The newest has the screen.
    IEnumerator Fade(float time, bool covering)
    {
        int mine = ++_fades;
        fade.Object.Active = true;
        fade_label.Active = false;
        for (float passed = 0; passed < time && mine == _fades;)
        {
            passed = MathF.Min(passed + Time.Delta, time);
            fade.Alpha = covering ? passed / time : 1 - passed / time;
            yield return null;
        }
    }
}
