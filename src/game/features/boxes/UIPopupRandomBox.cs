using System.Collections;
using System.Numerics;
using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The waterfall's boxes. The prizes of one are shown, turned over and shuffled, and the player picks a card. They were
/// drawn beforehand and come in their order: the card only decides where a prize is shown.
/// </summary>
public partial class UIPopupRandomBox : UIPopupOfSelection
{
    const float TurnSeconds = .15f, ShuffleSeconds = .42f;
    const int ShuffleRounds = 4, LowestShiningGrade = 2;
    /// <summary>What the facts of a building mean, and the colours of the grades from 1.</summary>
    static readonly string[] FactTexts = ["146 Size", "147 Style", "648 Can be bought in the shop"];
    static readonly Color[] GradeColors =
        [Color.White, new(.7f, 1, .65f), new(.6f, .82f, 1), new(.88f, .7f, 1), new(1, .85f, .4f)];

    /// <summary>
    /// The page of the cards, its buttons after a pick, and the windows about a prize and about the rules.
    /// </summary>
    public SceneObject table = null!, retry_grid = null!, info = null!, guide = null!;
    public SceneObject[] boxs = [], items = [];
    public Cheer cheer = null!;
    public UIHurry hurry = null!;

    readonly Winnings _winnings = new();
    /// <summary>The prize that each card shows.</summary>
    readonly Dictionary<SceneObject, int> sort_data_id = [];
    BuildingWorkRandomBox? work;
    RandomBoxData random_box_data = null!;
    /// <summary>The price of the next pick; null when it is free.</summary>
    CostData? cost_data;
    /// <summary>The cards that have not been picked.</summary>
    List<SceneObject> cards = [];
    bool isPlay, reward_item_select_mode, enable_adv_retry, is_show_adv_button;
    long _shownSecond;

    List<RewardData> Prizes => work!.reward_list[random_box_data.id];
    List<RewardData> Left => Prizes[^cards.Count..];
    int Picks => Prizes.Count - cards.Count;

    public void Open(BuildingWorkRandomBox _work)
    {
        work = _work;
        info.Active = guide.Active = is_show_adv_button = false;
        OpenBox();
        enable_adv_retry = (User.me.tutorial.Trigger >> (int)Chapter.TRIGGER.WATERFALL & 1) == 1;
        GameEvent.Publish(POPUP_RANDOM_BOX_OPEN, count: 1);
        Begin();
    }

    public override void Close()
    {
        if (work == null) return;
        work = null;
        base.Close();
        if (is_show_adv_button) RewardAdvertisement.SetExtraRewardSkipTime();
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }

    public override void OnClose()
    {
        if (!table.Active) base.OnClose();
    }

    public override void Esc()
    {
        if (info.Active) OnInfoClose();
        else if (guide.Active) OnGuideClose();
        else if (!table.Active) OnClose();
        else if (!isPlay) OpenBox();
    }

    protected override void OnDisable() => _winnings.Settle();

    public void OnRewardClose() => OpenBox();
    public void OnRefreshBox() => OpenBox();
    public void OnGuideOpen() => guide.Active = true;
    public void OnGuideClose() => guide.Active = false;
    public void OnInfoClose() => info.Active = false;

    public void OnTimeBoard(SceneObject item) => item.GetWidgetHelper().GetObject("wdg_time_info")!.Active ^= true;

    void ShowTable(bool shown)
    {
        table.Active = shown;
        foreach (var box in boxs) box.Active = !shown;
        Widgets.SetActive("btn_close", !shown);
        Ask("");
    }

    public void OpenBox()
    {
        StopRoutines();
        ShowTable(false);
        isPlay = reward_item_select_mode = false;
        foreach (var (i, box) in boxs.Index())
        {
            if (work!.reward_open_list.GetValueOrDefault(i + 1, true)) CreateRewardList(i + 1);
            var face = box.GetWidgetHelper().SetActive("wdg_time_info", false);
            foreach (var (n, id) in work.reward_select_list[i + 1].Index())
                face.SetItemImage("img_prize_", n, id)
                    .SetImageVisible("img_shard_", n, PrizeBuildings.IsShard(id));
        }
        ShowPrices();
    }

    protected override void Update()
    {
        if (work != null && !table.Active && _shownSecond != SyncTimeControl.Instance.EpochSeconds) ShowPrices();
    }

    void ShowPrices()
    {
        var clock = SyncTimeControl.Instance;
        _shownSecond = clock.EpochSeconds;
        foreach (var (i, box) in boxs.Index())
            ShowPrice(box, PriceOf(i)).SetWidgetVisible("wdg_time", !work!.IsFree(i))
                .SetText("txt_time", StringUtility.toTime(Math.Max(0, work.free_open_times[i] - clock.date_time_now)));
    }

    CostData? PriceOf(int box) =>
        work!.IsFree(box) ? null : BuildingWorkRandomBox.RowOf(box).cost.GetElementOrLast(work.open_counts[box]);

