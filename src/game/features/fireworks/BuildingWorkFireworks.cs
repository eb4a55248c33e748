using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The fireworks tower. It shows the player's buffs as rockets in their colours.</summary>
public class BuildingWorkFireworks : BuildingWorkFeature
{
    public const string NOTICE_VIEW_TIME_KEY = "FIREWORK_NOTICE_VIEW_TIME";
    public const long NOTICE_VIEW_COOLTIME = 12 * TimeControl.echoTickPerHour;
    public const int MostBuffs = 3;
    const int EndOfBuffsPush = 16, OpeningRockets = 7;

    /// <summary>What the rockets do while no show is on.</summary>
    public Timeline? idle;
    public PARTICLE red = new(), green = new(), blue = new();
    /// <summary>Between two rockets of a running show.</summary>
    public float pause = 2.4f;

    readonly Subject<bool> onUpdateState = new();
    List<PARTICLE> actives = [];
    int FIREWORK_ENABLE;

    /// <summary>The colours of one kind of firework.</summary>
    [Record]
    public class PARTICLE
    {
        public int id;
        public Color[] colors = [];
    }

    public bool NeedToShowNotice => PlayerPrefsEx.GetLong(NOTICE_VIEW_TIME_KEY) + NOTICE_VIEW_COOLTIME < SyncTimeControl.Instance.Epoch;

    public static bool IsViewable(int _buff_id) => BuffHelper.Find(_buff_id) is { view: true };

    public override void Load()
    {
        base.Load();
        FIREWORK_ENABLE = TownState.Instance.GetHandle(TownStateID.FIREWORK_ENABLE);
        onUpdateState.Bursts(300).Subscribe(_ => Refresh()).AddTo(this);
        GameEvent.Receive(GOODS_OBTAIN, GOODS_USE, BUFF_ACTIVE, BUFF_DEACTIVE, BUFF_UPDATE, RANK_UP).Subscribe(_ => onUpdateState.OnNext(true)).AddTo(this);
        // The wheel starts and stops buffs, too.
        GameEvent.onBuffChange.Subscribe(_ => UpdateParticle()).AddTo(this);
        Idle();
        onUpdateState.OnNext(true);
        UpdateParticle();
        building.Carry(new ECS.BuildingWorkFireworks(building as Building, this));
    }

    public override void Visit()
    {
        base.Visit();
        Idle();
    }

    void Idle() => Observable.Interval(TimeSpan.FromSeconds(1))
        .Where(_ => idle != null && !idle.Playing && (!SceneTown.owner || actives.Count == 0)).Subscribe(_ => idle!.Play()).AddTo(this);

    public override SceneObject? OpenPopup()
    {
        if (HasCompletedWork()) return Announce();
        if (NeedToShowNotice) PlayerPrefsEx.SetLong(NOTICE_VIEW_TIME_KEY, SyncTimeControl.Instance.Epoch);
        Refresh();
        return UIPopupRoot.Instance.Open("town_firework_buff", this);
    }

    void Refresh()
    {
        UpdateBuff(false);
        ChangeState();
        CheckBadge();
    }

    public void UpdateBuff(bool change_state)
    {
        if (SceneTownBuffEnd.EndBuffs() && change_state) Refresh();
    }

    public void UpdateParticle()
    {
        var fireworks = BuffHelper.GetActivedBuffList().ConvertAll(buff => BuffHelper.FindShopDataWithBuffId(buff.id)?.cost.id);
        actives = [.. new[] { red, green, blue }.Where(kind => fireworks.Contains(kind.id))];
        BeginShow(0);
    }

    /// <summary>A show opens with a volley.</summary>
    public void BeginParticle() => BeginShow(OpeningRockets);

    void BeginShow(int volley)
    {
        StopRoutines();
        if (actives.Count > 0) StartRoutine(Show(volley));
    }

    // Places follow from the count, so that a show takes nothing from the game's dice.
    IEnumerator Show(int volley)
    {
        for (int count = 0; ; count++)
        {
            var rocket = Particles.Make("fireworks", Object).Object;
            rocket.Position = Vector3.UnitY * 2;
            rocket.Angles = new(count % 3 * 16, count * 137, 0);
            foreach (var part in (ReadOnlySpan<string>)["burst", "gleam"])
                rocket.Find(part)!.Get<Particles>()!.Colors = actives[count % actives.Count].colors;
            // Their light on the ground adds up: that of a whole volley would leave nothing but white there.
            if (count < volley) rocket.Find("gleam")!.Active = count % 3 == 0;
            rocket.Destroy(3);
            if (count < volley) SoundManager2.Instance.Play("pop_4");
            yield return count < volley ? .25f : pause;
        }
    }

    public void ChangeState() => TownState.Instance.SetValue(FIREWORK_ENABLE,
        !HasCompletedWork() && BuffHelper.GetActivedBuffList().Count < MostBuffs && NeedToShowNotice && UIPopupFireworks.Offers().Exists(CanPay));

    static bool CanPay(FireworksShopItem offer) => AssetHelper.HaveItem([UIPopupFireworks.PriceOf(offer)]);

    public void CheckBadge()
    {
        if (!TownState.Instance.GetValue(FIREWORK_ENABLE)) SceneTownWidget.Instance.Remove(Object);
        else SceneTownWidget.Instance.Add("fireworks_notice", Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    public override void SetNotification(IData record) => SetNotification();

    public override void SetNotification()
    {
        var running = User.me.buff.active;
        if (running.Count > 0) Remind(EndOfBuffsPush, running.Max(buff => buff.time) + TimeSpan.TicksPerHour);
    }
}
