using Engine;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkHeliport;

namespace TOWN;

// The guest's wishes, one line at a time, and the farewell.
public partial class UIPopupHeliport
{
    const int WishLines = 8;

    /// <summary>A page with the guest's portrait and words.</summary>
    [Record]
    public class VIP_PAGE
    {
        public SceneObject main = null!, npc_pivot = null!;
        public Label desc = null!;

        SceneObject? npc_portrait;

        public void Speak(GUEST guest, string words)
        {
            desc.Text = words;
            if (npc_portrait != null) npc_portrait.Destroy();
            if (GameDatabase.Instance.guests_vip.Find(kind => kind.id == guest.id) is not { } kind) return;
            main.GetWidgetHelper().SetText("txt_guest", Localization.Get($"heliport.guest.{kind.id}"));
            if (Resources.Load<SceneObject>($"npc/portrait/portrait_{kind.resource}") is { } template)
                npc_portrait = template.Copy(npc_pivot, active: true);
        }
    }

    [Record]
    public class VIP_FILL : VIP_PAGE
    {
        /// <summary>A mark for each line, and a box for each wish of the current one.</summary>
        public SceneObject[] phase_state = [], cells = [];
        public Label current_reward = null!, timer = null!, phase = null!;

        /// <summary>The line that is shown.</summary>
        [Runtime] public int line = -1;

        public void Refresh(GUEST guest)
        {
            int current = guest.GetCurrentIndex();
            if (current < 0) return;
            line = current;
            foreach (var (index, mark) in phase_state.Index())
            {
                var result = index < line ? guest.recipes[index].state : GUEST.STATE.WAIT;
                mark.GetWidgetHelper().SetActive("img_idle", index == line)
                    .SetActive("img_success", result == GUEST.STATE.SUCCESS)
                    .SetActive("img_fail", result == GUEST.STATE.FAIL);
            }
            phase.Text = $"{line + 1}/{phase_state.Length}";
            current_reward.Text = $"{guest.recipes[line].reward.count}";
            foreach (var (cell, wish) in cells.Zip(guest.recipes[line].list)) BoxCell.Paint(cell, wish, help: null);
        }
    }

    [Record]
    public class VIP_REWARD : VIP_PAGE
    {
        /// <summary>The stars that the guest gives; each covers an empty one.</summary>
        public SceneObject[] like = [];
        /// <summary>What is shown, and moves in, for a pleased and for a disappointed guest.</summary>
        public SceneObject success = null!, failure = null!;
        public SceneObject reward_button = null!;

        /// <summary>The parting gift; 0 for none.</summary>
        [Runtime] public int reward_id;

        public void Setting(GUEST guest)
        {
            int served = guest.CompleteLines;
            var verdict =
                TownGlobalSetting.Instance.heliport.vip_leaving_view_datas.FindLast(row => row.count <= served)!;
            foreach (var (index, star) in like.Index()) star.Active = index < verdict.value;
            success.Active = guest.HasCompleteLine();
            failure.Active = !success.Active;
            reward_id = GUEST.RowOf(UserHelper.GetRank())?.bonus.ElementAtOrDefault(served - 1) ?? 0;
            if (reward_id != 0)
            {
                success.GetWidgetHelper().SetAtlasImage("img_gift", AssetHelper.GetResource(reward_id))
                    .SetText("txt_gift", AssetHelper.GetName(reward_id));
            }
            Speak(guest, Localization.Get(CommonUtility.RandomSelect(verdict.scripts)));
        }
    }

    public VIP_FILL vip_fill = new();
    public VIP_REWARD vip_reward = new();

    void ShowWishes()
    {
        Show(vip_fill.main);
        vip_fill.Speak(work.guest, VipLine(WishLines));
    }

    void ShowFarewell()
    {
        Show(vip_reward.main);
        vip_reward.Setting(work.guest);
    }

    /// <summary>When a line runs out under the player's eyes, nothing that was opened for it stays.</summary>
    void FollowLine()
    {
        int current = work.guest.GetCurrentIndex();
        if (current < 0) return;
        if (current != vip_fill.line)
        {
            Refresh();
            menu.Close();
            UIPopupRoot.Instance.OtherClose(Object);
        }
        vip_fill.timer.Text = StringUtility.toTime(Math.Max(0, work.guest.GetEndTime(current) - Now));
    }

    public void OnVipRecipeSelect(SceneObject button)
    {
        if (work.guest.GetCurrentIndex() is not (>= 0 and var line)) return;
        var wish = work.guest.recipes[line].list[StringUtility.GetIndex(button.Name)];
        if (wish.complete)
        {
            Say("358 Nothing is needed here now.");
            return;
        }
        menu.Open(wish, index: -1, view_help: false);
        PaintMenu();
        menu.PlaceOver(button);
    }

    protected override void FillRecipe(BuildingWorkBoxes.ITEM order)
    {
        if (menu.Index >= 0) base.FillRecipe(order);
        else if (work.guest.recipes.Find(line => line.list.Contains(order)) is { state: GUEST.STATE.WAIT } line)
            FillVipRecipe(line, order);
    }

    void FillVipRecipe(GUEST.RECIPE line, BuildingWorkBoxes.ITEM wish)
    {
        if (!IsTutorial)
        {
            PayMissing(wish.Whole);
            Exchange(wish, Earnings(wish));
            LogGoods(wish.Whole, obtained: false);
            GameEvent.Publish(HELIPORT_VIP_FILL, count: 1);
        }
        wish.Fill();
        menu.Close();
        if (line.IsFilled) FinishLine(line);
        Changed();
    }

    void FinishLine(GUEST.RECIPE line)
    {
        var lines = work.guest.recipes;
        line.state = GUEST.STATE.SUCCESS;
        line.time = 0;
        work.guest.BeginLines(lines.IndexOf(line) + 1);
        if (line == lines[^1]) work.MoveState(BuildingWorkAirlift.STATE.VIP_REWARD);
        if (!IsTutorial && lines.TrueForAll(one => one.IsFilled)) GameEvent.Publish(HELIPORT_VIP_ALL_FILL, count: 1);
        OnClose();
        Present(line.reward, AssetHelper.GetName(line.reward.id));
    }

    void Present(Item gift, string title)
    {
        GameEvent.Obtain(gift.id, gift.count);
        UIPopupReward.Popup().SetTitle(title).Add(gift).Open(true, false);
        LogGoods(gift, obtained: true);
    }

    public void OnVipReward()
    {
        if (work.state != BuildingWorkAirlift.STATE.VIP_REWARD || !vip_reward.main.Active) return;
        int gift = vip_reward.reward_id;
        bool isBox = gift.Is(KZMType.Gacha);
        if (gift != 0 && !isBox) GameEvent.Obtain(gift, 1, UITools.GetPosition(vip_reward.reward_button));
        work.MoveState(BuildingWorkAirlift.STATE.VIP_LEAVING);
        work.Save(false);
        OnClose();
        if (isBox && GachaHelper.MakeListByItem(gift, 1) is [var drawn, ..]) Present(drawn, Localization.Get("1483 VIP gift"));
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }
}
