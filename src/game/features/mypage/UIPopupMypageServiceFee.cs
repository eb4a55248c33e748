using Engine;

namespace TOWN;

/// <summary>The fee page: what each kind of service earns in a day, beside the box in which it gathers.</summary>
public class UIPopupMypageServiceFee : Component
{
    public REUSE_LIST list = new();
    public GetFees getFees = null!;

    [Record]
    public class REUSE_LIST
    {
        public ReuseGrid grid = null!;

        /// <summary>What all service buildings of the town earn in a day.</summary>
        public int FeesTotal { get; set; }
        public float FeesPerMin => FeesTotal / (float)TimeSpan.MinutesPerDay;

        public void Build()
        {
            var kinds = SceneTownServiceFee.Instance.GetBuildings().Select(one => one.work).Where(work => work != null)
                .OrderByDescending(work => work.Fee).ThenBy(work => work.building.Index).GroupBy(work => work.building.data!)
                .Select(kind => (Data: kind.Key, Count: kind.Count(), Fee: kind.Sum(work => work.Fee))).ToList();
            FeesTotal = kinds.Sum(kind => kind.Fee);
            grid.Init(kinds.Count, (cell, i) => cell.GetWidgetHelper().SetAtlasImage("img_icon", kinds[i].Data.resource)
                .SetText("txt_name", kinds[i].Data.name).SetText("txt_count", $"x {kinds[i].Count}").SetText("txt_fee", kinds[i].Fee));
        }
    }

    public void Open()
    {
        list.Build();
        getFees.Work(true);
    }
}

/// <summary>The lobby's desk. Its one page is that of the fees.</summary>
public class UIPopupLobby : UIPopup
{
    public UIPopupMypageServiceFee page = null!;

    public override void Open()
    {
        page.Open();
        Begin();
    }

    public override void Close()
    {
        SceneTown.BuildingLandUnselect();
        base.Close();
    }
}
