using System.Collections;
using System.Numerics;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;
using static WaterfallFormulaData;

namespace TOWN;

/// <summary>
/// The waterfall's boxes. The prizes of one are shown, turned over and shuffled, and the player picks a card. They were drawn beforehand and
/// come in their order: the card only decides where a prize is shown.
/// </summary>
public class UIPopupRandomBox : UIPopupOfSelection
{
    const int RecipeRate = 40, Previews = 3;
    const float TurnSeconds = .15f, ShuffleSeconds = .35f;

    /// <summary>The page of the boxes, and that of the cards.</summary>
    public SceneObject[] widgets = [];
    public SceneObject[] boxs = [], items = [];

    BuildingWorkRandomBox work = null!;
    RandomBoxData random_box_data = null!;
    /// <summary>The price of the next pick; null when it is free.</summary>
    CostData? cost_data;
    /// <summary>The cards that have not been picked.</summary>
    List<SceneObject> cards = [];
    bool isPlay, reward_item_select_mode;
    long _shownSecond;

    List<RewardData> Prizes => work.reward_list[random_box_data.id];
    List<RewardData> Left => Prizes[^cards.Count..];

    public static int GetRate(int _rank, int _id, TYPE _type) =>
        GameDatabase.Instance.waterfall_formulas.Find(row => row.area == _id && row.type == _type) is { } formula
            ? (int)MathF.Floor((formula.increase * (_rank - formula.rank) + formula.rate) * 10) : 0;

    public static List<RewardData> GetNewRewardList(int _id, int _rank)
    {
        var kinds = new Chances<TYPE>();
        foreach (var kind in Enum.GetValues<TYPE>()) kinds.Push(GetRate(_rank, _id, kind), kind);
        int count = GameDatabase.Instance.random_boxs.FindLast(row => row.id == _id && row.rank <= _rank)!.count;
        return [.. Enumerable.Range(0, count).Select(_ => Pool(_id, _rank, kinds.Get(Dice.Range(1, kinds.Total + 1))).GetRandom() is { } row
            ? new RewardData(row.id, Dice.Range(row.count_min, row.count_max + 1), row.weight_order)
            : new RewardData(RecipeHelper.GetRankRecipes(_rank, true).GetRandom()!.id, 1, RecipeRate))];
    }

    /// <summary>Where this is empty, the prize is a recipe.</summary>
    static List<WaterfallData> Pool(int box, int rank, TYPE kind)
    {
        var all = GameDatabase.Instance;
        return (kind, box) switch
        {
            (TYPE.MATERIAL, _) =>
                all.waterfall_materials.FindAll(row => GameDatabaseSearch.Material(row.id) != null && AssetHelper.GetRank(row.id) <= rank),
            (TYPE.NORMAL, > 1) => box == 2 ? all.waterfall_tip_normals : all.waterfall_cash_normals,
            (TYPE.EVENT, > 1) =>
                [.. (box == 2 ? all.waterfall_tip_events : all.waterfall_cash_events).Where(row => EventManager.Instace.CheckActive(row.event_id))],
            _ => [],
        };
    }

    public void Open(BuildingWorkRandomBox _work)
    {
        work = _work;
        OpenBox();
        GameEvent.Publish(POPUP_RANDOM_BOX_OPEN, count: 1);
        Begin();
    }

    public override void Esc()
    {
        if (!widgets[1].Active) OnClose();
        else if (!isPlay) OpenBox();
    }

    public void CreateRewardList(int _id)
    {
        var prizes = work.reward_list[_id] = GetNewRewardList(_id, UserHelper.GetRank());
        work.reward_select_list[_id] = [.. Shuffled(prizes).Take(Previews).Select(prize => prize.id)];
        work.reward_open_list[_id] = false;
        work.Save(false);
    }

