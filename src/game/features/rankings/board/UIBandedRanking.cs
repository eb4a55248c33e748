using System.Collections;
using Engine;
using GRADE = StarChallengeData.GRADE;

namespace TOWN;

/// <summary>Towns or clans by their rank, under the headings of their bands (the template BandedRanking).</summary>
public class UIBandedRanking : Component
{
    const int Medals = 3, LastNumbered = 999, BandHeight = 54, RowHeight = 58;

    public ReuseGrid grid = null!;

    /// <summary>Sets the arrow of a town's row. Without it there is none.</summary>
    [Runtime] public Action<UIWidgetHelper, RankedPlace>? markMove;
    /// <summary>Hears of the band that was pressed. Without it the bands show no rewards.</summary>
    [Runtime] public Action<GRADE>? onBand;

    sealed record Line(GRADE? Band, RankedPlace? Town);

    TypedList<Line> Lines => field ??= new(grid, Fill) { Height = line => line.Town == null ? BandHeight : RowHeight };

    /// <param name="towns">From the first down.</param>
    /// <param name="bands">Those beyond the last are not listed. Without any, all are.</param>
    /// <param name="isRenewed">The list stays where the player has scrolled to.</param>
    public void Show(IReadOnlyList<RankedPlace> towns, IEnumerable<GRADE>? bands = null, bool isRenewed = false)
    {
        var lines = bands == null
            ? towns.Select(town => new Line(null, town))
            : bands.Where(band => band.start <= towns.Count).OrderBy(band => band.start).SelectMany(band =>
                towns.Take((band.start - 1)..band.end).Select(town => new Line(null, town)).Prepend(new(band, null)));
        Lines.SayWhyEmpty("board.nobody");
        if (isRenewed) Lines.Update(lines);
        else Lines.Show(lines);
    }

    /// <summary>The towns have not come. What is listed already stays.</summary>
    public void Fail()
    {
        Lines.SayWhyEmpty(SocialService.Unreachable);
        Lines.Refresh();
    }

    void Fill(UIWidgetHelper row, Line line)
    {
        row.Object.Name = line.Town?.id ?? $"band_{line.Band!.start}";
        row.SetActive("wdg_band", line.Town == null).SetActive("wdg_town", line.Town != null);
        if (line.Town != null) Paint(row, line.Town).SetActive("btn_visit", CanVisit(line.Town));
        else row.SetText("txt_band", Leagues.Text(line.Band!.title))
            .SetRewards("wdg_rewards", onBand == null ? [] : Item.Merge(line.Band.rewards));
    }

    /// <summary>Fills the template RankedTown.</summary>
    public virtual UIWidgetHelper Paint(UIWidgetHelper row, RankedPlace town)
    {
        row.SetActive("wdg_move", markMove != null).SetActive("img_me", town.IsMine);
        markMove?.Invoke(row, town);
        return PaintPlace(row, town);
    }

    public static UIWidgetHelper PaintPlace(UIWidgetHelper row, RankedPlace town) => row
        .SetAtlasImage("img_rank", $"top_rank_{Math.Clamp(town.rank, 1, Medals)}")
        .SetActive("img_rank", town.rank <= Medals)
        .SetText("txt_rank", town.rank > LastNumbered ? "···" : $"{town.rank}")
        .SetText("txt_name", town.name).SetText("txt_score", $"{town.score:N0}");

    /// <param name="move">1 for up, -1 for down; nobody leaves the league at either end.</param>
    public static void ShowMove(UIWidgetHelper row, LeagueTable league, int tier, int move)
    {
        bool up = move > 0 && tier < league.Top, down = move < 0 && tier > league.Lowest;
        row.SetActive("img_up", up).SetActive("img_down", down).SetActive("wdg_equal", !up && !down);
    }

    public void OnVisit(SceneObject button) => Visit(Lines.ItemOf(button).Town!);
    protected virtual bool CanVisit(RankedPlace town) => !town.IsMine;
    protected virtual void Visit(RankedPlace town) => GameSparksContents.Instance.visit.VISIT_TOWN(town.id);
    public void OnRewardView(SceneObject band) => onBand?.Invoke(Lines.ItemOf(band).Band!);
}

/// <summary>The best of a week or a month that has ended, and the player's own place (the template Podium).</summary>
public class UIPodium : Component
{
    const float Seconds = .3f, Smallest = .1f;

    public UIRepeater high_scores = null!;
    public SceneObject mine = null!;

    public void Show(PeriodResult result, StarChallengeData league)
    {
        Object.GetWidgetHelper().SetAtlasImage("img_league", league.resource)
            .SetText("txt_league", Leagues.Text(league.challenge_title));
        high_scores.Show(result.rankers, (slot, town) => UIBandedRanking.PaintPlace(slot, town));
        UIBandedRanking.PaintPlace(mine.GetWidgetHelper(), result.mine);
    }

    /// <summary>The icons of what the own place pays.</summary>
    public List<SceneObject> GetRewardList() => [.. Object.GetWidgetHelper().GetObject("wdg_rewards")!.Children.Where(icon => icon.Active)];

    /// <summary>Lets one after the other spring up.</summary>
    public IEnumerator Reveal()
    {
        List<SceneObject> slots = [.. high_scores.Object.Children.Where(slot => slot.Active), mine];
        foreach (var slot in slots) slot.Get<Widget>()!.Alpha = 0;
        foreach (var slot in slots)
        {
            slot.CompleteTweens();
            slot.Get<Widget>()!.Alpha = 1;
            slot.ScaleFrom(new(Smallest, Smallest, 1), Seconds).Eased(Ease.InOutBack);
            if (slot != mine) yield return Seconds;
        }
    }
}
