using System.Numerics;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The guest's stay: from the pad through the town and back, and the bubble over their head.
public partial class BuildingWorkHeliport
{
    const float LandingSeconds = 9, WelcomeSeconds = 1.1f;
    /// <summary>How high the pad is over the ground, and how far the guest may have to step to reach a way.</summary>
    const float PadHeight = .18f, WayReach = 6;
    const int WelcomeLines = 7;

    static readonly Vector3 Pad = new(90, 1.75f, 9.77f);

    public GUEST guest = new();

    [Runtime] public NPCGuestVIP? vip_guest;
    /// <summary>When the guest steps out, on the frames' clock.</summary>
    [Runtime] public double vip_coming_time;

    bool IsVipStaying => state is STATE.VIP_READY or STATE.VIP_WAITING;

    public static GuestData SelectGuest() => Tables.guests_vip.GetRandom()!;

    /// <summary>One of the things that VIPs say on an occasion.</summary>
    public static string VipLine(int occasion) =>
        Tables.guest_etc_scripts.Find(row => row.id == occasion)?.scripts.GetRandom() ?? "";

    void MoveVip()
    {
        switch (state)
        {
            case STATE.VIP_COMING:
                vip_coming_time = Time.Now + LandingSeconds;
                StartRoutine(Land());
                break;
            case STATE.VIP_ARRIVAL:
                AwaitWelcome();
                break;
            case STATE.VIP_READY:
                guest.BeginLines(0);
                // A guest who needs no welcome is not seen to land, but the helicopter is back all the same.
                model_airplane.Play("idle");
                Stay(enter: true);
                break;
            case STATE.VIP_REWARD:
                AwaitFarewell();
                break;
            case STATE.VIP_LEAVING:
                Leave();
                break;
        }
    }

    void RestoreVip()
    {
        if (state == STATE.VIP_COMING) vip_coming_time = Time.Now + LandingSeconds;
        else if (state == STATE.VIP_ARRIVAL) AwaitWelcome();
        else if (IsVipStaying) Stay(enter: false);
        else if (state == STATE.VIP_REWARD) AwaitFarewell();
    }

    NPCGuestVIP MakeVip(Vector3 place)
    {
        if (guest.id < 1) guest.id = SelectGuest().id;
        var vip = guest.model.Copy(SceneTown.Instance.guest.Object, active: true).Get<NPCGuestVIP>()!;
        vip.Object.WorldPosition = place;
        if (SceneTown.owner) vip.ID = Archive.Instance.GuestAddInstanceID();
        vip.Init(guest.id);
        vip.select_event = new(() =>
        {
            SceneTown.BuildingLandUnselect();
            SelectBuilding();
        });
        return vip;
    }

    NPCGuestVIP PutOnPad()
    {
        if (vip_guest == null) vip_guest = MakeVip(Pad);
        LeaveSeat(vip_guest);
        vip_guest.ResetCloth();
        vip_guest.SetState(null);
        vip_guest.movement.Enable = false;
        vip_guest.Object.KillTweens();
        vip_guest.animator.Play("service_ready");
        vip_guest.Object.WorldPosition = Pad + Vector3.UnitY * PadHeight;
        vip_guest.Object.Forward = SceneTown.Instance.camera.GetCameraDirection();
        guest.bounding_box.Enabled = true;
        return vip_guest;
    }

    static void LeaveSeat(NPCGuest vip)
    {
        // One that is held for a guest on the way there has to be given up, too.
        if (vip.Current is NPCFSMStateGoto way && way.work != null) way.work.Exit(vip, way.slot);
        if (!vip.HasValue(GuestKey.Building) || !vip.HasValue(GuestKey.Slot)) return;
        var place = SceneTown.Instance.FindBuilding(StringUtility.GetLongID(vip.GetValue(GuestKey.Building)));
        if (place != null && place.goWork is BuildingWorkServiceBase service)
            service.Exit(vip, StringUtility.GetID(vip.GetValue(GuestKey.Slot)));
    }

    void AwaitWelcome()
    {
        var vip = PutOnPad();
        if (SceneTown.owner) ShowBubble("npc_service_request", vip.ui, OpenVipWelcomRecipePopup);
    }

