using System.Collections;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The airport: up to six boxes fly out, and each comes back with a reward. Most trips add a bonus.</summary>
public partial class BuildingWorkAirport2 : BuildingWorkAirlift
{
    public const int Chapter = 170001, OpeningStep = 7;
    const int Boxes = 6, FriendsPerBox = 10, BonusCycle = 30, BonusItemStarts = 100;
    const float LoadingSeconds = 1, LandingSeconds = 10;
    const long NeverExpires = -1;

    [Record]
    public class MODEL_AIRPLANE
    {
        /// <summary>Moves it along its way.</summary>
        public Animator dummy = null!;
        /// <summary>Turns its propeller.</summary>
        public Animator body = null!;
        public SceneObject cockpit = null!;

        public void Steer(bool start, bool back)
        {
            dummy.SetBool("start", start);
            dummy.SetBool("back", back);
        }
    }

    public MODEL_AIRPLANE model_airplane = new();

    public readonly ITEM bonus_reward = new();
    /// <summary>The places in the cycle of bonuses and in the table of their items.</summary>
    [Runtime] public int bonus_reward_index = -1, bonus_reward_item_index = -1;
    /// <summary>The popup has announced this arrival.</summary>
    [Runtime] public bool isRewardCheck;

    protected override bool IsIntroduced => HasReached(Chapter, OpeningStep);
    protected override TownStateID FirstFact => TownStateID.BUILDING_AIRPORT_CHECK;
    protected override int ReturnNotification => 2;
    protected override string BuffKey => "buffApplied";

    public override IEnumerable<GameSparksHelps.BASE> Helps =>
        (SceneTown.owner ? Service.airport : Service.current_help_data?.airport) is { } help ? [help] : [];

    protected override void AskForHelp(int index, ITEM goods, Action done) =>
        Service.AddAirportHelp(building, index, goods.id, goods.total, NeverExpires, done);

    /// <summary>Whether this trip or the next asks for the goods.</summary>
    public bool Contains(int id) => Array.Exists(boxs, box => box.recipe.id == id) || reserves.Contains(id);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        boxs = [.. Enumerable.Range(0, Boxes).Select(index => Math.Max(0, index - FullLoad + 1))
            .Select(extra => new BOX { open = extra == 0, open_cost = extra * FriendsPerBox, rank = extra })];
        bonus_reward_index = Dice.Range(0, BonusCycle);
        bonus_reward_item_index = Dice.Range(0, BonusItemStarts);
    }

    public override void Load()
    {
        base.Load();
        if (state == STATE.CLOSE)
        {
            SelectRecipe();
            SetState(STATE.READY);
            Save(false);
        }
        else SetState(state);
        initialize = true;
    }

    public override void Visit() => Visit(SOCIAL_AIRPORT_HELP);
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_airport5", this);

    public override void Save(IData stream)
    {
        base.Save(stream);
        // A trip without a bonus must not find that of an earlier one at the next start.
        if (bonus_reward.id > 0) stream.AddData("bonus_reward", bonus_reward.Write(new GameSparksData()));
        else stream.BaseData.Remove("bonus_reward");
        stream.AddNumber("bonus_reward_index", bonus_reward_index)
            .AddNumber("bonus_reward_item_index", bonus_reward_item_index);
    }

    protected override IData Write(BOX box, int index) => box.reward.Write(base.Write(box, index), "reward_");

    public override void Load(IData stream)
    {
        if (stream.GetData("bonus_reward") is { } bonus) bonus_reward.Read(bonus);
        bonus_reward_index = (stream.GetInt("bonus_reward_index") ?? bonus_reward_index) % BonusCycle;
        bonus_reward_item_index = stream.GetInt("bonus_reward_item_index") ?? bonus_reward_item_index;
        base.Load(stream);
    }

    protected override void Update()
    {
        if (!initialize || !SceneTown.owner || state != STATE.DELIVERY || Now < delivery_time) return;
        isRewardCheck = false;
        MoveState(STATE.REWARD);
        Save(false);
    }

    public override void MoveState(STATE next)
    {
        StopRoutines();
        state = next;
        switch (next)
        {
            case STATE.READY:
                GameEvent.Publish(AIRPORT_STATE_CHANGE_READY);
                StandReady();
                break;
            case STATE.DELIVERY:
                GameEvent.Publish(AIRPORT_STATE_CHANGE_DELIVERY);
                StartFlight();
                StartRoutine(TakeOff());
                break;
            case STATE.REWARD:
                GameEvent.Publish(AIRPORT_STATE_CHANGE_REWARD);
                StartRoutine(Land());
                break;
            case STATE.BONUS_REWARD:
                StandReady();
                break;
        }
        onMoveState?.Invoke();
    }

    void StandReady()
    {
        if (!ready_to_flight) PlayLines("out");
        ready_to_flight = true;
        model_airplane.body.Play("idle");
        ShowBoxes();
    }

    IEnumerator TakeOff()
    {
        ready_to_flight = false;
        PlayLines("in");
        ChangeState();
        yield return LoadingSeconds;
        model_airplane.Steer(start: true, back: false);
        model_airplane.body.Play("play");
    }

    IEnumerator Land()
    {
        model_airplane.dummy.Play("back");
        model_airplane.Steer(start: false, back: true);
        model_airplane.body.Play("play");
        UpdateBox();
        yield return LandingSeconds;
        StandReady();
    }

    public override void UpdateAnimator()
    {
        ready_to_flight = state is not (STATE.CLOSE or STATE.DELIVERY);
        model_airplane.Steer(start: false, back: false);
        model_airplane.dummy.Play(state == STATE.DELIVERY ? "off" : "idle");
        model_airplane.body.Play("idle");
        PlayLines(ready_to_flight ? "out_idle" : "in_idle");
    }
}