    public void OpenBox()
    {
        StopRoutines();
        (widgets[0].Active, widgets[1].Active, isPlay, reward_item_select_mode, _shownSecond) = (true, false, false, false, 0);
        Widgets.SetActive("btn_close", true);
        foreach (var (i, box) in boxs.Index())
        {
            if (work.reward_open_list.GetValueOrDefault(i + 1, true)) CreateRewardList(i + 1);
            foreach (var (n, id) in work.reward_select_list[i + 1].Index())
                box.GetWidgetHelper().SetAtlasImage("img_prize_", n, AssetHelper.GetResource(id));
        }
    }

    protected override void Update()
    {
        var clock = SyncTimeControl.Instance;
        if (work == null || !widgets[0].Active || _shownSecond == clock.EpochSeconds) return;
        _shownSecond = clock.EpochSeconds;
        foreach (var (i, box) in boxs.Index())
            ShowPrice(box, PriceOf(i)).SetWidgetVisible("wdg_time", !work.IsFree(i))
                .SetText("txt_time", StringUtility.toTime(Math.Max(0, work.free_open_times[i] - clock.date_time_now)));
    }

    CostData? PriceOf(int box) => work.IsFree(box) ? null : BuildingWorkRandomBox.RowOf(box).cost.GetElementOrLast(work.open_counts[box]);

    static UIWidgetHelper ShowPrice(SceneObject at, CostData? price) => at.GetWidgetHelper().SetActive("img_currency", price != null)
        .SetAtlasImage("img_currency", price == null ? null : AssetHelper.GetResource((int)price.type))
        .SetText("txt_price", price == null ? Localization.Get("23") : $"{price.count:N0}");

    public void OnSelectBox(SceneObject item)
    {
        int box = StringUtility.GetIndex(item.Name);
        if (User.me.barn.GetCount() >= User.me.info.GetBarnCapacity())
        {
            UIToast.Message(Localization.Get("374"));
            GameEvent.Publish(STORAGE_FULL, count: 1);
        }
        else if (box == 0 && work.open_counts[box] >= TownGlobalSetting.Instance.randombox.gold_box_warning_message_index)
            UIPopupMessageSystem.Set(Localization.Get("451"), null, Localization.Get("1539"), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL,
                () => SelectBox(box), cost: PriceOf(box));
        else SelectBox(box);
    }

    /// <summary>The price is taken together with the prize, at the pick.</summary>
    public void SelectBox(int index)
    {
        (random_box_data, cost_data) = (BuildingWorkRandomBox.RowOf(index), PriceOf(index));
        if (cost_data == null)
            (work.free_open_times[index], work.open_counts[index]) = (SyncTimeControl.Instance.AddSecond(random_box_data.free_time), 0);
        else if (AssetHelper.CheckCurrency(cost_data)) work.open_counts[index]++;
        else return;
        work.reward_open_list[random_box_data.id] = true;
        work.Save(false);
        work.Check();
        LogEvent.SendAction("waterfall_use");
        (widgets[0].Active, widgets[1].Active) = (false, true);
        Widgets.SetActive("btn_close", false);
        cards = [.. items.Take(Prizes.Count)];
        foreach (var card in items)
        {
            card.GetWidgetHelper().SetActive("wdg_card", cards.Contains(card)).SetActive("wdg_face", false);
            Body(card).Position = Vector3.Zero;
        }
        Play(_Reward_Step_1());
    }

    void Play(IEnumerator steps)
    {
        isPlay = true;
        reward_item_select_mode = false;
        Ask("");
        StartRoutine(steps);
    }

    void Ask(string text, bool start = false, bool retry = false) =>
        Widgets.SetText("txt_desc", text).SetActive("btn_start", start).SetActive("wdg_retry", retry);

    IEnumerator _Reward_Step_1()
    {
        yield return .4f;
        ShowLeft();
        yield return .6f;
        Ask(Localization.Get("80"), start: true);
    }

    void ShowLeft()
    {
        foreach (var (card, prize) in cards.Zip(Shuffled(Left))) Turn(card, prize);
    }

    static SceneObject Body(SceneObject card) => card.GetWidgetHelper().GetObject("wdg_card")!;

