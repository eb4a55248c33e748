namespace TOWN;

/// <summary>What a visitor learns of a service or a decoration that he has tapped.</summary>
public class UIPopupBuildingInfo : UIPopupOfSelection
{
    public UIBuildingFacts facts = null!;

    public void Open(BuildingBase building)
    {
        var data = building.data!;
        Widgets.SetAtlasImage("img_building", data.resource).SetText("txt_title", data.name)
            .SetImageColor("img_grade", ColorPool.Instance.grade.list.Get(data.grade - 1, Engine.Color.White))
            .SetText("txt_upgrade_step", StepOf(data));
        facts.Show(data);
        Begin();
    }

    static string StepOf(BuildingData data)
    {
        var steps = (data as BuildingServiceData)?.upgrades ?? [];
        if (steps.Find(step => step.id == data.id) is not { } own) return "";
        return own == steps[^1] ? Localization.Get("218 MAX") : Figures.Level(own.step);
    }
}