    static UIWidgetHelper ShowPrice(SceneObject at, CostData? price) => at.GetWidgetHelper()
        .SetActive("img_currency", price != null)
        .SetAtlasImage("img_currency", price == null ? null : AssetHelper.GetResource((int)price.type))
        .SetText("txt_price", price == null ? Localization.Get("23 Free") : $"{price.count:N0}");

    public void OnSelectBox(SceneObject item)
    {
        int box = StringUtility.GetIndex(item.Name);
        if (!IsTutorial && !AssetHelper.CheckBarn()) return;
        if (box == 0 && PriceOf(box) != null
            && work!.open_counts[box] >= TownGlobalSetting.Instance.randombox.gold_box_warning_message_index)
            UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null, Localization.Get("1539 This box now costs more..."),
                UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => SelectBox(box), cost: PriceOf(box));
        else SelectBox(box);
    }

    /// <summary>The price, or the free turn, is taken together with the prize, at the pick.</summary>
    public void SelectBox(int index)
    {
        random_box_data = BuildingWorkRandomBox.RowOf(index);
        cost_data = PriceOf(index);
        if (cost_data != null && !AssetHelper.CheckCurrency(cost_data)) return;
        work!.reward_open_list[random_box_data.id] = true;
        work.Save(false);
        LogEvent.SendAction("waterfall_use");
        ShowTable(true);
        cards = [.. items.Take(Prizes.Count)];
        foreach (var card in items)
        {
            card.GetWidgetHelper().SetActive("wdg_card", cards.Contains(card)).SetActive("wdg_face", false);
            Body(card).Position = Vector3.Zero;
        }
        Play(_Reward_Step_1());
    }

    void TakeTurn()
    {
        int box = random_box_data.id - 1;
        if (cost_data == null)
        {
            work!.free_open_times[box] = SyncTimeControl.Instance.AddSecond(random_box_data.free_time);
            work.open_counts[box] = 0;
        }
        else if (!IsTutorial) work!.open_counts[box]++;
        work!.Save(false);
        work.Check();
    }

    void Play(IEnumerator steps)
    {
        isPlay = true;
        Ask("");
        StopRoutines();
        StartRoutine(steps);
    }

    /// <summary>Shows what the player can do now: start, pick a card, or decide about another.</summary>
    void Ask(string text, bool start = false, bool pick = false, bool retry = false)
    {
        hurry.End();
        reward_item_select_mode = pick;
        retry_grid.Active = retry;
        Widgets.SetText("txt_desc", text).SetActive("btn_start", start);
        foreach (var card in items)
            card.GetWidgetHelper().SetActive("img_accent", start || retry).SetActive("img_pick", pick);
    }

    IEnumerator _Reward_Step_1()
    {
        hurry.Begin();
        SoundManager2.Instance.Play("swish");
        foreach (var (i, card) in cards.Index()) Body(card).ScaleFrom(Vector3.Zero, .3f + .08f * i).Eased(Ease.OutBack);
        yield return hurry.Wait(1);
        ShowLeft();
        yield return hurry.Wait(2);
        Ask(Localization.Get("80 Press Start to shuffle."), start: true);
    }

    void ShowLeft()
    {
        foreach (var (card, prize) in cards.Zip(Shuffled(Left))) Turn(card, prize);
    }

    static SceneObject Body(SceneObject card) => card.GetWidgetHelper().GetObject("wdg_card")!;

    /// <summary>Without a prize it is turned face down.</summary>
    void Turn(SceneObject card, RewardData? prize)
    {
        Body(card).CompleteTweens();
        Body(card).ScaleTo(new Vector3(0, 1, 1), TurnSeconds).OnFinished(() => ShowSide(card, prize));
    }

    void ShowSide(SceneObject card, RewardData? prize)
    {
        sort_data_id[card] = prize?.id ?? 0;
        var face = card.GetWidgetHelper().SetActive("wdg_face", prize != null);
        if (prize != null) SetItem(face, prize);
        Body(card).ScaleTo(1, TurnSeconds);
    }

    static BuildingData? BuildingOf(int prize) => GameDatabaseSearch.Building(PrizeBuildings.Of(prize));
    static Color ColorOf(BuildingData? building) => GradeColors.GetElementOrLast((building?.grade ?? 1) - 1);

    static void SetItem(UIWidgetHelper face, RewardData prize)
    {
        var building = BuildingOf(prize.id);
        face.SetAtlasImage("img_item", AssetHelper.GetResource(prize.id))
            .SetText("txt_name", AssetHelper.GetName(prize.id))
            .SetText("txt_count", Figures.Count(prize.count)).SetActive("img_item_back", PrizeBuildings.IsShard(prize.id))
            .SetActive("img_grade", building?.grade >= LowestShiningGrade).SetImageColor("img_grade", ColorOf(building))
            .SetActive("wdg_new_ribbon", building?.events.Count > 0);
    }

    public void OnRewardStart() => Play(_Reward_Step_2());

    public void OnRewardRetry()
    {
        if (!isPlay && (IsTutorial || AssetHelper.CheckCurrency(cost_data!))) Play(_Reward_Step_2());
    }

    public void OnRewardRetryAfterAdv() => RewardAdvertisement.ShowExtraReward(() =>
    {
        cost_data = null;
        Play(_Reward_Step_2());
    }, SetRetryButton);

    void SetRetryButton()
    {
        bool advertised = enable_adv_retry && Picks == 1 && RewardAdvertisement.CheckExtraReward();
        is_show_adv_button |= advertised;
        ShowPrice(retry_grid, IsTutorial ? null : cost_data).SetActive("btn_adv", advertised);
    }

    IEnumerator _Reward_Step_2()
    {
        foreach (var card in cards) Turn(card, null);
        yield return .7f;
        SoundManager2.Instance.Play("unlock_1");
        for (int round = ShuffleRounds; round >= 0; round--)
        {
            foreach (var (card, place) in cards.Zip(round == 0 ? cards : Shuffled(cards)))
                Body(card).MoveTo(place.WorldPosition, ShuffleSeconds - Time.Step).Eased(Ease.InOutQuad);
            yield return ShuffleSeconds;
        }
        Ask(Localization.Get("82 Pick a card."), pick: true);
    }

    /// <summary>Price and prize change hands at once, so that quitting while the card turns loses nothing.</summary>
    public void OnSelectReward(SceneObject item)
    {
        if (!reward_item_select_mode || !cards.Contains(item)) return;
        var prize = Left[0];
        if (IsTutorial && Picks > 0) cost_data = null;
        if (Picks == 0) TakeTurn();
        if (cost_data != null) GameEvent.Use(cost_data);
        LogPick(Picks + 1);
        _winnings.Book(prize.id, prize.count);
        if (prize.id.IsCurrency(KZMType.BlueStone))
            Cash.Gain(prize.count, nameof(_Reward_Get), this).AddNumber("index", Picks)
                .AddNumber("select", Array.IndexOf(items, item)).AddID(random_box_data.id).Send(immediate: true);
        cost_data = random_box_data.reset.GetElementOrLast(Picks);
        cards.Remove(item);
        GameEvent.Publish(RANDOM_BOX_GET_REWARD, prize.id, prize.count);
        GameEvent.Publish(RANDOM_BOX_OPEN, count: 1);
        Play(_Reward_Get(item, prize));
    }

    IEnumerator _Reward_Get(SceneObject card, RewardData prize)
    {
        hurry.Begin();
        Turn(card, prize);
        SoundManager2.Instance.Play("open_10");
        yield return hurry.Wait(.7f);
        SoundManager2.Instance.Play("pickup_1", "pickup_3", "pickup_4");
        // Who hurries does not see it, and his card, which still turns, would stay as narrow as it is now.
        if (hurry.Object.Active) Body(card).PunchScale(new(.15f, .15f, 0), .6f);
        cheer.Object.WorldPosition = card.WorldPosition;
        cheer.Play();
        yield return hurry.Wait(1.3f);
        Body(card).Active = false;
        _winnings.Fly(card);
        ShowLeft();
        yield return hurry.Wait(2);
        isPlay = false;
        if (cards.Count > 0)
        {
            SetRetryButton();
            Ask(Localization.Get("83 Pick again or stop here."), retry: true);
            yield break;
        }
        GameEvent.Publish(RANDOM_BOX_OPEN_ALL, count: 1);
        OpenBox();
    }

    public void OnSelectBoxInfo(SceneObject obj)
    {
        if (sort_data_id.GetValueOrDefault(obj) is > 0 and var id && !PrizeBuildings.Preview(id)) ShowInfo(id);
    }

    public void ShowInfo(int id)
    {
        var building = PrizeBuildings.IsShard(id) ? null : BuildingOf(id);
        int level = BuildingHelper.GetLevel(id);
        string about = PrizeBuildings.IsShard(id) ? Localization.Get("1537 Collect shards to build it.") : AssetHelper.GetInformation(id);
        info.Active = true;
        var page = info.GetWidgetHelper().SetText("txt_name", AssetHelper.GetName(id))
            .SetAtlasImage("img_icon", AssetHelper.GetResource(id)).SetImageColor("img_grade", ColorOf(BuildingOf(id)))
            .SetActive("wdg_level", level > 0).SetText("txt_level", level).SetActive("wdg_grid", building != null)
            .SetText("txt_info", building != null ? "" : about);
        if (building != null)
            page.SetText("txt_size", $"{building.x}x{building.y}").SetActive("wdg_deco", building.town_exp > 0)
                .SetText("txt_deco", Figures.Number(building.town_exp))
                .SetText("txt_buyable", Localization.Get(building.view ? "478 Yes" : "479 No"));
    }

    public void OnSelectBoxInfoDetail(SceneObject obj, int fact) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(FactTexts[fact])).End()
            .Show(obj, new(0, 24, 0));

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
}
