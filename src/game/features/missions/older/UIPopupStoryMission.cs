/*
 * Steers the story popup between its carousel and the page of one set, only one of which is active
 * at a time. Open fills the carousel and starts a coroutine that centres it a frame later and, if
 * AutoSelect is still set, selects the middle set. Select turns away sets that are closed or
 * waiting and otherwise builds the page and picks a tab. The two concrete popups differ only in
 * the static flag that each supplies.
 */
using System.Collections;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

public class UIPopupStoryMission : StorySetPopup
{
    /// <summary>The set in the middle opens by itself once the cards have come to rest.</summary>
    public static bool auto_current_select;

    protected override ref bool AutoSelect => ref auto_current_select;
}

public class UIPopupStoryMission2 : StorySetPopup
{
    public static bool auto_current_select;

    protected override ref bool AutoSelect => ref auto_current_select;
}

/// <summary>
/// The story's sets of missions as a carousel of cards, and a page for one set with a tab for each mission.
/// </summary>
public abstract partial class StorySetPopup : UIPopup
{
    public LIST list = new();
    public INFO info = new();

    /// <summary>
    /// Returned by reference so that the shared code can set and clear the static field of the
    /// concrete popup. Open sets it and _GoCenter uses it up.
    /// </summary>
    protected abstract ref bool AutoSelect { get; }

    static List<StoryMissionData> Sets => GameDatabase.Instance.story_missions;
    static USER.Mission Missions => User.me.mission;

    /// <summary>
    /// The set before is the one whose id is lower by one, whatever its place in the list. A set
    /// without such a neighbour does not wait.
    /// </summary>
    static bool IsPreviousPlaying(StoryMissionData set) =>
        Sets.Find(other => other.id == set.id - 1) is { } before && UIWidgetMission.IsPlaying(before);

    protected override void Awake() => list.wrap.OnInitializeItem += OnItemFill;
    /// <summary>
    /// Runs each frame because scrolling keeps changing the distances; the popup's own object marks
    /// the middle.
    /// </summary>
    protected override void Update() => list.ScaleCards(Object);

    public override void Open()
    {
        AutoSelect = true;
        ShowPage(false);
        list.Open();
        StopRoutines();
        StartRoutine(_GoCenter());
        Begin();
    }

    IEnumerator _GoCenter()
    {
        yield return null;
        list.Center();
        // The flag is public, so other code can clear it during the frame's wait and leave the
        // player at the carousel.
        if (!AutoSelect) yield break;
        AutoSelect = false;
        if (list.data_list.Get(list.center_index) is { } set) Select(set);
    }

    public void OnItemFill(SceneObject _item, int _index, int _real_index)
    {
        // The real index counts sets, while the other index is not used. A card without a set is
        // left as it is.
        if (list.data_list.Get(_real_index) is { } set) list.FillData(_item, set);
    }

    public void OnMissionSelect(SceneObject cell)
    {
        if (Sets.Find(set => set.id == cell.Id()) is { } tapped) Select(tapped);
    }

    void Select(StoryMissionData set)
    {
        if (UserHelper.GetRank() < set.level) UIToast.Message(Localization.Format("220 Opens at level {0}.", set.level));
        else if (IsPreviousPlaying(set)) UIToast.Message(Localization.Get("882 Finish the earlier story..."));
        else
        {
            ShowPage(true);
            info.Build(set);
            // Opens on the first mission that the player holds: for 11, 12, 13 with 12 held that
            // is tab 1. When none is held, the last tab, 2, is shown.
            int open = set.missions.FindIndex(id => Missions.Find(id) != null);
            SelectTab(open >= 0 ? open : set.missions.Count - 1);
        }
    }

    void ShowPage(bool shown)
    {
        info.main.Active = shown;
        list.main.Object.Active = !shown;
    }

    public void SelectTab(int index) => info.SelectTab(index);

    public void OnInfoSelectTab(SceneObject obj)
    {
        int index = StringUtility.GetIndex(obj.Name);
        if (!info.IsLockTab(index)) SelectTab(index);
    }

    public void OnInfoNext()
    {
        if (info.IsLastTab) OnMissionInfoClose();
        else SelectTab(info.current_tab + 1);
    }

    public void OnMissionInfoClose()
    {
        ShowPage(false);
        list.Refill();
    }

    public override void Esc()
    {
        if (info.main.Active) OnMissionInfoClose();
        else Close();
    }

    public void OnInfoShortcutsSubject(SceneObject obj)
    {
        Close();
        if (info.Held?.subjects.Get(obj.Id()) is { } subject) Broker.Publish(subject);
    }

    public void OnInfoQuickComplete(SceneObject obj)
    {
        int index = obj.Id();
        // Only a subject of the held mission can be bought, and this fills that one subject, not
        // the whole mission.
        if (info.Held is not { } mission || mission.subjects.Get(index) is not { } subject) return;
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, subject.cash)) return;
        GameEvent.Publish(CASH_USE, count: subject.cash);
        // Raised to the full count before MISSION_UPDATE goes out, so that listeners already find
        // the new value.
        Missions.Value(mission.id, index, subject.count);
        GameEvent.Publish(MISSION_UPDATE);
        Cash.Record(subject.cash, nameof(OnInfoQuickComplete), this).AddNumber("index", index).AddID(mission.id).Send(immediate: true);
        info.InfoRefresh();
    }

    public void OnInfoReward()
    {
        if (info.Held is not { } mission || MissionHelper.Gauge(mission.id) < 1) return;
        MissionRewards.Settle(mission, info.reward_root);
        // Selected after Settle, since the next tab counts as locked while this mission is still
        // held. On the last tab the same page is painted again.
        SelectTab(info.IsLastTab ? info.current_tab : info.current_tab + 1);
    }
}
