using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The price, the payment, and the next copy of a row.
public partial class UIPageStore
{
    const int Production = 1, Service = 2, Decoration = 4;

    /// <summary>The price, or the copies left in storage.</summary>
    [Record]
    public class COST
    {
        public Engine.Widget main = null!;
        public Sprite type = null!;
        public Label name = null!, count = null!;
        public Color use_count_color, un_use_count_color;

        public void Show(string caption, string icon, int amount, bool enough)
        {
            UIAtlasManager.Instance.Set(type, icon);
            name.Text = Localization.Get(caption);
            count.Text = $"{amount:N0}";
            SetCountUseColorSetting(enough);
        }

        public void SetCountUseColorSetting(bool isUse) => count.Color = isUse ? use_count_color : un_use_count_color;
    }

    static TownGlobalSetting Setting => TownGlobalSetting.Instance;

    /// <summary>Of the next copy, as its card in the shop names it.</summary>
    public CostData GetCost(Building building)
    {
        var offer = new ShopOffer(building.data!);
        return offer.Free ? new(offer.Price.type, 0) : offer.Price;
    }

    public virtual void UpdateCost()
    {
        if (current == null) return;
        cost.main.Alpha = current.OnceLanded ? 0 : 1;
        if (isStorage)
        {
            cost.Show("121 Storage", "icon_storage", Stored(current.ID), true);
            return;
        }
        var price = GetCost(current);
        cost.Show("229 Buy", AssetHelper.GetResource((int)price.type), price.count, AssetHelper.GetCount((int)price.type) >= price.count);
    }

    public override void OnOk()
    {
        if (current == null || !isCurrent()) return;
        current.Placement.CheckLandable(current);
        if (!current.Landable || !current.OnceLanded && !current.data!.EnableCurrentMap) SayWhyNot(current);
        else if (current.OnceLanded) Build(current);
        else if (isStorage) Rebuild(current);
        else if (current.data!.type == Decoration) BuyDeco(current, true);
        else BuyFirst(current);
    }

    public void BuyFirst(Building building) => Pay(building, GetCost(building), "시설상점 건물구매");

    public void BuyDeco(Building building, bool default_cost) =>
        Pay(building, !default_cost && building.data is BuildingDecoData deco ? deco.make_cost : GetCost(building), "시설상점 꾸미기 구매");

    /// <summary>Cash is only taken after a question. VIP coins that are lacking can be made up for with it.</summary>
    void Pay(Building building, CostData price, string logAs)
    {
        if (price.count == 0) BuildFirst(building, price);
        else if (!AssetHelper.CheckCurrency(price))
        {
            if (price.type == KZMType.VipCoin) UIPopupDecoPurchase.Offer(price.count, Charge);
        }
        else if (price.type == KZMType.BlueStone) Ask();
        else Charge(price);

        void Ask()
        {
            string question = $"{Localization.Get("1474 Buy this building for cash?").Replace('@', '\n')}\n[i:cash] {price.count:N0}";
            UIPopupRoot.Activate<UIPopupMessage>("message")!
                .Open(Localization.Get("451 Notice"), question, () => Charge(price), true);
        }

        void Charge(CostData amount)
        {
            // The placing may have been called off while the question stood.
            if (building == null || building != current || !AssetHelper.CheckCurrency(amount)) return;
            if (amount.type == KZMType.BlueStone) Cash.Spend(amount.count, logAs, building.ID, this);
            else GameEvent.Use(amount);
            BuildFirst(building, amount);
        }
    }

