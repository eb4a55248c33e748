using Engine;

namespace TOWN;

// Kinds that only have to be told apart.
public class BuildingWorkField : BuildingWork;
public class BuildingWorkCulture : BuildingWorkField;
public class BuildingWorkFishery : BuildingWorkField;
public class BuildingWorkField2 : BuildingWork;
public class BuildingWorkRecipeStorage : BuildingWork;
public class BuildingWorkSushiStorage : BuildingWork;
public class BuildingWorkRestaurant : BuildingWork;
public class BuildingWorkSpecial : BuildingWork;
public class BuildingWorkInn : BuildingWork;
public class BuildingWorkMaterialFactory : BuildingWork;
public class BuildingWorkPlay : BuildingWork;
public class BuildingWorkSpecialServiceCheck : Component;

public class BuildingWorkDecorator : BuildingWork
{
    public bool walk_able;

    public override bool Walkable() => walk_able;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (!walk_able) BuildingHelper.LowBatteryMode(Object);
    }

    public override void Select()
    {
        base.Select();
        UnselectOutsideEditMode();
    }
}

/// <summary>A decoration that shows its next look with every tap. The choice is not saved.</summary>
public class BuildingWorkDecoParasol : BuildingWorkDecorator
{
    public SceneObject[] models = [];
    public Collider[] colliders = [];
    public int model_index;

    public override void Select()
    {
        base.Select();
        if (!SceneTown.owner || SceneTown.Instance.EditMode) return;
        SoundManager2.Instance.Play("select_1");
        if (!building.Landed || models.Length == 0) return;
        model_index = (model_index + 1) % models.Length;
        for (int i = 0; i < models.Length; i++) models[i].Active = i == model_index;
        for (int i = 0; i < colliders.Length; i++) colliders[i].Enabled = i == model_index;
    }
}

public class BuildingWorkAreaLock : BuildingWork
{
    public int area;

    public override void Select() { }
}

/// <summary>Swallows its taps.</summary>
public class BuildingWorkNPCHire : BuildingWork
{
    public KZMJob job;

    public override bool HasCompletedWork() => true;
}

public class BuildingWorkStaff : BuildingWork
{
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_staff");
}

/// <summary>Tells what is to come, until the player has its level.</summary>
public class BuildingWorkDuckIsland : BuildingWork
{
    public override SceneObject? OpenPopup() =>
        UserHelper.GetRank() >= building.data?.level ? null : UIPopupRoot.Instance.Open("town_content_preview", building.ID);
}

public class BuildingWorkEventBoard : BuildingWork
{
    public override void Select()
    {
        base.Select();
        SceneTown.BuildingLandUnselect();
    }
}