    /// <summary>Without a prize it is turned face down.</summary>
    static void Turn(SceneObject card, RewardData? prize) => Body(card).ScaleTo(new Vector3(0, 1, 1), TurnSeconds).OnFinished(() =>
    {
        var face = card.GetWidgetHelper().SetActive("wdg_face", prize != null);
        if (prize != null)
            face.SetAtlasImage("img_item", AssetHelper.GetResource(prize.id)).SetText("txt_name", AssetHelper.GetName(prize.id))
                .SetText("txt_count", $"x{prize.count:N0}");
        Body(card).ScaleTo(1, TurnSeconds);
    });

    public void OnRewardStart() => Play(_Reward_Step_2());

    public void OnRewardRetry()
    {
        if (!isPlay && AssetHelper.CheckCurrency(cost_data!)) Play(_Reward_Step_2());
    }

    IEnumerator _Reward_Step_2()
    {
        foreach (var card in cards) Turn(card, null);
        yield return .4f;
        SoundManager2.Instance.Play("unlock_1");
        foreach (var places in (List<SceneObject>[])[Shuffled(cards), Shuffled(cards), Shuffled(cards), cards])
        {
            foreach (var (card, place) in cards.Zip(places)) Body(card).MoveTo(place.WorldPosition, ShuffleSeconds).Eased(Ease.InOutQuad);
            yield return ShuffleSeconds + .05f;
        }
        reward_item_select_mode = true;
        Ask(Localization.Get("82"));
    }

    public void OnSelectReward(SceneObject item)
    {
        if (reward_item_select_mode && cards.Contains(item)) Play(_Reward_Get(item));
    }

    IEnumerator _Reward_Get(SceneObject card)
    {
        var prize = Left[0];
        Turn(card, prize);
        SoundManager2.Instance.Play("open_10");
        yield return 1.2f;
        if (cost_data != null) GameEvent.Use(cost_data);
        int pick = Prizes.Count - cards.Count + 1;
        LogPick(pick);
        cost_data = random_box_data.reset.GetElementOrLast(Prizes.Count - cards.Count);
        cards.Remove(card);
        Body(card).Active = false;
        UI.BaseObjectMovement.Reset();
        GameEvent.Publish(RANDOM_BOX_GET_REWARD, prize.id, prize.count);
        GameEvent.Publish(RANDOM_BOX_OPEN, count: 1);
        GameEvent.Obtain(prize.id, prize.count, UITools.GetPosition(card));
        if (prize.id == (int)KZMType.BlueStone)
            Cash.Gain(prize.count, nameof(_Reward_Get), this).AddNumber("index", pick - 1)
                .AddNumber("select", Array.IndexOf(items, card)).AddID(random_box_data.id).Send(immediate: true);
        ShowLeft();
        yield return .8f;
        isPlay = false;
        if (cards.Count > 0)
        {
            ShowPrice(widgets[1], cost_data);
            Ask(Localization.Get("83"), retry: true);
            yield break;
        }
        GameEvent.Publish(RANDOM_BOX_OPEN_ALL, count: 1);
        OpenBox();
    }

    public static string GetName(int id) => id switch { 1 => "gold", 2 => "tip", 3 => "cash", _ => "none" };

    /// <param name="pick">Counted from 1.</param>
    void LogPick(int pick)
    {
        int box = random_box_data.id;
        if (pick == 1 && cost_data == null) LogEventHelper.KPI_RandomBoxFree(GetName(box));
        else if (pick == 1) LogEventHelper.KPI_RandomBoxOpen(GetName(box));
        else if (pick is 2 or 5 && !IsTutorial) LogEventHelper.KPI_RandomBoxRetry(GetName(box), pick);
        if (cost_data is not { type: KZMType.BlueStone } price) return;
        Cash.Record(price.count, pick == 1 ? "폭포 보물상자 시작" : "폭포 보물상자 다시뽑기", this)
            .AddNumber("index", pick == 1 ? box - 1 : pick).AddID(box).Send(immediate: true);
    }

    static List<T> Shuffled<T>(List<T> list)
    {
        List<T> copy = [.. list];
        copy.Shuffle();
        return copy;
    }
}
