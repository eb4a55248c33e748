using System.Collections;
using Engine;
using R3;
using static GameSparksClans;
using static QuestAnswer;

namespace TOWN;

/// <summary>The player's scrolls. One can be hung up, upgraded or deleted, and opened once its tasks are done.</summary>
public class UIPopupClans_Quest_Storage : UIPopupClans_Quest.PANEL
{
    /// <summary>As the slot to fill: any that is free.</summary>
    public const int AnySlot = -1;

    public ReuseGrid grid = null!;
    public UIWidgetHelper summary = null!;
    public UIScrollShelf temp = null!;
    public SceneObject menu = null!;
    public UIScrollReward reward = null!;

    [Runtime] public int select_slot_index = AnySlot;
    /// <summary>A box of the shelf looks for a place: empty ones and waiting boxes can be chosen.</summary>
    public bool IsSelectable => temp.current != null;
    [Runtime] public Action? close_event;

    BOX? _chosen;
    /// <summary>A scroll has come, or has been finished by a mate, that the page does not show yet.</summary>
    bool _hasNews;
    /// <summary>An answer was lost: the storage may hold less than is shown.</summary>
    bool _isStale;

    /// <summary>One place of the storage.</summary>
    public record BOX_DATA(BOX_DATA.STATE state, BOX? data = null)
    {
        public enum STATE { BOX, EMPTY, ADD }

        /// <summary>New ones first, then rewards, those that hang, and the better before the lesser; the place to buy last.</summary>
        public int Order => state switch
        {
            STATE.EMPTY => 0,
            STATE.ADD => -10_000_000,
            _ => data!.id + (data.state == BOX_STATE.REWARD ? 10_000_000 : data.state == BOX_STATE.USING ? 1_000_000 : 0)
                + (data.is_new ? 100_000_000 : 0),
        };
    }

    static BOX_STORAGE Storage => Clans.box_storage;
    static TownGlobalSetting.CLAN Rules => TownGlobalSetting.Instance.clan;

    TypedList<BOX_DATA> Places => field ??= new(grid, Paint) { Order = all => all.OrderByDescending(place => place.Order) };

