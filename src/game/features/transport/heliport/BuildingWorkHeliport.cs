using System.Collections;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The heliport: three boxes fly out, and the helicopter comes back with a VIP who has wishes of their own.
/// </summary>
public partial class BuildingWorkHeliport : BuildingWorkAirlift
{
    const int FlightSeconds = 6 * 60 * 60;

    /// <summary>Its motions are "enter", "idle", "exit" and "off".</summary>
    public Animator model_airplane = null!;

    /// <summary>When the week of visits ends, in epoch seconds.</summary>
    [Runtime] public long refresh_time;
    /// <summary>The helicopter has flown, and a guest has left, at least once.</summary>
    [Runtime] public bool once_delivery, once_vip_alive;
    /// <summary>The next selection is meant for the guest, not for the building.</summary>
    [Runtime] public bool npc_selected;

    protected override TownStateID FirstFact => TownStateID.BUILDING_HELIPORT_CHECK;
    protected override int ReturnNotification => 4;
    protected override string BuffKey => "buff_applied";

    public override IEnumerable<GameSparksHelps.BASE> Helps =>
        (SceneTown.owner ? Service.heliport : Service.current_help_data?.heliport) is { } help ? [help] : [];

    protected override void AskForHelp(int index, ITEM goods, Action done) =>
        Service.AddHeliportHelp(building, index, goods.id, goods.total, done);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        boxs = [.. Enumerable.Range(0, FullLoad).Select(_ => new BOX { open = true })];
        guest.bounding_box.Enabled = false;
        b.bounce_on_select = false;
    }

    public override void Load()
    {
        base.Load();
        GameEvent.onStorageUpdate.Subscribe(_ => RefreshBubble()).AddTo(this);
        if (state is STATE.CLOSE or STATE.VIP_LEAVING)
        {
            SelectRecipe();
            SetState(STATE.READY);
            Save(false);
        }
        else SetState(state);
        UpdateGuestRecipeTime();
        NeedRefresh();
        initialize = true;
    }

    public override void Visit() => Visit(SOCIAL_HELIPORT_HELP);

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddNumber("refresh_time", refresh_time).AddNumber("guest_id", guest.id)
            .AddBoolean("once_delivery", once_delivery).AddBoolean("once_vip_alive", once_vip_alive)
            .AddData("guest", guest.Write());
    }

    public override void Load(IData stream)
    {
        refresh_time = stream.GetLong("refresh_time") ?? 0;
        once_delivery = stream.GetBoolean("once_delivery") ?? false;
        once_vip_alive = stream.GetBoolean("once_vip_alive") ?? false;
        if (stream.GetData("guest") is { } record) guest.Read(record);
        base.Load(stream);
    }

    public override void SelectRecipe()
    {
        if (!SceneTown.owner || Tables.heliport.FindLast(row => row.rank <= Level) is not { } row) return;
        var flags = new Bits(row.attributes);
        var candidates = OrderDraw.Goods(0, Level).FindAll(goods => goods.attribute.Contains(flags));
        foreach (var (index, box) in boxs.Index())
        {
            var goods = OrderDraw.Pick(candidates);
            box.recipe.Set(goods?.id ?? Coconut, OrderDraw.Between(row.count.min, row.count.max));
            if (goods == null) continue;
            reserves[index] = goods.id;
            candidates.Remove(goods);
        }
        delivery_duration = FlightSeconds;
        guest.Draw(Level);
        NoteNewOrder();
    }

    protected override void Update()
    {
        if (initialize) UpdateState();
    }

    void UpdateState()
    {
        if (state == STATE.VIP_COMING && Time.Now >= vip_coming_time) Advance(STATE.VIP_ARRIVAL);
        else if (!SceneTown.owner) return;
        else if (state == STATE.DELIVERY && Now >= delivery_time)
        {
            bool welcome = guest.welcome_recipe > 0;
            // The popup has no page for a guest who is still in the air.
            if (welcome && SceneTown.objectSelected.Value == building) SceneTown.BuildingLandUnselect();
            Advance(welcome ? STATE.VIP_COMING : STATE.VIP_READY);
        }
        else if (state == STATE.VIP_LEAVING && Now >= delivery_time) Advance(STATE.READY);
        else if (IsVipStaying && vip_guest != null)
        {
            if (SceneTown.done) vip_guest.DoUpdate();
            UpdateGuestRecipeTime();
        }
    }

    void Advance(STATE next)
    {
        MoveState(next);
        Save(false);
    }

    public override void SetState(STATE loaded)
    {
        RemoveVipBubble();
        state = loaded;
        if (loaded <= STATE.READY) guest.id = 0;
        if (loaded == STATE.DELIVERY) once_delivery = true;
        RestoreVip();
        base.SetState(loaded);
    }

    public override void MoveState(STATE next)
    {
        StopRoutines();
        RemoveVipBubble();
        var before = state;
        state = next;
        if (next <= STATE.READY) guest.id = 0;
        switch (next)
        {
            case STATE.READY when before is STATE.REWARD or STATE.BONUS_REWARD:
                ready_to_flight = true;
                ChangeState();
                if (once_delivery) StartRoutine(Land());
                else model_airplane.Play("idle");
                break;
            case STATE.READY:
                SelectRecipe();
                UpdateBox();
                StartRoutine(Land());
                break;
            case STATE.DELIVERY:
                once_delivery = true;
                StartFlight();
                TakeOff();
                break;
            case STATE.REWARD:
                UpdateBox();
                StartRoutine(Land());
                break;
            case STATE.BONUS_REWARD:
                UpdateBox();
                break;
            default:
                MoveVip();
                break;
        }
        onMoveState?.Invoke();
        GameEvent.Publish(HELIPORT_STATE_CHANGE, count: 1);
    }

    IEnumerator Land()
    {
        model_airplane.Play("enter");
        yield return null;
        yield return model_airplane.State.Length;
        ready_to_flight = true;
        if (state < STATE.VIP_COMING) PlayLines("out");
        ChangeState();
    }

    void TakeOff()
    {
        model_airplane.Play("exit");
        ready_to_flight = false;
        if (state == STATE.DELIVERY) PlayLines("in");
        ChangeState();
    }

    public override void UpdateAnimator()
    {
        model_airplane.Play(state switch
        {
            STATE.READY when once_delivery => "enter",
            STATE.REWARD or STATE.BONUS_REWARD => "enter",
            // In a friend's town the guest stands on the pad already.
            STATE.VIP_COMING when SceneTown.owner => "enter",
            STATE.DELIVERY => "off",
            STATE.VIP_LEAVING => "exit",
            _ => "idle",
        });
        if (state is STATE.CLOSE or STATE.DELIVERY or STATE.VIP_WAITING or STATE.VIP_REWARD) ready_to_flight = false;
        else if (state <= STATE.VIP_COMING) ready_to_flight = true;
        PlayLines(state is STATE.READY or STATE.REWARD or STATE.BONUS_REWARD ? "out_idle" : "in_idle");
    }

    public override void UpdateBox()
    {
        base.UpdateBox();
        if (IsVipStaying) RefreshBubble();
    }

    public override void Select()
    {
        base.Select();
        if (!SceneTown.owner) return;
        if (npc_selected && vip_guest != null) SceneTown.Instance.Focus(vip_guest);
        npc_selected = false;
        if (state == STATE.VIP_LEAVING) UIToast.Message(Localization.Get("1410 The VIP is leaving."));
        if (state == STATE.VIP_COMING) UIToast.Message(Localization.Get("1406 The helicopter is on its way."));
        bool answers = state switch
        {
            STATE.VIP_LEAVING or STATE.VIP_COMING or STATE.VIP_WAITING => false,
            STATE.VIP_READY => vip_guest != null,
            STATE.VIP_ARRIVAL => vip_guest != null && SceneTownWidget.Instance.Contains(vip_guest.Object),
            _ => true,
        };
        if (!answers) SceneTown.BuildingLandUnselect();
    }

    public override SceneObject? OpenPopup()
    {
        if (state == STATE.VIP_ARRIVAL && Time.Now >= guest.touch_ignore_time) OpenVipWelcomRecipePopup();
        return state is STATE.VIP_COMING or STATE.VIP_ARRIVAL ? null : UIPopupRoot.Instance.Open("town_heliport", this);
    }

    /// <summary>Seconds until the week of visits ends.</summary>
    public int GetLeftTime() => (int)(refresh_time - SyncTimeControl.Calendar.EpochSeconds);

    public bool NeedRefresh()
    {
        long next = GetRefreshTime();
        // A later one was set while the date stood ahead.
        if (GetLeftTime() > 0 && refresh_time <= next) return false;
        refresh_time = next;
        return true;
    }

    public static long GetRefreshTime() => MondayAfter(SyncTimeControl.Calendar.EpochSeconds, Time.Zone.BaseUtcOffset);

    const int Week = 7;

    /// <summary>The local midnight that ends the coming Sunday; on a Sunday that is the next one.</summary>
    public static long MondayAfter(long epoch, TimeSpan zone)
    {
        var today = DateTimeOffset.FromUnixTimeSeconds(epoch).ToOffset(zone).Date;
        return new DateTimeOffset(today.AddDays(Week - (int)today.DayOfWeek + 1), zone).ToUnixTimeSeconds();
    }
}
