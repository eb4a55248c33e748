using System.Collections;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The tip store's first page: three reels, and a table of lines that pay a multiple of the price.</summary>
public class UIPopupSlotMachine : Component
{
    /// <summary>The outcomes up to this one are the great prizes.</summary>
    const int LastTopPrize = 3;
    const float AutoPause = .4f;

    public UIPopupCloverStore store = null!;
    public SlotCabinet cabinet = null!;
    public UIRepeater lines = null!;
    /// <summary>Seconds before each reel stops.</summary>
    public float[] wait = [2, 1, 1];
    public float Rotate_power = 100;
    public int[] recipe_ids = [30003, 32011, 32010, 31015, 32013, 33016, 30001, 33006];
    /// <summary>Every play wins the third line.</summary>
    public bool isTutorial;

    public readonly ReactiveProperty<bool> isPlaying = new();

    PayTable rule = null!;
    List<List<int>> datas = [];
    bool isFree, auto_play;
    Routine? _autoPlay;

    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    protected override void Awake() => RandomUtility.SetSeed((ulong)Time.LocalNow.Ticks);

    protected override void OnDisable() => isPlaying.Value = auto_play = false;

    public void Open()
    {
        isFree = false;
        var rows = GameDatabase.Instance.slotmachines;
        rule = new(rows, recipe_ids);
        lines.Show(rows.Index(), FillLine);
        datas = [.. cabinet.reels.Select(_ => rule.MakeStrip())];
        foreach (var (reel, strip) in cabinet.reels.Zip(datas))
        {
            reel.Show(strip, (cell, id) => cell.SetAtlasImage("img_icon", AssetHelper.GetResource(id)));
            reel.Position = 1;
        }
        ShowCost(pay: SceneTown.free_object == 0);
        SetAutoPlay(false);
    }

    public void Close() => Object.Active = false;

    static void FillLine(UIWidgetHelper line, (int Index, SlotMachineData Row) entry)
    {
        line.Name = $"{entry.Index}";
        line.SetText("txt_multiple", entry.Row.multiple < 1 ? Localization.Get("23 Free") : $"x {entry.Row.multiple}")
            .SetActive("img_won", false);
        for (int reel = 0; reel < PayTable.Reels; reel++)
            line.SetAtlasImage("img_icon_", reel, reel < entry.Row.id.Count
                ? AssetHelper.GetResource(entry.Row.id[reel]) : "slot_any");
    }

    void ShowCost(bool pay) => Widgets.SetPrice("btn_play", KZMType.Clover, pay ? store.currency.use_value : 0);

    public void OnPlay()
    {
        if (isPlaying.Value) return;
        var play = PayAndDraw(free: SceneTown.free_object != 0);
        if (play is var (outcome, stops)) StartRoutine(Spin(outcome, stops));
    }

    public void OnAutoPlay()
    {
        SetAutoPlay(!auto_play);
        if (auto_play && _autoPlay is null or { Ended: true }) _autoPlay = StartRoutine(AutoPlay());
    }

    public void SetAutoPlay(bool on)
    {
        auto_play = on;
        Widgets.SetText("txt_auto", Localization.Get(on ? "slots.stop" : "slots.auto"));
    }

    IEnumerator AutoPlay()
    {
        while (auto_play)
        {
            if (isPlaying.Value)
            {
                yield return null;
                continue;
            }
            var play = PayAndDraw(free: false);
            if (play is not var (outcome, stops)) break;
            yield return Spin(outcome, stops);
            if (outcome is > 0 and <= LastTopPrize) break;
            yield return AutoPause;
        }
        SetAutoPlay(false);
    }

    /// <summary>Takes the price and decides the play; null when there is none.</summary>
    (int Outcome, List<int> Stops)? PayAndDraw(bool free)
    {
        free |= isFree;
        if (!free && User.me.info.Clover < store.currency.use_value)
        {
            UIToast.Message(Localization.Get("847 Not enough tips."));
            return null;
        }
        int outcome = isTutorial ? LastTopPrize : rule.GetRewardValue(RandomUtility.GetValue(0, 1));
        if (rule.GetStopPosition(datas, outcome) is not { } stops)
        {
            Log.Error($"The reels of the fruit machine cannot show the outcome {outcome}.");
            UIToast.Message(Localization.Get("slots.jammed"));
            return null;
        }
        isFree = false;
        if (!free) store.currency.use();
        GameEvent.Publish(GameEvent.BEHAVIOUR.SLOTMACHINE_START, count: 1);
        return (outcome, stops);
    }

    IEnumerator Spin(int outcome, List<int> stops)
    {
        isPlaying.Value = true;
        int multiple = rule.GetRewardMultiple(outcome);
        // Booked now and shown later, so that quitting meanwhile loses nothing.
        if (multiple > 0) store.currency.success(multiple);
        store.currency.MoveHide();
        MarkLine(0);
        yield return cabinet.Spin(Rotate_power, PayTable.Round, stops, wait);
        if (multiple != PayTable.NoWin) Celebrate(outcome, multiple);
        isPlaying.Value = false;
        SceneTown.free_object = 0;
        ShowCost(pay: !isFree);
    }

    void Celebrate(int outcome, int multiple)
    {
        int tips = multiple * store.currency.use_value;
        isFree = multiple == 0;
        UIToast.Instance.ignore_time_wait = true;
        UIToast.Message(isFree
            ? Localization.Get("slots.free_spin") : Localization.Format("slots.won", tips, multiple));
        if (!isFree) store.currency.move(cabinet.Object.WorldPosition, tips);
        store.currency.Update();
        cabinet.Celebrate(big: outcome <= LastTopPrize);
        MarkLine(outcome);
    }

    void MarkLine(int outcome)
    {
        foreach (var (line, row) in lines.Object.Children.Zip(GameDatabase.Instance.slotmachines))
            line.GetWidgetHelper().SetActive("img_won", row.index == outcome);
    }
}

/// <summary>Three reels behind glass, with a lever and lights (the template Cabinet).</summary>
public class SlotCabinet : Component
{
    const float PullSeconds = .15f, TickSeconds = .09f;

    public Reel[] reels = [];
    public SceneObject lever = null!, lights = null!;
    public Cheer cheer = null!;

    /// <summary>Turns all reels, and stops each at its place after its wait.</summary>
    public IEnumerator Spin(float speed, int round, IReadOnlyList<int> stops, IReadOnlyList<float> waits)
    {
        SoundManager2.Instance.Play("slot_pull");
        lever.ScaleTo(new System.Numerics.Vector3(1, -.7f, 1), PullSeconds).Loops(2, backAndForth: true);
        lights.Active = true;
        foreach (var reel in reels) reel.Turn(speed, round);
        for (int i = 0; i < reels.Length; i++)
        {
            for (double end = Time.Now + waits[i]; Time.Now < end;)
            {
                SoundManager2.Instance.Play("reel_tick");
                yield return Math.Min(TickSeconds, end - Time.Now);
            }
            reels[i].StopAt(stops[i]);
        }
        lights.Active = false;
    }

    public void Celebrate(bool big)
    {
        SoundManager2.Instance.Play(big ? "win_big" : "win_small");
        cheer.Play();
    }

    protected override void OnDisable() => lights.Active = false;
}
