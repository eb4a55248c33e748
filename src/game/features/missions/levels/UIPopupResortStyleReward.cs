using System.Collections;
using Engine;

namespace TOWN;

/// <summary>What a new town rank brings, a page at a time: more guests, more workshops, more services.</summary>
public class UIPopupResortStyleReward : UIPopupBase
{
    const float GuestSeconds = 1, SecondsPerCell = .5f;
    const int Products = 0, Services = 1, Others = 2;

    [Record]
    public class GUEST : PANEL
    {
        const int MostFaces = 5;

        public UIRepeater grid = null!;
        public Label count = null!;

        /// <summary>A face for each guest, as far as they fit in a row.</summary>
        public void Build(int more)
        {
            int faces = Math.Min(more, MostFaces);
            count.Text = Figures.Gain(more);
            grid.Get<Flow>()!.Columns = faces;
            grid.Show(Enumerable.Range(0, faces), face => face, (_, _) => { }).PopIn();
        }
    }

    [Record]
    public class BUILDING : PANEL
    {
        const int CellsInRow = 5;

        public UIRepeater grid = null!;

        List<SceneObject> list = [];

        public int GetListCount() => list.Count;
        public string GetUpdateName(int main, int sub) => BuildingGroups.Title($"{main}_{sub}");
        public string GetUpdateResource(int main, int sub) => BuildingGroups.Icon($"{main}_{sub}");

        public void Build(int type, DecoScoreData next)
        {
            var groups = Buildable(next.rank).Where(raised => IsOfType(raised.Data, type))
                .AggregateBy(raised => BuildingGroups.KeyOf(raised.Data), 0, (sum, raised) => sum + raised.Offset).ToList();
            grid.Get<Flow>()!.Columns = Math.Clamp(groups.Count, 1, CellsInRow);
            list = grid.Show(groups, group => group.Key, (cell, group) => cell
                .SetText("txt_title", BuildingGroups.Title(group.Key)).SetText("txt_count", Figures.Gain(group.Value))
                .SetAtlasImage("img_icon", BuildingGroups.Icon(group.Key)));
            list.PopIn();
        }
    }

    public GUEST guest = new();
    public BUILDING building = new();
    public SceneObject CompleteButton = null!;
    public Label title = null!;

    bool complete;

    static IEnumerable<(BuildingData Data, int Offset)> Buildable(int rank) =>
        Raised(rank).Where(raised => raised.Data.level <= UserHelper.GetRank());

    /// <summary>What the shop of the shown map sells more of from a town rank on.</summary>
    public static IEnumerable<(BuildingData Data, int Offset)> Raised(int rank) => BuildingGroups.RaisedAt(rank)
        .Where(raised => raised.Offset > 0 && UIWidgetBuilding.IsSoldOn(SceneTown.map_id, raised.Data));

    static bool IsOfType(BuildingData data, int type) => type switch
    {
        Products => data.category == 1,
        Services => data.category == 2,
        Others => data.category is 3 or 6 or 7,
        _ => true,
    };

    public void Open(DecoScoreData prev, DecoScoreData next)
    {
        CompleteButton.Active = false;
        guest.Close();
        building.Close();
        IconSetting(next);
        StopRoutines();
        StartRoutine(_Play(next));
        Begin();
    }

    public void IconSetting(DecoScoreData data) =>
        Widgets.SetEmblem("img_tier_back", data).SetText("txt_title", data.name);

    IEnumerator _Play(DecoScoreData next)
    {
        yield return null;
        if (next.guest_offset > 0)
        {
            guest.Open();
            guest.Build(next.guest_offset);
            yield return Page(guest, "109 More guests", GuestSeconds);
        }
        foreach (var (type, heading) in ((int, string)[])[(Products, "472 More workshops"), (Services, "111 More service buildings")])
        {
            if (!Buildable(next.rank).Any(raised => IsOfType(raised.Data, type))) continue;
            building.Open();
            building.Build(type, next);
            yield return Page(building, heading, building.GetListCount() * SecondsPerCell);
        }
        Close();
    }

    IEnumerator Page(PANEL page, string heading, float seconds)
    {
        title.Text = Localization.Get(heading);
        complete = false;
        yield return seconds;
        CompleteButton.Active = true;
        while (!complete) yield return null;
        page.Close();
        CompleteButton.Active = false;
    }

    public void OnOk() => complete = true;
    public void Close() => End(false);
    public void OnClose() => Close();
    public override void Esc() => Close();
}