    /// <summary>Puts down what has been paid for.</summary>
    public void BuildFirst(Building building, CostData price)
    {
        var data = building.data!;
        // The record knows a decoration by its place alone, so that no construction could be found again.
        bool atOnce = data.time < 1 || Town2.IsDecoration(data.id);
        if (!atOnce) BeginConstruction(building);
        SoundManager2.Instance.Play(atOnce ? "pop_3" : "repair_1");
        Install(building, isRebuild: false);
        if (data.type == Decoration) LogEvent.Send("InstallDecoItem", "id", data.id, "currency", price.type, "cost", price.count);
        GameSparksContents.Instance.item_book.Obtain(data.id, true);
        User.me.service_limit_release.Add(data);
        if (price.count > 0)
        {
            UIGameToast.Instance.Begin();
            UIGameToast.Instance.Add((int)price.type, -price.count, building.Object);
            UIGameToast.Instance.End();
        }
        if (atOnce) building.AnnounceBuilt();
        // Paths and fences are laid as fast as one can click. Of anything else a double click would buy the next copy unseen.
        if (price.count > 0 && !data.continuous) Pointer.Renew(ok_button);
        GoOn(building, OffersAnother(data));
    }

    public void BuildDeco(Building building, CostData price) => BuildFirst(building, price);

    static void BeginConstruction(Building building)
    {
        bool further = building.data!.Type == KZMBuilding.PRODUCT && BuildingHelper.GetBuildCount(building.ID, true) > 0;
        long duration = building.data.time * TimeSpan.TicksPerSecond * (further ? Math.Max(1, Setting.etc.extend_build_add_multiply) : 1);
        User.me.construct.Add(building.Index, SyncTimeControl.Instance.date_time_now + duration, false, duration);
        GameEvent.Publish(BUILDING_BUILD_WORKING_START, building.ID, 1);
    }

    static bool OffersAnother(BuildingData data)
    {
        int level = UserHelper.GetRank();
        if (level < Setting.town.build_continue_rank || data.id == SceneTown.free_object) return false;
        if (data.category == Production || data is { category: Service, continuous: false }) return false;
        return data.category == Decoration
            || BuildingHelper.GetBuildCount(data.id, true) < BuildingHelper.GetBuildTotal(level, UserHelper.GetTownRank(), data.id);
    }

    /// <summary>Puts down a copy from the storage, free and at once.</summary>
    public void Rebuild(Building building)
    {
        if (Stored(building.ID) < 1)
        {
            Say("883 None in storage.");
            return;
        }
        if (FromNormalStorage) User.me.building.AddCount(building.ID, -1);
        else User.me.building_storage.RemoveCount(storage_key, building.ID, 1);
        isStorage = (stack_log_data[building.ID] = Stored(building.ID)) > 0;
        SoundManager2.Instance.Play("pop_3");
        Archive.Instance.WorkTakeOut(building.Index, building.ID);
        Install(building, isRebuild: true);
        building.AnnounceBuilt();
        // An improved one is upgraded as before.
        if (building.goWork is BuildingWorkServiceBuilding work) GameEvent.Publish(SERVICE_BUILDING_COUNT, work.StepReached, 1);
        GoOn(building, isStorage);
    }

    public void Build(Building building)
    {
        building.Placement.Land(building, true, true);
        building.Save();
        Leave();
    }

    void Install(Building building, bool isRebuild)
    {
        building.Placement.Land(building, true, false);
        building.Init(building.ID, true);
        building.Construct(isRebuild);
        SceneTown.BuildingLandUnselect();
        building.Save();
        building.RaiseDust();
        last_install_offset = building.tilePos - last_install_position;
        last_install_position = building.tilePos;
    }

    /// <summary>Takes the next copy in hand where the row goes on, or ends the placing.</summary>
    void GoOn(Building placed, bool another)
    {
        // A popup that the new building has brought up has closed the page.
        if (isCurrent())
        {
            if (another) TakeNext(placed);
            else Leave();
        }
        GameEvent.Publish(DECO_SCORE_CALC);
    }

    void TakeNext(Building placed)
    {
        if (Town2.IsDecoration(placed.ID)) Town.DecoAdd(placed.ID, placed.Object.WorldPosition, placed.direction, false);
        else Town.BuildingAdd(placed.ID, placed.Object.WorldPosition, placed.direction, false);
        var copy = Selected!;
        copy.Placement.MoveToSameTypeContinueTilePos(copy, last_install_offset);
        copy.Placement.CheckLandable(copy);
        CheckBuildingSelect();
        NameEnd("156 Done");
        KeepInView(copy);
    }
}
