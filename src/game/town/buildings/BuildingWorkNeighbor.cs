using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A piece whose look depends on the pieces beside it. Its model runs along x, with the nodes HUB, LEFT and RIGHT; a second copy of it
/// lies across, and so four nodes make the sixteen looks.
/// </summary>
public class BuildingWorkNeighbor : BuildingWork
{
    protected const int AlongX = 1 | 4;

    /// <summary>Clockwise, in the order of their bits.</summary>
    static readonly Vector2[] Sides = [-Vector2.UnitX, Vector2.UnitY, Vector2.UnitX, -Vector2.UnitY];

    /// <summary>It is being taken away: the others no longer join it.</summary>
    [Runtime] public bool demolish;

    SceneObject?[] pieces = [];
    Model? _across;

    /// <summary>The sides on which it joins another: 1 towards -x, 2 towards +y, 4 towards +x, 8 towards -y.</summary>
    public int State { get; private set; }

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (Object.FindDeep("LEFT") is { } left && _across == null)
        {
            var right = Object.FindDeep("RIGHT");
            _across = Model.Make(Get<Model>()!.Src, Object);
            _across.Object.Angles = Vector3.UnitY * 90;
            _across.Object.SetLayerDeep(Object.Layer);
            _across.Object.FindDeep("HUB")!.Active = false;
            pieces = [left, _across.Object.FindDeep("LEFT"), right, _across.Object.FindDeep("RIGHT")];
        }
        b.Carry(new ECS.BuildingWorkNeighbor(b as Building, this));
        SetState(0);
        CheckNeighbor(true);
    }

    public override void OnDemolish()
    {
        base.OnDemolish();
        demolish = true;
    }

    public override void OnTransformChanged() => CheckNeighbor(true);

    public override void Select()
    {
        base.Select();
        UnselectOutsideEditMode();
    }

    /// <param name="check_neighbor">The pieces beside it look around as well.</param>
    public virtual void CheckNeighbor(bool check_neighbor)
    {
        if (building is not Building own) return;
        int state = 0;
        for (int side = 0; side < Sides.Length; side++)
        {
            var other = SceneTown.Instance.grid.GetBuilding(own.TileLayer, own.tilePos + Sides[side]);
            if (other == null || other.data == null || !Joins(other.data)) continue;
            state |= 1 << side;
            if (check_neighbor && other.goWork is BuildingWorkNeighbor piece) piece.CheckNeighbor(false);
        }
        Show(state);
    }

    public virtual void SetState(int state) => Show(state);

    protected virtual bool Joins(BuildingData other) =>
        (other.category, other.sub_category) == (building.data!.category, building.data.sub_category);

    /// <summary>The nodes to show for the joints, both as the model sees its sides.</summary>
    protected virtual int NodesFor(int joints) => joints;

    void Show(int state)
    {
        State = state;
        if (_across == null) return;
        int turns = building is Building own ? (int)own.direction : 0;
        int nodes = NodesFor((state | state << 4) >> turns & 15);
        for (int side = 0; side < pieces.Length; side++) pieces[side]!.Active = (nodes >> side & 1) != 0;
        _across.Enabled = (nodes & ~AlongX) != 0;
    }
}

/// <summary>A fence or a hedge. One that stands alone is a straight piece.</summary>
public class BuildingWorkWall : BuildingWorkNeighbor
{
    protected override int NodesFor(int joints) => joints == 0 ? AlongX : joints;
}

public class BuildingWorkRoad : BuildingWorkNeighbor
{
    public override bool Walkable() => true;
}

/// <summary>A piece of floor. It joins only its very like, and its nodes are the rims of the sides on which it ends.</summary>
public class BuildingWorkTile : BuildingWorkNeighbor
{
    public override bool Walkable() => true;
    protected override bool Joins(BuildingData other) => other.id == building.ID;
    protected override int NodesFor(int joints) => ~joints & 15;

    // Whoever tells the joints from outside compares categories only.
    public override void SetState(int state) => CheckNeighbor(false);
}
