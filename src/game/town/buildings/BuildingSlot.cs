using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>A building that the scene has put at a fixed place, off the grid.</summary>
public class BuildingSlot : BuildingBase
{
    const Attribute Standing = Attribute.ONCELANDED | Attribute.LANDED | Attribute.LANDABLE;

    int BUILDING_USEABLE;

    public BuildingSlot() => attribute = Attribute.None;

    public override void Load(int id, long index, int xy, int z)
    {
        Index = index;
        ID = id;
        Add(Standing);
    }

    public override void Init(int data_id, bool landed)
    {
        BUILDING_USEABLE = TownState.Instance.GetHandle(TownStateID.BUILDING_USEABLE, data_id);
        Add(Standing);
        base.Init(data_id, false);
        LoadModel();
        InitWork();
    }

    public void LoadModel()
    {
        if (!do_not_load_model) StopRoutines();
        ShowModel(() => BuildingModels.Make(data!, Object));
        ReplaceLayer();
        if (goWork != null) goWork = goWork.GetReference(Index);
    }

    public void InitWork() => StartWork(wrapped: GetState() == STATE.COMPLETE);

    public override void Save()
    {
        if (Archive.player_id != User.me.info.player_id) return;
        ForgetLastId(0);
        Archive.Instance.Town2Update(Index, ID, 0, -1);
    }

    public override void ChangeSate() => TownState.Instance.SetValue(BUILDING_USEABLE, GetState() == STATE.DONE);
}

/// <summary>A copy that is only looked at: it has no entity, cannot be selected and is never saved.</summary>
public class BuildingPreview : BuildingBase
{
    protected override void Awake() { }
    public override SceneObject? OpenPopup() => null;
    public override void Select(bool long_press) { }
    public override void Unselect() { }

    public override void Init(int data_id, bool landed)
    {
        (ID, data) = (data_id, GameDatabaseSearch.Building(data_id));
        if (data == null) return;
        LoadModel();
        InitWork();
        if (goCenter != null) goCenter.Angles = Vector3.UnitY * 180;
        attribute = Attribute.ONCELANDED | Attribute.LANDED | Attribute.LANDABLE;
    }

    public void LoadModel() => ShowModel(() => BuildingModels.Make(data!, Object));

    public void InitWork()
    {
        if (goWork == null) return;
        goWork.Init(this);
        goWork.Viewer();
    }
}