    void Stay(bool enter)
    {
        SetVipQuest(enter);
        ShowBubble("vip_guest_request", vip_guest!.accessory.GetTransform(NPCItem.PART.HEAD), SelectBuilding);
    }

    /// <summary>
    /// Lets the guest walk off, or stand about; one who is not there yet appears somewhere in the town.
    /// </summary>
    public void SetVipQuest(bool enter)
    {
        if (vip_guest == null) vip_guest = MakeVip(GuestHelper.Somewhere());
        vip_guest.movement.Warp(vip_guest.Object.WorldPosition, WayReach);
        vip_guest.SetState(NPCFSMStateFactory.Create(enter ? NPCFSMStateType.MOVE : NPCFSMStateType.IDLE));
    }

    void AwaitFarewell()
    {
        var vip = PutOnPad();
        var bubble = SceneTownWidget.Instance.Add("building_reward", vip.Object, vip.ui, _ => SelectBuilding());
        if (bubble is NPCWidgetReward gift) gift.Set(0);
    }

    void Leave()
    {
        GameEvent.Publish(HELIPORT_VIP_COMPLETE, count: 1);
        GameEvent.Publish(GUEST_QUEST, building.ID, 1);
        once_vip_alive = true;
        delivery_time = SyncTimeControl.Instance.AddSecond(TownGlobalSetting.Instance.heliport.vip_leaving_seconds);
        if (vip_guest != null) vip_guest.Object.Destroy();
        vip_guest = null;
        guest.bounding_box.Enabled = false;
        TakeOff();
    }

    void ShowBubble(string name, SceneObject? pivot, Action onClick)
    {
        guest.welcom_recipe_widget =
            SceneTownWidget.Instance.Add(name, vip_guest!.Object, pivot, _ => onClick()) as NPCOrderWidget;
        RefreshBubble();
    }

    void RemoveVipBubble()
    {
        if (vip_guest != null) SceneTownWidget.Instance.Remove(vip_guest.Object);
        guest.welcom_recipe_widget = null;
    }

    void RefreshBubble()
    {
        if (state == STATE.VIP_ARRIVAL) guest.RefreshWelcomRecipe();
        else if (IsVipStaying) guest.RefreshRecipeRecipe();
    }

    /// <summary>Lets one line fail whose time is over; with the last the stay ends.</summary>
    public void UpdateGuestRecipeTime()
    {
        if (!IsVipStaying) return;
        for (int i = 0; i < guest.recipes.Count; i++)
        {
            if (guest.recipes[i].state != GUEST.STATE.WAIT || Now < guest.GetEndTime(i)) continue;
            guest.recipes[i].state = GUEST.STATE.FAIL;
            if (i == guest.recipes.Count - 1) MoveState(STATE.VIP_REWARD);
            Save(false);
            ShowBoxes();
            return;
        }
    }

    /// <summary>The guest waits for the welcome for as long as the player likes; then the wishes run.</summary>
    public void OpenVipWelcomRecipePopup() => UIPopupRoot.Activate<UIPopupNpcOrder>("town_npc_order")!.Clear()
        .SetDesc($"{VipLine(WelcomeLines)}\n{Localization.Format("heliport.then", guest.wait_hour)}")
        .AddRecipe(guest.welcome_recipe, 1).CallbackOk(Welcome).Open();

    void Welcome()
    {
        guest.touch_ignore_time = Time.Now + WelcomeSeconds;
        var experience = new Item(KZMType.Exp, AssetHelper.GetEXP(guest.welcome_recipe));
        GameEvent.Obtain(experience.id, experience.count);
        RemoveVipBubble();
        // The thanks only show it: nobody is asked for the welcome twice because the game ended meanwhile.
        state = STATE.VIP_READY;
        guest.BeginLines(0);
        Save(false);
        var thanks = (NPCServiceStart)SceneTownWidget.Instance.Add("service_request_complete")!;
        thanks.pivot = vip_guest!.ui;
        thanks.Follow();
        thanks.Clear().AddList([experience]).SetPoint(vip_guest.ui).SetComplete(Settle).Play();

        void Settle()
        {
            guest.touch_ignore_time = 0;
            // The machine may have slept through the whole stay meanwhile.
            if (state == STATE.VIP_READY) Advance(STATE.VIP_READY);
        }
    }
}
