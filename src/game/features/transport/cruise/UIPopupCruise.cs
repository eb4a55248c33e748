using System.Collections;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkCruise;

namespace TOWN;

/// <summary>
/// The cruise port's popup: the boxes with their tiers of rewards while the ship waits, else its voyage.
/// </summary>
public partial class UIPopupCruise : UIPopupBoxes<BuildingWorkCruise>
{
    const int Special = 2, BoxesOnTheLeft = 6;
    const float ShutterSeconds = .5f, MenuBeside = 200, MenuAbove = 50;
    /// <summary>Fish earn only this share of their tips.</summary>
    const float FishTipShare = .2f;

    /// <summary>
    /// The pages while the ship waits and while it travels, and the question before it leaves half empty.
    /// </summary>
    public SceneObject list = null!, move = null!, send = null!;
    /// <summary>It stands in a panel that clips it once it is rolled up.</summary>
    public Sprite shutter = null!;
    public UIWidgetEventEnd event_end = null!;
    /// <summary>The tiers beside the boxes, and those in the question.</summary>
    public UIRepeater tiers = null!, send_tiers = null!;
    public UIRepeater coming = null!;
    /// <summary>What marks a special voyage.</summary>
    public SceneObject[] special_bubbles = [];
    /// <summary>The buffs that raise the rewards.</summary>
    public UIBuffMark.CONFIG buff_marker_config = new();

    /// <summary>Who has been thanked since the popup opened.</summary>
    readonly HashSet<string> commented_helpers = [];

    protected override GameEvent.BEHAVIOUR HelpArrived => SOCIAL_CRUISE_HELP_ASSIST_MESSAGE;
    protected override GameEvent.BEHAVIOUR Filled => CRUISE_FILL;
    protected override GameEvent.BEHAVIOUR HelpedClanMate => CLAN_HELP_CRUISE;
    protected override string AssistKind => FirebaseChat.ASSIST_CRUISE;
    protected override string AlreadyHelped => "cruise.already_helped";
    protected override string SomebodyHasHelped => "358 Nothing is needed here now.";

    long Left => Math.Max(0, work.GetEndTime() - Now);
    bool MayAsk => work.help_count < work.GetHelpRequestableCount();

    protected override List<Item> Earnings(BuildingWorkBoxes.ITEM order)
    {
        int experience = BuffHelper.BonusExpInCruise(User.me, order.total * AssetHelper.GetEXP(order.id), Now);
        int gold = order.total * AssetHelper.GetCoin(order.id);
        List<Item> pay = [new(KZMType.Exp, experience), new(KZMType.Gold, gold)];
        if (GameDatabaseSearch.Recipe(order.id)?.GetBonusReward(SceneTown.map_id) is not { } bonus) return pay;
        int amount = order.total * bonus.count;
        if (bonus.id.IsCurrency(KZMType.Clover))
        {
            if (order.id / Category == Fish) amount = (int)(amount * FishTipShare);
            amount = BuffHelper.BonusTipInCruise(User.me, amount, Now);
        }
        return amount > 0 ? [.. pay, new(bonus.id, amount)] : pay;
    }

    protected override List<Item> Extras(SceneTownReward events) =>
        SceneTown.owner ? events.CruiseBoxFill() : events.CruiseHelpAssist();

    public void Open(BuildingWorkCruise work)
    {
        this.work = work;
        work.onStateChange = OpenSetting;
        commented_helpers.Clear();
        Widgets.SetText("txt_title", work.building.data!.name);
        shutter.Object.Active = false;
        Begin();
        OpenSetting();
        GameEvent.Publish(POPUP_CRUISE_OPEN, count: 1);
    }

    public void OpenSetting()
    {
        menu.Close();
        send.Active = false;
        list.Active = work.state == STATE.WAIT;
        move.Active = work.state == STATE.TRAVEL;
        foreach (var bubble in special_bubbles) bubble.Active = work.Data?.Type >= Special;
        if (move.Active)
        {
            PaintGoods(coming, work.boxs.Take(Kinds).Select(box => box.item.id));
            UIPopupRoot.Instance.Close("town_buy_product");
        }
        Refresh();
        UpdateTimer();
        if (!list.Active || !work.IsRefreshRecipe) return;
        work.SetRefreshRecipe(false, need_save: true);
        StartRoutine(Reveal());
    }

    IEnumerator Reveal()
    {
        yield return Roll(from: 0, to: shutter.Size.Y);
        shutter.Object.Active = false;
    }

    IEnumerator Roll(float from, float to)
    {
        shutter.Object.KillTweens();
        shutter.Object.Active = true;
        shutter.Object.Position = new(0, from, 0);
        shutter.Object.MoveLocalTo(new(0, to, 0), ShutterSeconds);
        yield return ShutterSeconds;
    }

