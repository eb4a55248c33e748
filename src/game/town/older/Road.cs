using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Builds one mesh for a whole network of roads, whose tiles take their picture from an atlas of 3 by 6 by which of their corners are paved.
/// The roads of the town are buildings with models of their own.
/// </summary>
public class Road : Component
{
    const int Columns = 3, Rows = 6;

    /// <summary>The cell of the atlas, as column and row from the lower left, for each mask of corners; 5 and 10 are two pieces.</summary>
    static readonly (int Column, int Row)[][] Cells =
    [
        [], [(2, 3)], [(0, 3)], [(1, 3)], [(0, 1)], [(2, 3), (0, 1)], [(0, 2)], [(2, 4)],
        [(2, 1)], [(2, 2)], [(0, 3), (2, 1)], [(1, 4)], [(1, 1)], [(1, 5)], [(2, 5)],
    ];
    static readonly (int Column, int Row) Crossing = (1, 2);
    static readonly Color Paving = new(.85f, .78f, .63f);

    public Grid grid = null!;
    public KZMArea area;
    public int min_index = int.MaxValue, max_index = int.MinValue;

    public List<Vector3> _vertices { get; } = [];
    public List<Vector2> _texcoords { get; } = [];
    public List<int> _triangles { get; } = [];
    readonly Vector2[] _rects = new Vector2[4];
    Vector2 _offset;

    protected override void Awake()
    {
        max_index++;
        float side = grid.cell_size;
        for (int corner = 0; corner < 4; corner++) _rects[corner] = new Vector2(corner % 2, corner / 2) * side;
        _offset = new(side / 2);
    }

    public static int GetDataIndex(Vector2 position, int width) => (int)MathF.Floor(position.X) + width * (int)MathF.Floor(position.Y);

    public void AddVertex(Vector2 position, Vector2 uv)
    {
        _vertices.Add(new(position.X + _offset.X, 0, position.Y + _offset.Y));
        _texcoords.Add(uv);
    }

    /// <summary>The two triangles of the corners that come next.</summary>
    public void AddTriangle()
    {
        int next = _vertices.Count;
        _triangles.AddRange([next, next + 2, next + 1, next + 3, next + 1, next + 2]);
    }

    /// <param name="mask">The paved corners, a bit for each, round from the south-west; a tile without any gets no picture.</param>
    public void AddQuad(Vector2 position, int mask)
    {
        if (mask == Cells.Length) AddPiece(position, Dice.Value <= .5f ? Crossing : (Dice.Range(0, Columns), 0));
        else if (mask > 0 && mask < Cells.Length) foreach (var cell in Cells[mask]) AddPiece(position, cell);
    }

    void AddPiece(Vector2 position, (int Column, int Row) cell)
    {
        AddTriangle();
        for (int corner = 0; corner < 4; corner++)
            AddVertex(position + _rects[corner], new((cell.Column + corner % 2) / (float)Columns, (cell.Row + corner / 2) / (float)Rows));
    }

    /// <summary>Empties the mesh that is shown.</summary>
    public void Clear() => Object.GetOrAdd<FlatMesh>().Clear();

    /// <summary>Shows what has been added.</summary>
    public void UpdateMesh()
    {
        Clear();
        var mesh = Get<FlatMesh>()!;
        for (int first = 0; first + 3 < _vertices.Count; first += 4)
        {
            Vector3[] round = [_vertices[first], _vertices[first + 1], _vertices[first + 3], _vertices[first + 2]];
            var paved = Outline(round, MaskOf(_texcoords[first])).ToArray();
            for (int i = 2; i < paved.Length; i++) mesh.Triangle(paved[0], paved[i - 1], paved[i], Paving);
        }
    }

    static int MaskOf(Vector2 uv)
    {
        var cell = ((int)MathF.Round(uv.X * Columns), (int)MathF.Round(uv.Y * Rows));
        int mask = Array.FindIndex(Cells, known => known is [var only] && only == cell);
        return mask > 0 ? mask : Cells.Length;
    }

    /// <summary>What the atlas shows for a mask: the paved corners, cut off half-way to the others.</summary>
    static IEnumerable<Vector3> Outline(Vector3[] corners, int mask)
    {
        for (int corner = 0; corner < corners.Length; corner++)
        {
            int next = (corner + 1) % corners.Length;
            bool paved = (mask >> corner & 1) > 0;
            if (paved) yield return corners[corner];
            if (paved != (mask >> next & 1) > 0) yield return (corners[corner] + corners[next]) / 2;
        }
    }
}
