using Engine;

namespace TOWN;

/// <summary>The older HUD's button that turns the view to the airport. It is marked until there is one.</summary>
public class UIWidgetAirport : UIWidgetAbleBase
{
    const int OpeningLevel = 10;

    public SceneObject mark = null!;

    protected override void Awake() => open_level = OpeningLevel;

    protected override void Update()
    {
        if (mark.Active && SceneTown.owner && SceneTown.done && SceneTown.Instance.FindBuildingWorkAirport() != null)
            mark.Active = false;
    }

    public void OnGameEventNotify(string tag, int id, int count, int[] args)
    {
        if (tag == GameEventTag.RANK_UP && args[0] >= open_level) main.Active = true;
    }

    public void OnFocus() => SceneTown.Instance.FocusAirport();
}
