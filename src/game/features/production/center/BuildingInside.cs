using Engine;

namespace TOWN;

/// <summary>
/// A workshop or factory that runs inside the work center: it has its entity and its record, but no model.
/// </summary>
public class BuildingInside : BuildingBase
{
    public static BuildingWork Make(int id, long index, SceneObject parent)
    {
        var building = new SceneObject($"inside_{index}", parent).Add(new BuildingInside
        {
            Index = index,
            attribute = Attribute.None,
            do_not_load_model = true,
        });
        building.InitEntityManager();
        building.Init(id, landed: false);
        return building.goWork!;
    }

    public override void Init(int data_id, bool landed)
    {
        base.Init(data_id, landed);
        goWork = data!.sub_category == 0 ? Object.Add<BuildingWorkFactory>() : Object.Add<BuildingWorkProduct4>();
        goWork.Init(this);
        if (IsOwner) goWork.Load();
        else goWork.Visit();
    }
}
