using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>A building that stands on the town's grid. Only its <see cref="Placement"/> moves it.</summary>
public class Building : BuildingBase
{
    public enum DIRECTION { NORTH, EAST, SOUTH, WEST }

    /// <summary>In <see cref="tilePosOld"/>: there is no place to go back to.</summary>
    public static readonly Vector2 Nowhere = new(-1);

    /// <summary>The plate that stands in for it while its kind lies flat.</summary>
    [Runtime] public SceneObject? goFlat;
    /// <summary>Its lowest tile, or the first side of a piece on the tiles' sides.</summary>
    public Vector2 tilePos;
    /// <summary>The footprint before it is turned.</summary>
    public Vector2 tileSize = Vector2.One;
    public DIRECTION direction = DIRECTION.SOUTH;
    /// <summary>How it stood when it was lifted.</summary>
    [Runtime] public Vector2 tilePosOld;
    [Runtime] public DIRECTION direction_old = DIRECTION.SOUTH;
    /// <summary>The scene has brought it: see <see cref="ScenePieces"/>.</summary>
    [Runtime] public bool of_the_scene;
    /// <summary>The place that the record has.</summary>
    [Runtime] public int xyzOld = -1;

    public BuildingTransform Placement => BuildingTransformHelper.FindTransform(this);
    public Vector2 TileSize => Turned(tileSize);
    public Vector2 Pivot => data == null ? default : Turned(new(data.pivot_x, data.pivot_y));
    public int TileLayer => data == null ? 0 : BuildingHelper.GetLayer(data.category, data.sub_category);
    public int TileArea => data?.area ?? 0;
    public override int xyz => Placement.GetIndex(this) * 10 + (int)direction;

    public Vector2 Turned(Vector2 size) => direction is DIRECTION.EAST or DIRECTION.WEST ? new(size.Y, size.X) : size;

    public override void Load(int id, long index, int xy, int z)
    {
        Index = index;
        ID = id;
        if (GameDatabaseSearch.Building(id) is not { } row) return;
        var placement = BuildingTransformHelper.FindTransform(row);
        tilePos = placement.GetTilePos(xy);
        direction = (DIRECTION)z;
        OnceLanded = true;
        xyzOld = placement.GetIndex(this) * 10 + z;
    }

    public override void Init(int data_id, bool landed)
    {
        base.Init(data_id, landed);
        if (data == null) return;
        LoadModel();
        InitLand(Placement);
        Placement.Land(this, landed, false);
        InitWork();
    }

    /// <summary>Turns it into another building on the same pivot, and saves that.</summary>
    public void Become(int data_id)
    {
        var pivot = tilePos + Pivot;
        Placement.Land(this, false, false);
        Init(data_id, true);
        var place = pivot - Pivot;
        Placement.Land(this, false, false).MoveTile(this, place.X, place.Y, false).Land(this, true, false);
        Save();
    }

    public void InitLand(BuildingTransform placement)
    {
        tileSize = new(data!.x, data.y);
        tilePosOld = tilePos;
        direction_old = direction;
        placement.Move(this).CheckLandable(this).UpdateDirection(this, false);
    }

    public void LoadModel()
    {
        bool site = !IsDamaged && GetState() == STATE.INSTALL;
        ShowModel(() => site ? BuildingModels.Site(data!, Object) : BuildingModels.Make(data!, Object));
        if (goWork == null || !goWork.HasFlatMode())
        {
            ReplaceLayer(true);
            return;
        }
        if (IsOwner && OnceLanded && goFlat == null) goFlat = BuildingModels.Flat(data!, goCenter!, Display.building_flat_layer);
        ReplaceLayer();
    }

    public void InitWork()
    {
        // What a scene has fixed can be moved once it has become something else.
        Add(Attribute.TRANSFER | Attribute.LONGPRESS);
        StartWork(wrapped: GetState() == STATE.COMPLETE);
    }

    public override void Demolish(bool save)
    {
        base.Demolish(save);
        if (of_the_scene && IsOwner) ScenePieces.NoteGone(Index);
    }

    public override void Save()
    {
        if (!IsOwner) return;
        ForgetLastId(xyzOld);
        Archive.Instance.Town2Update(Index, ID, xyz, xyzOld);
        xyzOld = xyz;
    }

    public override void Unselect()
    {
        if (OnceLanded) Placement.Land(this, true, true);
        base.Unselect();
    }

    /// <summary>It is put down: its weight presses it together for a moment, and drives the dust out from under its edge.</summary>
    public void RaiseDust()
    {
        const float Margin = .3f, PuffsATile = 4;
        var dust = Particles.Make("dust", Object);
        dust.Frame = new Vector2(tileSize.X, tileSize.Y) - new Vector2(Margin);
        dust.Count = (int)(PuffsATile * (tileSize.X + tileSize.Y) + PuffsATile);
        dust.Object.Destroy(delay: 1.5f);
        if (!IsPaving) Bounce(new(1.06f, .84f, 1.06f));
    }

    public void ShowGrid()
    {
        if (SceneTown.done && goFlat != null) goFlat.Active = Landed;
    }
}
