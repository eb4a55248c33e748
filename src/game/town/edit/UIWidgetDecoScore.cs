using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

/// <summary>The town's rank and score while the player arranges it. Pressed, it tells what the rank brings.</summary>
public class UIWidgetDecoScore : Component
{
    public Slider score_slider = null!;
    public SceneObject popup = null!;

    protected override void Start() =>
        GameEvent.Receive(BUILDING_BUILD, RESORT_SCORE, DECO_SCORE_CALC).Bursts(100).Subscribe(_ => UpdateUI()).AddTo(this);

    protected override void OnEnable() => UpdateUI();
    protected override void OnDisable() => OnRelease();

    public void UpdateUI()
    {
        var ranks = GameDatabase.Instance.deco_scores;
        var (row, score) = (ranks.FindLast(row => row.rank <= UserHelper.GetTownRank()) ?? ranks[0], UserHelper.GetTownExp());
        var next = ranks.Find(other => other.rank == row.rank + 1);
        score_slider.Value = next == null ? 1 : Math.Clamp((float)score / next.exp, 0, 1);
        Object.GetWidgetHelper().SetText("txt_rank", row.name).SetText("txt_value", next == null ? $"{score:N0}" : $"{score:N0} / {next.exp:N0}")
            .SetText("txt_details", Localization.Format("land.score", row.rank, row.guest));
    }

    public void OnPress() => popup.Active = true;
    public void OnRelease() => popup.Active = false;
}
