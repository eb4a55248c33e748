/*
 * Lists the player's unrewarded NORMAL missions as cards that fade in one by one, and lets the
 * player go to a mission's goal or collect its rewards. Open builds the cards first, then starts
 * one coroutine for the fading and one that sets IsCloseAble half a second later; until then
 * closing and choosing a card do nothing. Painting a card uses up its id in
 * UIWidgetMission.AccentQuest, a list shared with that widget, and Build saves the list when it
 * has shrunk.
 */
using System.Collections;
using Engine;
using USER;
using static MissionData.TYPE;

namespace TOWN;

/// <summary>The quest board: the side missions as cards in a row.</summary>
public class UIPopupQuest : UIPopup
{
    const float FadeSeconds = .5f, BetweenCards = .15f, UntilCloseable = .5f;

    [Record]
    public class LIST
    {
        public UIRepeater grid = null!;

        [Runtime] public List<SceneObject> list = [];
        [Runtime] public bool isStoryEmphasize;

        static List<int> Accented => UIWidgetMission.AccentQuest;

        public void Build()
        {
            int accented = Accented.Count;
            var missions = User.me.mission.list.Where(item => !item.reward && item.GetData()?.type == NORMAL);
            // The missions are sorted into a list before the first card is painted. This matters
            // because FillData removes accents, which the sort reads.
            list = grid.Show([.. missions.OrderBy(GetSortValue)], (USER.Mission.ITEM item) => item.id, FillData);
            grid.Rewind();
            if (Accented.Count != accented) UIWidgetMission.SaveAccentQuest();
        }

        /// <summary>
        /// Lowest comes first: complete and accented is -3, complete -2, accented -1, the rest 0.
        /// Equal values keep the order of the player's list.
        /// </summary>
        public int GetSortValue(USER.Mission.ITEM item) =>
            (item.IsComplete() ? -2 : 0) + (Accented.Contains(item.id) ? -1 : 0);

        public void FillData(UIWidgetHelper card, USER.Mission.ITEM item)
        {
            var mission = item.GetData()!;
            var goal = mission.subjects[0];
            bool done = item.IsComplete();
            // The card speaks for the first subject only. The RemoveAll at the end both tests and
            // clears the accent, so a later repainting no longer shows the mission as new.
            card.SetText("txt_title", mission.title).SetAtlasImage("img_icon", goal.icon)
                .SetAtlasImage("img_cha", Portrait.IconOf(mission.npc)).SetText("txt_script2", goal.title)
                .SetText("txt_goal", Figures.Progress(item.values.Get(0), goal.count))
                .SetRewards("wdg_rewards", mission.rewards.AsItems())
                .SetActive("img_quick", !done && goal.short_cut > 0).SetActive("btn_reward", done)
                .SetActive("img_emphasize", isStoryEmphasize && mission.type == EVENT)
                .SetActive("img_new", Accented.RemoveAll(id => id == item.id) > 0);
        }
    }

    public LIST list = new();

    bool IsCloseAble;

    public override void Open()
    {
        IsCloseAble = false;
        StopRoutines();
        Build();
        StartRoutine(_Active());
        StartRoutine(_CloseSetting());
        Begin();
    }

    void Build()
    {
        list.Build();
        Widgets.SetActive("txt_empty", list.list.Count == 0);
    }

    IEnumerator _Active()
    {
        // A copy of the cards, so a Build after a reward can replace the list while this loop
        // runs. Cards start .15 seconds apart and take .5 to fade, so about three or four overlap.
        var cards = list.list.ConvertAll(card => card.Get<Engine.Widget>()!);
        cards.ForEach(card => card.Alpha = 0);
        foreach (var card in cards)
        {
            card.FadeTo(1, FadeSeconds);
            yield return BetweenCards;
        }
    }

    IEnumerator _CloseSetting()
    {
        yield return UntilCloseable;
        IsCloseAble = true;
    }

    public override void Close()
    {
        list.isStoryEmphasize = false;
        if (IsCloseAble) End(true);
    }

    public void OnSelectQuest(SceneObject row)
    {
        // Without this test Close would leave the board up and the shortcut would still be
        // published.
        if (!IsCloseAble) return;
        Close();
        Broker.Publish(GameDatabaseSearch.Mission(row.Id())!.subjects[0]);
    }

    public void OnReward(SceneObject row)
    {
        if (User.me.mission.Find(row.Id()) is not { } item || !item.IsComplete()) return;
        // Settled before Build, which reads the player's list again to paint the cards that
        // remain.
        MissionRewards.Settle(item.GetData()!, row);
        Build();
        if (!User.me.mission.list.Exists(other => other.GetData()?.type is EVENT or NORMAL)) Close();
    }
}
