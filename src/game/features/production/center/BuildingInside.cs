using Engine;

namespace TOWN;

/// <summary>
/// A building that works without standing in the town: it has its entity and its record, but no model. Such are the workshops and factories
/// inside the work center, and what has to go on while the other map is shown.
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
        goWork = data is not BuildingProductData ? BuildingModels.KindOf(data!).Copy(Object).Get<BuildingWork>()!
            : data.sub_category == 0 ? Object.Add<BuildingWorkFactory>() : Object.Add<BuildingWorkProduct4>();
        goWork.Init(this);
        if (IsOwner) goWork.Load();
        else goWork.Visit();
    }
}