    protected override void Refresh()
    {
        if (work.state != STATE.WAIT || work.Data is not { } voyage) return;
        foreach (var (index, cell) in recipes.Index())
        {
            cell.Active = index < voyage.box_count;
            Dress(cell.GetWidgetHelper(), voyage);
            BoxCell.Paint(cell, work.Order(index), work.HelpFor(index));
        }
        int calls = work.GetHelpRequestableCount();
        list.GetWidgetHelper().SetSlider("slider_help", Math.Min(1, MathUtility.Dive(work.help_count, calls)))
            .SetText("txt_value", $"{Localization.Get("488 Help")} {work.help_count}/{calls}")
            .SetActive("btn_send", SceneTown.owner);
        PaintTiers(tiers, voyage);
    }

    /// <summary>Each kind of voyage has boxes of its own.</summary>
    static UIWidgetHelper Dress(UIWidgetHelper box, CruiseData voyage) => box
        .SetAtlasImage("img_front", $"airport_ship{voyage.Type}0")
        .SetAtlasImage("img_bucket", $"airport_ship{voyage.Type}1")
        .SetAtlasImage("img_cap", $"airport_ship{voyage.Type}2");

    void PaintTiers(UIRepeater rows, CruiseData voyage)
    {
        int filled = work.GetClearCount();
        bool buffed = UIBuffMark.CanActive(buff_marker_config.buff_ids);
        rows.Show(voyage.reward_line.Zip(voyage.rewards), (row, tier) =>
        {
            var (needed, rewards) = tier;
            Dress(row, voyage).SetActive("img_cap", filled >= needed).SetActive("img_check", filled >= needed).SetActive("img_needed", filled < needed)
                .SetText("txt_needed", $"{filled}/{needed}").SetActive("wdg_buff_mark", buffed)
                .SetRewards("wdg_rewards", rewards.list.Select(Raised));
        });
    }

    protected override void UpdateTimer()
    {
        string left = StringUtility.toUtcTimeWatch(Left / TimeSpan.TicksPerSecond);
        if (work.state == STATE.WAIT) event_end.SetByEndTimeString(false, left, Localization.Get("836 Departs in"));
        else if (move.Active) PaintTrip(move, left, TimeControl.Instance.toCash(Left));
    }

    public void OnRecipeSelect(SceneObject box)
    {
        if (work.state != STATE.WAIT) return;
        int index = StringUtility.GetIndex(box.Name);
        var help = work.HelpFor(index);
        if (!SceneTown.owner && help == null) Say("701 Not possible in this town.");
        else if (!SceneTown.owner && help!.IsClear()) Say("358 Nothing is needed here now.");
        else if (Choose(index, view_help: MayAsk && help == null))
            menu.PlaceAt(box, index < BoxesOnTheLeft ? MenuBeside : -MenuBeside, MenuAbove);
    }

    public void OnRecipeTooltip(SceneObject icon) => Describe(work.Order(icon.SiblingIndex).id, icon);

    public void OnShowTooltip(SceneObject icon)
    {
        if (menu.Order is { } order) UIWidgetToolTip.Instance.ShowRecipe(order.id, icon);
    }

    protected override void FillRecipe(BuildingWorkBoxes.ITEM order)
    {
        // The lesson only talks about the boxes.
        if (!IsTutorial) base.FillRecipe(order);
    }

    public void OnHelp()
    {
        if (menu.Order == null) return;
        if (work.HelpFor(menu.Index) != null) Say("295 Already requested.");
        else if (!MayAsk) Say("864 A help request is already...");
        else work.OnHelpRequest(work.boxs[menu.Index], menu.Index, Asked);

        void Asked()
        {
            work.help_count++;
            menu.Close();
            Changed();
            Say("426 Waiting for a friend's help.");
        }
    }

    /// <summary>Somebody who has filled several boxes is written to once, for all of them.</summary>
    public void OnHelpCheck(SceneObject box)
    {
        if (!SceneTown.owner) Say("358 Nothing is needed here now.");
        else if (work.HelpFor(StringUtility.GetIndex(box.Name)) is not { } help) Say("435 This is not possible now.");
        else
        {
            var given = Item.Merge([.. work.Helps.Where(other => other.helper?.player_id == help.helper?.player_id)
                .Select(other => work.Order(other.help_index).Whole)]);
            Collect(help, work.Order(help.help_index).total, helper =>
            {
                if (commented_helpers.Add(helper.player_id)) UIPopupCommentForHelp.Thank(helper, given);
                else UIToast.Message(StringUtility.ComplexFormat(Localization.Get("714 {0} helped you."), helper.name));
            });
        }
    }

    public override void Esc()
    {
        if (send.Active) OnSendClose();
        else base.Esc();
    }

    public override void Close()
    {
        shutter.Object.KillTweens();
        if (work != null) work.onStateChange = null;
        base.Close();
    }
}