    protected override void Awake()
    {
        temp.Ended = () =>
        {
            Root.box_question.Close();
            Deselect();
        };
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLUB_STORAGE_NEW_ITEM).Where(_ => IsOpen).Subscribe(_ =>
        {
            _hasNews = true;
            others.Hurry();
        }).AddTo(this);
        GameEvent.onProfileManagerUpdate.Where(_ => reward.Running).Subscribe(_ => reward.UpdateProfile()).AddTo(this);
    }

    /// <param name="slot">The place of the board that is to be filled.</param>
    public void OpenFor(int slot)
    {
        select_slot_index = slot;
        Open();
    }

    public override void Open()
    {
        base.Open();
        menu.Active = false;
        reward.Object.Active = false;
        temp.current = null;
        _hasNews = false;
        Build(fromTop: true);
        Clans.LOAD_CLAN_BOX_STORAGE(load_quest: false, view: true, () =>
        {
            _isStale = false;
            Build(fromTop: true);
        });
    }

    public override void Close()
    {
        if (reward.Running) reward.Collect();
        menu.Active = false;
        base.Close();
        select_slot_index = AnySlot;
        close_event?.Invoke();
        // What he has not seen stays marked.
        if (_hasNews) Clans.LOAD_CLAN_BOX_STORAGE(load_quest: false, view: false,
            static () => GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_STORAGE_NEW_ITEM, count: 1));
        _hasNews = false;
    }

    protected override void Update()
    {
        if (!_hasNews || IsDeciding || !others.TakeTurn(Clans)) return;
        Clans.RENEW_CLAN_BOX_STORAGE(read =>
        {
            if (!IsOpen || IsDeciding) return;
            read();
            _hasNews = false;
            Build(fromTop: false);
            Clans.NoteStorageSeen();
        });
    }

    /// <summary>What the player is being asked, or shown, is about the storage as it was.</summary>
    bool IsDeciding => menu.Active || IsSelectable || reward.Running || Root.IsWait || Root.box_question.IsOpen || Root.upgrade.IsOpen;

    public void OnClose()
    {
        if (Esc()) Close();
    }

    public override bool Esc()
    {
        if (!Clans.IsWait()) return false;
        if (reward.Running) OnRewardSequenceEnd();
        else if (menu.Active) OnBoxMenuClose();
        else return true;
        return false;
    }

    void Build(bool fromTop)
    {
        var places = Storage.boxs.Select(box => new BOX_DATA(BOX_DATA.STATE.BOX, box))
            .Concat(Enumerable.Repeat(new BOX_DATA(BOX_DATA.STATE.EMPTY), Math.Max(0, Storage.capacity - Storage.boxs.Count)));
        if (Storage.capacity < Rules.box_storage_max_count) places = places.Append(new(BOX_DATA.STATE.ADD));
        if (fromTop) Places.Show(places);
        else Places.Update(places);
        temp.Build();
        for (int kind = 0; kind < 5; kind++)
            summary.SetText("txt_kind_", kind, Storage.boxs.Count(box => box.id == 99000 + kind));
        summary.SetText("txt_total", $"{Storage.boxs.Count}/{Storage.capacity}");
    }

    void Paint(UIWidgetHelper cell, BOX_DATA place)
    {
        var box = place.data;
        bool isTarget = IsSelectable && place.state != BOX_DATA.STATE.ADD && box?.state is null or BOX_STATE.WAIT;
        cell.SetActive("wdg_add", place.state == BOX_DATA.STATE.ADD).SetActive("img_box", box != null)
            .SetImageVisible("img_select", isTarget)
            .SetText("txt_cost_value", Figures.Number(Storage.GetAddCapacityCost()));
        if (box == null) return;
        cell.SetAtlasImage("img_icon", box.Icon).SetText("txt_name", Clans.GetScrollName(box.id))
            .SetActive("img_using", box.state == BOX_STATE.USING).SetActive("img_reward", box.state == BOX_STATE.REWARD)
            .SetActive("img_new", box.is_new);
    }

    public void OnSelectBox(SceneObject cell)
    {
        var place = Places.ItemOf(cell);
        if (place.state == BOX_DATA.STATE.ADD) BuyPlace();
        else if (place.data == null) MoveInto(null);
        else if (IsSelectable && place.data.state == BOX_STATE.WAIT) AskToReplace(place.data);
        else OpenMenu(place.data);
    }

    void BuyPlace()
    {
        int price = Storage.GetAddCapacityCost();
        Cash.AskToAddSlot(price, () => Clans.ADD_STORAGE_CAPACITY(() =>
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: price);
            Cash.Record(price, "스크롤 슬롯 확장", this).AddNumber("index", Storage.capacity).Send(immediate: true);
            Build(fromTop: false);
        }));
    }

    void AskToReplace(BOX waiting)
    {
        if (temp.current is not { } chosen) return;
        string question = Localization.Format("1120 Replace {0} with {1}?", Clans.GetScrollName(waiting.id), Clans.GetScrollName(chosen.id));
        Root.box_question.Ask(Localization.Get("12 Change"), question, () => MoveInto(waiting)).SetChange(waiting.Icon, chosen.Icon);
    }

    /// <summary>Brings the chosen box of the shelf into an empty place, or in place of one that waits.</summary>
    void MoveInto(BOX? replaced)
    {
        if (temp.current is not { } chosen) return;
        Root.IsWait = true;
        Clans.RECEIVE_TEMP_ITEM(Storage.temp_boxs.IndexOf(chosen), replaced?.id ?? -1, code =>
        {
            if (code == Done)
            {
                var box = replaced ?? new BOX();
                box.Become(chosen);
                if (replaced == null) Storage.boxs.Add(box);
                Storage.temp_boxs.Remove(chosen);
            }
            Deselect();
            Root.IsWait = false;
            if (code != Done) LookAgain();
        });
    }

    void Deselect()
    {
        temp.current = null;
        Build(fromTop: false);
    }

    public void OnSelectTempBox(SceneObject cell)
    {
        var box = temp.BoxOf(cell);
        temp.current = temp.current == box ? null : box;
        Places.Refresh();
        temp.Refresh();
    }

    void OpenMenu(BOX box)
    {
        _chosen = box;
        menu.Active = true;
        bool isWaiting = box.state == BOX_STATE.WAIT, hasReward = box.state == BOX_STATE.REWARD;
        menu.GetWidgetHelper().SetText("txt_title", Clans.GetScrollName(box.id)).SetAtlasImage("img_icon", box.Icon)
            .SetText("txt_about", About(box.id))
            .SetActive("img_use", isWaiting).SetActive("img_delete", isWaiting).SetActive("img_get", hasReward)
            .SetActive("img_upgrade", isWaiting && Clans.GetUpgradeAble(box.id));
    }

    static string About(int id) => GameDatabase.Instance.club_scrolls.Find(row => row.id == id) is { } scroll
        ? Localization.Format("quest.about", scroll.mission_count, scroll.score) : "";

    /// <summary>What its owner draws from it once all its tasks are done.</summary>
    static string Pays(int id) => string.Join("   ", (Clans.GetMissionRewardData(id)?.rewards ?? []).Select(row =>
        $"[i:{AssetHelper.GetResource(row.id)}] {Figures.Range(row.min, row.max)}"));

    public void OnBoxMenuClose() => menu.Active = false;

    public void OnUseBox()
    {
        if (ChosenToChange() is not { } box) return;
        OnBoxMenuClose();
        var free = Clans.quest.slots.Index().Where(slot => slot.Item.IsEmpty() && !slot.Item.IsLock()).ToList();
        if (free.TrueForAll(slot => SyncTimeControl.Instance.epoch_now < Clans.GetPrivateLockTime(slot.Index)))
        {
            UIToast.Message(Localization.Get(free.Count == 0 ? "1113 No free place." : "quest.reserved"));
            return;
        }
        Clans.SET_CLAN_QUEST_SLOT(select_slot_index, box.id, (code, slot) =>
        {
            if (Root.current is UIPopupClans_Quest_Mission missions)
            {
                missions.SlotRefresh();
                if (slot >= 0) missions.AutoSelectSlot(slot);
            }
            if (code != Done || slot < 0) return;
            box.state = BOX_STATE.USING;
            GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_MISSION_NEW_BOX, count: 1);
            Close();
        }, LookAgain);
    }

    /// <summary>After a lost answer: what has been done already must not be done to the next scroll of the kind.</summary>
    void LookAgain()
    {
        _isStale = true;
        OnBoxMenuClose();
        Clans.LOAD_CLAN_BOX_STORAGE(load_quest: true, view: true, () =>
        {
            _isStale = false;
            if (!IsOpen) return;
            Build(fromTop: false);
            if (Root.current is UIPopupClans_Quest_Mission missions) missions.SlotRefresh();
        });
    }

    /// <summary>The scroll whose menu is open, if the storage is known to hold it.</summary>
    BOX? ChosenToChange()
    {
        if (_isStale)
        {
            LookAgain();
            UIToast.Message(Localization.Get("1214 This has changed. Please..."));
        }
        return !_isStale && _chosen is { state: BOX_STATE.WAIT } box ? box : null;
    }

    public void OnDeleteBox()
    {
        if (ChosenToChange() is not { } box) return;
        OnBoxMenuClose();
        string question = Localization.Format("1115 Delete {0}?", Clans.GetScrollName(box.id));
        Root.box_question.Ask(Localization.Get("1131 Remove scroll"), question,
            () => Clans.DELETE_BOX(Storage.boxs.IndexOf(box), box.id, () => Build(fromTop: false), LookAgain)).SetRemove(box.Icon);
    }

    public void OnUpgradeBox()
    {
        if (ChosenToChange() is not { } box || !Clans.GetUpgradeAble(box.id)) return;
        OnBoxMenuClose();
        var scroll = GameDatabase.Instance.club_scrolls.Find(row => row.id == box.id)!;
        string before = box.Icon, after = ScrollIcon(scroll.upgrade_id, open: false);
        string question = Localization.Format("1114 Upgrade {0} to {1}?", Clans.GetScrollName(box.id), Clans.GetScrollName(scroll.upgrade_id));
        question += $"\n{About(scroll.upgrade_id)}\n{Localization.Get("157 Reward")}   {Pays(scroll.upgrade_id)}";
        Root.box_question.Ask(Localization.Get("47 Upgrade"), question, () =>
        {
            if (!AssetHelper.CheckCurrency(KZMType.BlueStone, scroll.upgrade_cost)) return;
            Clans.UPGRADE_BOX(Storage.boxs.IndexOf(box), box.id, scroll.upgrade_id, () =>
            {
                Root.upgrade.UpgradeSetting().Build(before, after);
                GameEvent.Publish(GameEvent.BEHAVIOUR.SCROLL_UPGRADE, count: 1);
                Cash.Spend(scroll.upgrade_cost, "스크롤 업그레이드", scroll.upgrade_id, this);
                Build(fromTop: false);
            }, LookAgain);
        }).SetUpgrade(before, after, scroll.upgrade_cost);
    }

    /// <summary>What is drawn is booked as soon as the back end has let go of the box; then it is shown.</summary>
    public void OnRewardBox()
    {
        if (_chosen is not { state: BOX_STATE.REWARD } box) return;
        OnBoxMenuClose();
        var drawn = (Clans.GetMissionRewardData(box.id)?.rewards ?? [])
            .Select(row => new Item(row.id, Dice.Range(row.min, row.max + 1))).Where(item => item.count > 0).ToList();
        Clans.REWARD_BOX(box.unique_code, drawn, () =>
        {
            foreach (var item in drawn) GameEvent.Obtain(item.id, item.count, UITools.GetPosition(menu));
            LogEventHelper.Rewards(drawn, this).Send(immediate: false);
            Storage.boxs.Remove(box);
            reward.Show(box, drawn, () => Build(fromTop: false));
        });
    }

    public void OnRewardSequenceEnd() => reward.Collect();
}

