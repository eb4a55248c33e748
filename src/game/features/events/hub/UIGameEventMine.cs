using Engine;

namespace TOWN;

/// <summary>
/// Pays for blocks broken in the mine since the game began. Neither the count nor what was collected outlives the run.
/// </summary>
public class UIGameEventMine : UIPopupGameEvents.UIItem
{
    const int CashStep = 50;

    public UIRepeater ui_root = null!;
    public Label current_score = null!;

    [Runtime] public List<int> goal = [10, 20, 30, 40], receive = [];

    static int Broken =>
        GameSparksContents.Instance.game_events.FindData(GameEvent.BEHAVIOUR.MINE_BLOCK_BREAK)?.count ?? 0;

    public override void Open(SceneObject root)
    {
        base.Open(root);
        Refresh();
    }

    void Refresh()
    {
        current_score.Text = Localization.Format("events.mined", Broken);
        ui_root.Show(goal.Index(), one => one.Index, (row, one) => row
            .SetText("txt_desc", Localization.Format("events.mine_goal", one.Item)).SetText("xt_reward", CashStep * (one.Index + 1))
            .SetSlider("img_gauge_back", Math.Min(Broken, one.Item), one.Item)
            .SetActive("wdg_complete", Broken >= one.Item && !receive.Contains(one.Index))
            .SetActive("wdg_receive", receive.Contains(one.Index)));
    }

    public void Receive(SceneObject row)
    {
        int index = row.Id();
        if (receive.Contains(index) || goal.Get(index, int.MaxValue) > Broken) return;
        receive.Add(index);
        GameEvent.Obtain((int)KZMType.BlueStone, CashStep * (index + 1), MissionRewards.PlaceOf(row));
        Refresh();
    }
}

public class UIGameEventButtonMine : UIGamEventButton
{
    public override bool IsActive() => SceneTown.Instance.FindBuildingWorkMine() != null;
}
