using System.Collections;
using AzureClient;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The prize machine: three alike win what they show, and a fourth reel tells how many. It is a page of the tip store.
/// </summary>
public class UIPopupSlotMachine2 : UIPopupBase
{
    public const int Price = 3;
    const int Tips = (int)KZMType.Clover, TutorialCount = 10, Shuffles = 30, MostTries = 1000;
    const float WinsAbove = .5f, Breath = .2f;

    public UIPopupCloverStore store = null!;
    public SlotCabinet cabinet = null!;
    /// <summary>The window of the fourth reel, and that reel.</summary>
    public SceneObject multiple = null!;
    public Reel counts = null!;

    public readonly ReactiveProperty<bool> isPlaying = new();

    readonly Winnings _winnings = new();
    /// <summary>What is on each reel, and the player level that it was made for.</summary>
    List<List<int>> rewards = [];
    int level;

    static TownGlobalSetting.TIPGAME Setting => TownGlobalSetting.Instance.tip_game;

    public static List<int> PrizesAt(int level) =>
    [
        .. GameDatabase.Instance.recipes.Where(recipe => recipe.player_rank <= level && recipe.view)
            .Select(recipe => recipe.id),
        .. Setting.currencies.Concat(Setting.materials).Where(id => id > 0),
    ];

    /// <summary>The counts in which a prize comes, and their weights.</summary>
    public static (List<int> Counts, List<int> Percents) CountsOf(int id) =>
        (KZMType)IDHelper.GetType(id) is KZMType.Recipe or KZMType.Material
            ? (Setting.default_counts, Setting.default_percents) : (Setting.currency_counts, Setting.currency_percents);

    public void Open()
    {
        multiple.Active = false;
        if (level != User.me.info.Rank) MakeReels();
        foreach (var (reel, ring) in cabinet.reels.Zip(rewards))
            reel.ShowRing(ring, (cell, id) => cell.SetAtlasImage("img_icon", AssetHelper.GetResource(id)));
        Widgets.SetText("txt_goods_counts", Row(Setting.default_counts)).SetText("txt_currency_counts", Row(Setting.currency_counts));
        ButtonSetting();
        Begin();
        GameEvent.Publish(POPUP_TIP_GAME_OPEN, count: 1);
    }

    static string Row(List<int> counts) => string.Join("  ", counts.Select(count => Figures.Count(count)));

    void MakeReels()
    {
        level = User.me.info.Rank;
        var pool = PrizesAt(level);
        rewards = [];
        foreach (var _ in cabinet.reels)
        {
            for (int i = 0; i < Shuffles; i++) pool.Swap(Dice.Range(0, pool.Count), Dice.Range(0, pool.Count));
            rewards.Add([.. pool]);
        }
    }

    public void Close() => End(true);
    public void OnClose() => store.OnClose();
    public override void Esc() => store.Esc();

    protected override void OnDisable()
    {
        isPlaying.Value = false;
        _winnings.Settle();
    }

    void ButtonSetting() => Widgets.SetActive("wdg_light", IsTutorial || AssetHelper.GetCount(Tips) >= Price)
        .SetPrice("btn_prize", Tips, IsTutorial ? 0 : Price);

    public void OnPlayCurrency()
    {
        if (isPlaying.Value || !IsTutorial && !AssetHelper.CheckCurrency(Tips, Price)) return;
        bool wins = Dice.Value > WinsAbove || IsTutorial;
        if (Symbols(wins) is not { } shown)
        {
            Log.Error("The prize machine has too few prizes to show its outcome.");
            UIToast.Message(Localization.Get("slots.jammed"));
            return;
        }
        if (!IsTutorial) GameEvent.Use(Tips, Price);
        store.currency.Update();
        ButtonSetting();
        GameEvent.Publish(SLOTMACHINE_START, count: 1);
        StartRoutine(Spin(shown, wins));
        if (!wins) return;
        User.me.info.AddScore(1);
        new LogEventRequest_MINIGAME_SLOT_EVENT().Set_SCORE(User.me.info.GameScore).Send(null);
    }

    /// <summary>Three alike for a win, any others for a loss; null when the reels cannot show that.</summary>
    List<int>? Symbols(bool wins)
    {
        if (wins) return GetItem() is > 0 and var prize ? [prize, prize, prize] : null;
        return Enumerable.Range(0, MostTries).Select(_ => (List<int>)[GetItem(), GetItem(), GetItem()])
            .FirstOrDefault(shown => shown.Distinct().Count() > 1);
    }

    int GetItem() => IsTutorial ? rewards[0].Find(id => id == Tips) : rewards[0].GetRandom();

    IEnumerator Spin(List<int> shown, bool wins)
    {
        isPlaying.Value = true;
        var (offered, percents) = CountsOf(shown[0]);
        int count = wins ? SelectCount(offered, percents) : 0;
        if (count > 0) _winnings.Book(shown[0], count);
        var times = Setting.rotation_time;
        yield return cabinet.Spin(Setting.rotate_power, rewards[0].Count,
            [.. shown.Zip(rewards, (id, ring) => ring.IndexOf(id) + 1)],
            [times[0], times[1], shown[0] != shown[1] ? Setting.ignore_three_time : times[2]]);
        yield return Breath;
        if (wins) yield return Multiply(shown[0], offered, count);
        isPlaying.Value = false;
    }

    static int SelectCount(List<int> offered, List<int> percents)
    {
        if (IsTutorial) return TutorialCount;
        return percents.Exists(weight => weight > 0) ? offered[Weights.Draw(percents)] : 0;
    }

    IEnumerator Multiply(int prize, List<int> offered, int count)
    {
        SoundManager2.Instance.Play("win_small");
        multiple.Active = true;
        Widgets.SetAtlasImage("img_prize", AssetHelper.GetResource(prize));
        counts.ShowRing(offered, (cell, one) => cell.SetText("txt_count", Figures.Count(one)));
        yield return Breath;
        counts.Turn(Setting.multiple_rotate_power, offered.Count);
        yield return Setting.multiple_rotation_time;
        counts.StopAt(Math.Max(0, offered.IndexOf(count)) + 1);
        yield return Setting.multiple_close_time;
        if (count > 0) Effect();
        _winnings.Fly(multiple);
        store.currency.Update();
        ButtonSetting();
        multiple.Active = false;
    }

    public void Effect() => cabinet.Celebrate(big: true);
}
