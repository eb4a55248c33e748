using Engine;

namespace TOWN;

/// <summary>The fee page: what each kind of service earns in a day, beside the box in which it gathers.</summary>
public class UIPopupMypageServiceFee : UIMyPageMenu
{
    public REUSE_LIST list = new();
    public GetFees getFees = null!;
    /// <summary>The window that lists the buildings of one kind.</summary>
    public SceneObject detail = null!;
    public ReuseGrid detail_grid = null!;
    /// <summary>The window that tells about one kind.</summary>
    public SceneObject infoTooltip = null!;

    /// <summary>The buildings of one kind, in the order in which they were built.</summary>
    public sealed record Kind(BuildingData Data, List<BuildingWorkServiceOrder> Buildings)
    {
        public int Fee => Buildings.Sum(work => work.Fee);
    }

    [Record]
    public class REUSE_LIST
    {
        public ReuseGrid grid = null!;

        /// <summary>What all service buildings of the town earn in a day.</summary>
        public int FeesTotal { get; set; }
        public float FeesPerMin => FeesTotal / (float)TimeSpan.MinutesPerDay;

        public TypedList<Kind> Kinds => field ??= new(grid, (row, kind) => row
            .SetAtlasImage("img_icon", kind.Data.resource).SetText("txt_name", kind.Data.name)
            .SetText("txt_lv", StepOf(kind.Buildings[0]) is { } step ? Figures.Level(step) : "")
            .SetText("txt_count", $"x {kind.Buildings.Count}").SetText("txt_fee", Figures.Number(kind.Fee)));

        public void Build()
        {
            Kinds.Show(SceneTownServiceFee.Instance.GetBuildings().Select(one => one.work).Where(work => work != null)
                .OrderByDescending(work => work.Fee).ThenBy(work => work.building.Index)
                .GroupBy(work => work.building.data!).Select(same => new Kind(same.Key, [.. same])));
            FeesTotal = Kinds.Items.Sum(kind => kind.Fee);
        }
    }

    TypedList<BuildingWorkServiceOrder> Details => field ??= new(detail_grid, (row, work) => row
        .SetAtlasImage("img_icon", work.building.data!.resource).SetText("txt_name", work.building.data.name)
        .SetText("txt_level", StepOf(work) is { } step ? Figures.Level(step) : Localization.Get("218 MAX"))
        .SetText("txt_fee", Figures.Number(work.Fee)));

    static int? StepOf(BuildingWorkServiceOrder work) =>
        work is BuildingWorkServiceBuilding { upgrade_data: { } upgrade } ? upgrade.step : null;

    public override void Open()
    {
        list.Build();
        getFees.Work(true);
        Widgets.SetActive("btn_lobby", UIPopupMyPageCustomUpgrade.NextStep() != null)
            .SetActive("btn_look", SceneTown.Instance.FindBuildingWorkResort()?.finest > BuildingWorkResort.FirstStyle);
    }

    public override void Close()
    {
        OnDetailClose();
        OnCloseInfoTooltip();
        getFees.Work(false);
    }

    public override bool ESC()
    {
        if (infoTooltip.Active) OnCloseInfoTooltip();
        else if (detail.Active) OnDetailClose();
        else return true;
        return false;
    }

    public void OnReward()
    {
        if (SceneTown.Instance.FindBuildingWorkResort() == null) return;
        getFees.OnCollectFees();
        SoundManager2.Instance.Play("pickup_2");
    }

    public void OnDetailOpen(SceneObject row)
    {
        var kind = list.Kinds.ItemOf(row);
        detail.Active = true;
        detail.GetWidgetHelper().SetText("txt_title", kind.Data.name)
            .SetText("txt_build_count", Localization.Format("fees.count", kind.Buildings.Count));
        Details.Show(kind.Buildings.OrderByDescending(work => StepOf(work) ?? 0));
    }

    public void OnDetailClose() => detail.Active = false;

    public void OnGoBuilding(SceneObject row)
    {
        var building = Details.ItemOf(row).building;
        mypage.Close();
        SceneTown.Instance.GlideTo(building, forced: true);
    }

    public void OnTouchServiceList(SceneObject row)
    {
        var data = list.Kinds.ItemOf(row).Data;
        infoTooltip.Active = true;
        infoTooltip.GetWidgetHelper().SetText("txt_title", data.name).SetAtlasImage("img_building", data.resource)
            .Get<UIBuildingFacts>("wdg_facts")!.Show(data);
    }

    public void OnCloseInfoTooltip() => infoTooltip.Active = false;

    public void OnPressTimeTooltip(SceneObject time) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get("fees.time")).End()
            .Show(time, new(0, 30, 0));

    public void OnLobbyLook()
    {
        mypage.Close();
        UIPageManager.Instance.Open(UIPageLobbyCustomize.Page);
    }

    public void OnLobbyUpgrade()
    {
        mypage.Close();
        UIPopupMyPageCustomUpgrade.OfferNextStep();
    }
}