/// <summary>The scrolls that found no room in the storage, each with the end of its wait.</summary>
public class UIScrollShelf : Component
{
    public ReuseGrid grid = null!;

    [Runtime] public TEMP_BOX? current;
    /// <summary>The chosen box has gone.</summary>
    internal Action Ended = static () => { };

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    TypedList<TEMP_BOX> Boxes => field ??= new(grid, Paint)
    {
        Order = all => all.OrderBy(box => box.isChecked).ThenByDescending(box => box.state).ThenByDescending(box => box.id),
    };

    public void Build()
    {
        var waiting = Clans.box_storage.temp_boxs.FindAll(box => box.time > SyncTimeControl.Instance.epoch_now);
        Object.Active = waiting.Count > 0;
        if (waiting.Count > 0) Boxes.Update(waiting);
    }

    public void Refresh() => Boxes.Refresh();
    public TEMP_BOX BoxOf(SceneObject cell) => Boxes.ItemOf(cell);

    void Paint(UIWidgetHelper cell, TEMP_BOX box) => cell
        .SetAtlasImage("img_icon", box.Icon).SetText("txt_name", Clans.GetScrollName(box.id)).SetActive("img_new", !box.isChecked)
        .SetImageVisible("img_select", box == current)
        .SetCountdown("txt_time", Deadline.EpochMilliseconds(box.time, null), () =>
        {
            // Those that came together go together.
            if (current?.time <= box.time) Ended();
            else Build();
        });
}

