using System.Numerics;
using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The barn: what it holds, how full it is, its next level, and the sale of goods for half their worth.</summary>
public class UIPopupSushiStorage : UIPopupOfSelection
{
    public UITabs tab = null!;
    public LIST list = new();
    public CAPACITY capacity = new();
    public UPGRADE upgrade = new();
    public SELL sell = new();
    public UPGRADE_ANIM upgrade_anim = new();
    /// <summary>Burst over the bar when the barn has grown.</summary>
    public SceneObject? stars;
    public Vector3 tooltipOffset = new(0, 56, 0);

    int select_tab;
    BuildingWorkStorage work = null!;

    [Record]
    public class LIST
    {
        static readonly int[] Categories = [0, 33, 30, 31, 32, 34, 40];

        public ReuseGrid grid = null!;

        TypedList<USER.Asset> Cells => field ??= new(grid, (cell, asset) => cell.SetItem(asset.id, asset.count));

        public static int GetCompareID(int tab) => Categories.Get(tab, -1);
        public static bool HasCategoryItem(int tab, int id) => tab == 0 || GetCompareID(tab) == IDHelper.GetShelf(id);

        public int IdOf(SceneObject cell) => Cells.ItemOf(cell).id;

        /// <summary>Goods come before the materials, which lie in the second barn and take no room.</summary>
        public void Build(Inventory goods, bool reset, int tab)
        {
            goods.data.RemoveAll(asset => asset.count == 0);
            var held = Sorted(goods.data, tab).Concat(Sorted(User.me.barn2.data, tab));
            // What is sold leaves fewer of its kind, and must not slip away from under the pointer for that.
            if (reset) Cells.Show(held);
            else Cells.Update(held.OrderBy(PlaceOf));
        }

        int PlaceOf(USER.Asset held)
        {
            for (int i = 0; i < Cells.Items.Count; i++) if (Cells.Items[i].id == held.id) return i;
            return int.MaxValue;
        }

        /// <summary>Points of the games are saved up, not sold. A buff has begun when it was won, and nothing is left of it to be used.</summary>
        static bool IsNoGood(int id) => id.Is(KZMType.Buff) || GameDatabaseSearch.Item(id) is { type: ItemData.TYPE.MILEAGE };

        static IEnumerable<USER.Asset> Sorted(List<USER.Asset> held, int tab) => held
            .Where(asset => asset.count > 0 && HasCategoryItem(tab, asset.id) && !IsNoGood(asset.id))
            .OrderByDescending(asset => asset.count)
            .ThenByDescending(asset => AssetHelper.CheckAttribute(asset.id, 21) ? 2 : AssetHelper.CheckAttribute(asset.id, 22) ? 1 : 0);
    }

    [Record]
    public class CAPACITY
    {
        public Button main = null!;
        public Slider bar = null!;
        public Label value = null!, hint = null!;
        public Sprite mark = null!;
        public SceneObject accent = null!;

        public static bool IsUpdate(BuildingWorkStorage work) => !work.IsLast() && work.CanBeUpgraded();

        public void Build(BuildingWorkStorage work)
        {
            int held = work.GetInventory()!.GetCount(), room = work.GetCapacity();
            value.Text = StringUtility.toOverCount(held, room, true);
            hint.Text = Localization.Get(held < room ? "storage.hint" : "storage.full");
            if (Maps.Has<BuildingWorkNewsStand>()) hint.Text += " " + Localization.Get("storage.stall");
            bar.Value = MathF.Min(1, held / (float)room);
            mark.Image = held < room ? "bar_green" : "bar_gold";
            main.Get<Sprite>()!.Grey = work.IsLast();
            accent.Active = IsUpdate(work);
        }
    }

    [Record]
    public class UPGRADE
    {
        public SceneObject main = null!;
        public UIMaterialList materials = null!;

        public void Open(BuildingWorkStorage work, StorageData next)
        {
            main.Active = true;
            var page = main.GetWidgetHelper().SetText("txt_now", Figures.Number(work.GetCapacity())).SetText("txt_next", Figures.Number(next.capacity));
            materials.onChange = () => page.SetActive("wdg_light", materials.IsComplete).SetImageGray("btn_expand", !materials.IsComplete);
            materials.AskAsUpgrade("창고 업그레이드 재료 구매");
            materials.cashPerPiece = id => next.material.Find(need => need.id == id)!.cost;
            materials.Show(next.material.Select(need => new Item(need.id, need.count)));
        }
    }

    [Record]
    public class SELL
    {
        public SceneObject main = null!;

        int id, amount;

        int Price => AssetHelper.GetSalePrice(id) * amount;

        public void Open(int id)
        {
            (this.id, amount, main.Active) = (id, AssetHelper.GetCount(id) / 2, true);
            main.GetWidgetHelper().SetText("txt_title", AssetHelper.GetName(id)).SetAtlasImage("img_goods", AssetHelper.GetResource(id))
                .SetText("txt_desc", AssetHelper.GetInformation(id));
            Count(0);
        }

        public void Count(int delta)
        {
            int held = AssetHelper.GetCount(id);
            amount = Math.Max(1, Math.Min(amount + delta, held));
            main.GetWidgetHelper().SetText("txt_amount", Figures.Count(amount)).SetPrice("btn_sell", KZMType.Gold, Price)
                .SetButtonEnable("btn_minus", amount > 1).SetButtonEnable("btn_plus", amount < held);
        }

