using Engine;
using R3;
using TOWN;
using static GameEvent.BEHAVIOUR;

/// <summary>The town's rank and the score of its buildings. Pressed, it tells more in a bubble.</summary>
public class UIWidgetDecoScore : Component
{
    public Label rank = null!, score = null!;
    public Slider score_slider = null!;
    public POPUP popup = new();

    [Record]
    public class POPUP
    {
        public SceneObject main = null!, score = null!;
    }

    static DecoScoreData? Reached => GameDatabase.Instance.deco_scores.FindLast(row => row.rank <= UserHelper.GetTownRank());

    protected override void Start() => GameEvent.Receive(BUILDING_BUILD, RESORT_SCORE, LOAD_COMPLETE).Subscribe(_ => UpdateUI()).AddTo(this);
    protected override void OnEnable() => UpdateUI();

    public void UpdateUI()
    {
        if (SceneTown.Instance == null || Reached is not { } row) return;
        int points = SceneTown.Instance.GetBuildingScore();
        int goal = row.exp + row.exp_total;
        rank.Text = Localization.Format("hud.town_rank", row.rank);
        score.Text = row.exp_total > 0 ? $"{points:N0}/{goal:N0}" : $"{points:N0}";
        score_slider.Value = row.exp_total > 0 ? Math.Min(1, points / (float)goal) : 1;
    }

    public void OnClick()
    {
        if (popup.main.Active || Reached is not { } row) return;
        popup.main.Active = true;
        popup.score.GetWidgetHelper().SetText("txt_0", row.rank).SetText("txt_1", $"{SceneTown.Instance.GetBuildingScore():N0}")
            .SetText("txt_3", row.guest);
    }
}
