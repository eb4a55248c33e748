using System.Collections;
using Engine;
using USER;

namespace TOWN;

/// <summary>The ladder of town ranks, a map at a time, and where the player stands on it.</summary>
public class UIPopupTownRank : UIPopup
{
    public const string Layout = "town_rank_ladder";

    const int MostRows = 61, SecondMapChapter = 950001, StepsUntilArrows = 5;

    [Record]
    public class MAP_BACKGROUND
    {
        public int id;
        public SceneObject root = null!;
    }

    public SceneObject info = null!, default_map_pin = null!;
    public ReuseGrid list = null!;
    public Label mapName = null!;
    public List<MAP_BACKGROUND> map_background = [];
    public SceneObject[] map_change_arrow = [];

    int currentMapIndex = -1;

    TypedList<DecoScoreData> Rows => field ??= new(list, Paint);
    List<DecoScoreData> Ladder => GameDatabase.Instance.map_deco_scores[currentMapIndex];
    int Rank => UserHelper.GetTownRank(currentMapIndex);

    public override void Open()
    {
        StopRoutines();
        StartRoutine(Chime());
        currentMapIndex = SceneTown.map_id;
        ReOpen();
        foreach (var arrow in map_change_arrow)
            arrow.Active = User.current.chapter.GetIndex(SecondMapChapter) > StepsUntilArrows;
        Begin();
    }

    static IEnumerator Chime()
    {
        yield return 1f;
        SoundManager2.Instance.Play("open_1");
    }

    public void ChangeTownMap(SceneObject gameObject)
    {
        int maps = UserHelper.GetMapCount(), way = StringUtility.GetIndex(gameObject.Name) == 0 ? -1 : 1;
        currentMapIndex = (currentMapIndex + way + maps) % maps;
        ReOpen();
    }

    public void ReOpen()
    {
        mapName.Text = TownMap.NameOf(currentMapIndex);
        foreach (var background in map_background) background.root.Active = background.id == currentMapIndex;
        default_map_pin.Active = currentMapIndex == SceneTown.map_id;
        PaintHeader();
        Rows.Show(Ladder.Take(MostRows));
        list.BringIntoView(Math.Max(0, Ladder.FindLastIndex(row => row.rank == Rank)), place: 0);
    }

    void PaintHeader()
    {
        var held = Ladder.At(Rank);
        int points = UserHelper.GetTownExp(currentMapIndex), needed = held.exp + held.exp_total;
        bool top = held.exp_total < 1;
        info.GetWidgetHelper().SetEmblem("img_icon_back", held).SetText("txt_name", held.name)
            .SetImageFill("img_gauge", top ? 0 : MathF.Min(1, points / (float)needed))
            .SetText("txt_exp", top ? Localization.Get("218 MAX") : $"{points:N0}/{needed:N0}");
    }

    void Paint(UIWidgetHelper row, DecoScoreData data) =>
        row.SetEmblem("img_icon_back", data).SetText("txt_name", data.name)
        .SetText("txt_rank", Localization.Format("hud.town_rank", data.rank))
        .SetActive("img_complete", data.rank < Rank).SetActive("img_now", data.rank == Rank);
}