        public void Ok()
        {
            if (!main.Active) return;
            AssetHelper.SetCount(id, AssetHelper.GetCount(id) - amount);
            GameEvent.Publish(GOLD_OBTAIN, 0, Price, UITools.GetPosition(main));
            GameEvent.Publish(STORAGE_UPDATE);
            Close();
        }

        public void Close() => main.Active = false;
    }

    /// <summary>The materials of an expansion fly into the gauge.</summary>
    [Record]
    public class UPGRADE_ANIM
    {
        const float Seconds = .5f, Faded = .3f;

        public SceneObject parent = null!, item = null!, end = null!;

        Action? arrived;

        [Runtime] public bool Flying => arrived != null;

        public void Play(IEnumerable<UIMaterialSlot> slots, Action arrived)
        {
            this.arrived = arrived;
            foreach (var slot in slots)
            {
                var icon = item.Copy(parent, active: true);
                icon.Get<Sprite>()!.Image = slot.Widgets.GetSprite("img_icon")!.Image;
                icon.WorldPosition = slot.Object.WorldPosition;
                icon.ScaleTo(Faded, Seconds);
                icon.Get<Sprite>()!.FadeTo(Faded, Seconds);
                icon.MoveTo(end.WorldPosition, Seconds).Eased(Ease.InOutQuint).OnFinished(() => icon.Destroy());
            }
            Tweens.Sequence(parent).Wait(Seconds).Call(Arrive);
        }

        /// <summary>Forgets those that were still flying when the popup closed.</summary>
        public void Reset() => arrived = null;

        void Arrive()
        {
            arrived?.Invoke();
            arrived = null;
            end.CompleteTweens();
            end.PunchScale(new(.2f), .3f);
            if (UI.GameObjectPool.Instance.Create("ui_obtain_complete") is not { } stars) return;
            stars.SetParent(parent);
            stars.WorldPosition = end.WorldPosition;
            stars.Scale = Vector3.One;
        }
    }

    protected override void Start() => GameEvent.Receive(GOODS_OBTAIN, STORAGE_UPDATE).Where(_ => Running).Subscribe(_ => Refresh()).AddTo(this);

    /// <summary>From the HUD, also on a map without a barn: what it holds is in the record.</summary>
    public void Open(int tab)
    {
        select_tab = tab;
        Open(SceneTown.Instance.FindBuildingWork<BuildingWorkBarn>(BuildingIds.Barn) ?? new BuildingWorkBarn());
    }

    public void Open(BuildingWorkStorage work)
    {
        this.work = work;
        upgrade.main.Active = false;
        upgrade_anim.Reset();
        Begin();
        capacity.Build(work);
        tab.onSelect = SelectTab;
        SelectTab(Math.Max(0, select_tab));
    }

    public override void Close()
    {
        GameEvent.Publish(POPUP_STORAGE_CLOSE, count: 1);
        base.Close();
    }

    public override void Esc()
    {
        if (upgrade.main.Active || sell.main.Active) OnSelectAny();
        else OnClose();
    }

    public void SelectTab(int index)
    {
        select_tab = index;
        tab.Show(index);
        sell.Close();
        list.Build(work.GetInventory()!, reset: true, index);
    }

    void Refresh()
    {
        list.Build(work.GetInventory()!, reset: false, select_tab);
        if (!upgrade_anim.Flying) capacity.Build(work);
        if (sell.main.Active) sell.Count(0);
    }

    public void OnSelect(SceneObject cell)
    {
        int id = list.IdOf(cell);
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(id)).AddLine().AddDescription(AssetHelper.GetInformation(id)).End()
            .Show(cell, tooltipOffset);
    }

    public void OnSelectAny() => sell.main.Active = upgrade.main.Active = false;

    public void OnSellOpen(SceneObject cell)
    {
        int id = list.IdOf(cell);
        if (AssetHelper.GetSalePrice(id) > 0) sell.Open(id);
        else UIToast.Message(Localization.Get("storage.not_for_sale"));
    }

    public void OnSellCount(int delta) => sell.Count(delta);
    public void OnSell() => sell.Ok();

    public void OnStorageUpgradeOpen()
    {
        sell.Close();
        if (work.IsLast()) UIToast.Message(Localization.Get("storage.largest"));
        else upgrade.Open(work, work.GetNext()!);
    }

    void LogExpansion(StorageData step)
    {
        AzureClient.AZRequestData spent = new(), left = new();
        foreach (var need in step.material)
        {
            spent.AddNumber($"{need.id}", need.count);
            left.AddNumber($"{need.id}", AssetHelper.GetCount(need.id));
        }
        LogEvent.GetGameLogItem().AddString("type", "STORAGE_UPGRADE").AddObject("data", spent).AddObject("total", left)
            .AddNumber("level", step.level).AddClass(upgrade).AddTimeStamp().Send(immediate: false);
    }

    public void OnStorageUpgrade()
    {
        if (!upgrade.main.Active || work.GetNext() is not { } next || !upgrade.materials.Check()) return;
        upgrade_anim.Play(upgrade.main.GetAllBelow<UIMaterialSlot>(), () => capacity.Build(work));
        upgrade.main.Active = false;
        upgrade.materials.Spend();
        GameEvent.Publish(STORAGE_UPGRADE, next.level, 1);
        LogExpansion(next);
        work.SetLevel(next.level);
        // Once more, for those who ask the record instead of the event.
        GameEvent.Publish(STORAGE_UPGRADE, next.level, 1);
        GameEvent.Publish(STORAGE_UPDATE);
        work.ChangeState();
        SoundManager2.Instance.Play("upgrade_1");
        if (stars == null) return;
        stars.Active = false;
        stars.Active = true;
    }
}
