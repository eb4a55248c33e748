using System.Numerics;
using TOWN;
using Piece = TOWN.ECS.BuildingWorkNeighbor;

// Which sides of a piece of road or wall join another of its kind.
public static partial class BuildingHelper
{
    static readonly float[] _x = [-1, 1, 0, 0], _y = [0, 0, -1, 1];
    static readonly int[] _value = [1, 4, 8, 2];

    /// <summary>Has every piece look at the grid around it.</summary>
    public static void CheckBuildingNeighbor()
    {
        foreach (var piece in Pieces()) piece.work.CheckNeighbor(false);
    }

    /// <summary>Joins the pieces by where they are, whether or not they have landed on the grid.</summary>
    public static void CheckBuildingNeighborByPosition()
    {
        var pieces = Pieces().FindAll(piece => piece.building != null);
        var places = new Dictionary<(int?, int?, Vector2), BuildingWorkNeighbor>();
        foreach (var piece in pieces) places.TryAdd(Place(piece, default), piece.work);
        foreach (var piece in pieces)
        {
            int joints = 0;
            for (int side = 0; side < _value.Length; side++)
                if (places.TryGetValue(Place(piece, new(_x[side], _y[side])), out var other) && !other.demolish) joints |= _value[side];
            piece.work.SetState(joints);
        }

        static (int?, int?, Vector2) Place(Piece piece, Vector2 offset) =>
            (piece.building!.data?.category, piece.building.data?.sub_category, piece.building.tilePos + offset);
    }

    static List<Piece> Pieces()
    {
        var pieces = new List<Piece>();
        foreach (var piece in SceneTownGroup.Instance.check_neighbor.GetComponent<Piece>())
            if (piece.work != null) pieces.Add(piece);
        return pieces;
    }
}