/// <summary>Opens a finished scroll: what it held, and who has worked on it.</summary>
public class UIScrollReward : Component
{
    const float Unwrapping = 1, Pause = .2f;

    public SceneObject rewards = null!, members = null!, button = null!;
    public SceneObject picture = null!;

    BOX _box = null!;
    Action? _closed;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    /// <param name="items">They have been booked.</param>
    public void Show(BOX box, List<Item> items, Action closed)
    {
        _box = box;
        _closed = closed;
        Object.Active = true;
        button.Active = false;
        Object.GetWidgetHelper().SetText("txt_title", Clans.GetScrollName(box.id)).SetAtlasImage("img_gift", ScrollIcon(box.id, open: false))
            .SetRewards("wdg_rewards", items);
        UpdateProfile();
        StopRoutines();
        StartRoutine(Play());
    }

    IEnumerator Play()
    {
        var slots = rewards.Children.Where(slot => slot.Active).ToList();
        slots.ForEach(slot => slot.Get<Widget>()!.Alpha = 0);
        picture.PunchScale(new(.25f), Unwrapping, vibrato: 8);
        yield return Unwrapping;
        Object.GetWidgetHelper().SetAtlasImage("img_gift", ScrollIcon(_box.id, open: true));
        foreach (var slot in slots)
        {
            slot.Get<Widget>()!.Alpha = 1;
            slot.ScaleFrom(new(.3f), Pause);
            yield return Pause;
        }
        button.Active = true;
    }

    public void UpdateProfile() => members.Get<UIRepeater>()!.Show(_box.members, (cell, member) => cell
        .SetTexture("tex_profile", UIPopupClans_Quest_Mission.MISSION.FaceOf(member.id, member.photo, member.photo_url))
        .SetText("txt_name", member.name).SetActive("img_count", member.count >= 1).SetText("txt_count", Figures.Number(member.count))
        .SetActive("img_icon", member.is_use_member).SetAtlasImage("img_icon", ScrollIcon(_box.id, open: false)));

    public void Collect()
    {
        if (!Object.Active) return;
        StopRoutines();
        Object.Active = false;
        var closed = _closed;
        _closed = null;
        closed?.Invoke();
    }
}
