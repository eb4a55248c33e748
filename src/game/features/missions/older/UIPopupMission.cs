/*
 * Shows one mission with its subjects and rewards, and sees it through to payment. UIPopupMission
 * paints everything from select_id, and its buttons buy the mission, jump to a subject or pass the
 * id on to the reward step. UIPopupMissionReward pays nothing on opening; it pays when OnClose
 * finds the mission still held and complete, and then retires it.
 */
using Engine;
using USER;

namespace TOWN;

/// <summary>The board's view of one mission, which is finished for cash as a whole.</summary>
public class UIPopupMission : UIPopupBase
{
    public UIRepeater subjects = null!, rewards = null!;
    public SceneObject npc = null!;

    [Runtime] public int select_id;

    static USER.Mission Missions => User.me.mission;
    /// <summary>
    /// Looked up on each read, so select_id has to be set first and must name a mission in the
    /// database.
    /// </summary>
    MissionData Shown => GameDatabaseSearch.Mission(select_id)!;

    public void Open(int id)
    {
        select_id = id;
        Widgets.SetText("txt_title", Shown.title).SetText("txt_name", GameDatabase.FindNpc(Shown.npc)?.name);
        Portrait.Show(npc, Shown.npc, Shown.npc_start);
        ShowSubjects();
        RewardSetting();
        Begin();
    }

    void ShowSubjects() => subjects.Show(Shown.subjects.Index(), one => $"subject_{one.Index}", (row, one) =>
    {
        SubjectRow.Paint(row, one.Item, Missions.GetValue(select_id, one.Index));
        row.SetActive("img_success", false);
    });

    public virtual void RewardSetting()
    {
        // The same gauge decides both buttons, so at most one of them shows: collect when it is
        // full, buy when it is not and there is a price.
        bool complete = MissionHelper.Gauge(select_id) >= 1;
        rewards.Show(Shown.rewards.Paid(), reward => reward.id, MissionRewards.Paint);
        // A mission without a price is not for sale.
        Widgets.SetActive("btn_complete", complete).SetActive("btn_instant", !complete && Shown.subjects[0].cash > 0)
            .SetPrice("btn_instant", KZMType.BlueStone, Shown.subjects[0].cash);
    }

    public void OnInstantComplete()
    {
        int price = Shown.subjects[0].cash;
        // The mission may have left the player's list since the popup opened, so it is looked up
        // again before anything is filled or charged.
        if (Missions.Find(select_id) == null || !AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        // The first subject's price covers them all, so every subject is raised to its full count.
        // This comes before the repainting, which reads the values and the gauge to swap the
        // buttons.
        foreach (var (index, subject) in Shown.subjects.Index()) Missions.Value(select_id, index, subject.count);
        ShowSubjects();
        RewardSetting();
        Cash.Spend(price, nameof(OnInstantComplete), select_id, this);
        GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_UPDATE, select_id, 1);
    }

    public void OnComplete()
    {
        Close();
        UIPopupRoot.Instance.Open("town_mission_reward", select_id);
    }

    public void OnQuick(SceneObject btn)
    {
        Close();
        // The button's name must carry the index of its subject.
        Broker.Publish(Shown.subjects[StringUtility.GetIndex(btn.Name)]);
    }

    public void OnTooltipReward(SceneObject cell) => MissionRewards.ShowName(cell.Id(), cell);
    public void Close() => End(true);
    public void OnClose() => Close();
    public override void Esc() => Close();
}

public class UIPopupMissionDaily : UIPopupMission;

/// <summary>The rewards of a finished mission. Whatever closes it pays them.</summary>
public class UIPopupMissionReward : UIPopupBase
{
    public UIRepeater grid = null!;
    public Label desc = null!;
    public SceneObject npc = null!;

    List<SceneObject> list = [];
    int id;

    /// <summary>
    /// Evaluated anew on each read, so OnClose makes its own check and does not rely on what Open
    /// saw.
    /// </summary>
    MissionData? Finished => User.me.mission.Find(id) is { } item && item.IsComplete() ? item.GetData() : null;

    public void Open(int id)
    {
        this.id = id;
        if (Finished is not { } mission)
        {
            Close();
            return;
        }
        desc.Text = mission.title;
        // The rows are kept in the order of the paid rewards, because OnClose pairs the two by
        // position. Zip ends with the shorter list, so a reward without a row would not be paid.
        list = grid.Show(mission.rewards.Paid(), reward => reward.id, (row, reward) =>
            row.SetAtlasImage("img_icon", AssetHelper.GetResource(reward.id)).SetPlusText("txt_count", reward.count));
        Portrait.Show(npc, mission.npc, mission.npc_end);
        Begin();
    }

    public void OnClose()
    {
        if (Finished is { } mission)
        {
            foreach (var (reward, row) in mission.rewards.Paid().Zip(list)) MissionRewards.Pay([reward], row);
            MissionRewards.Retire(id);
        }
        Close();
    }

    public void Close() => End(true);
}
