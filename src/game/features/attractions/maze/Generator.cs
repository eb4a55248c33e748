using System.Numerics;
using Engine;

namespace MazeGenerator;

/// <summary>
/// Lays out tiles of one unit, eastwards and southwards from its object, and carves mazes into them in which exactly
/// one way leads from any tile to any other.
/// </summary>
public class Generator : Component
{
    public const string MAZE_OBJ_NAME = "[Maze Generator]", MAZE_SCALER_NAME = "Maze Scaler";

    public static Generator Instance { get; private set; } = null!;

    public int col = 8, row = 8;
    /// <summary>The template of the tiles.</summary>
    public Tile tile = null!;
    /// <summary>A camera that looks straight down, and whose picture a new maze is to fill.</summary>
    public Camera? view;
    /// <summary>Column by column.</summary>
    [Runtime] public Tile[] matrix = [];

    SceneObject? scaler;

    public new Tile? Start => matrix.Length > 0 ? matrix[0] : null;
    public Tile? End => matrix.Length > 0 ? matrix[^1] : null;

    /// <summary>How much of the ground the camera shows from top to bottom.</summary>
    public float ViewHeight =>
        2 * view!.Object.WorldPosition.Y * MathF.Tan(float.DegreesToRadians(view.FieldOfView / 2));

    protected override void Awake()
    {
        Instance = this;
        if (view == null) CreateMaze(row, col, 0, null);
    }

    public void CreateMaze(int rows, int columns, float headerHeight, Action? Callback)
    {
        if (rows < 1 || columns < 1)
            throw new ArgumentException("Number of Rows and Columns must be a number greater than 0.");
        if (scaler != null) scaler.DestroyNow();
        scaler = new(MAZE_SCALER_NAME, Object) { Layer = Object.Layer };
        row = rows;
        col = columns;
        matrix = InstantiateMatrix(rows, columns, scaler);
        SetNeighbours(matrix);
        if (view != null) MatchOnScreen(rows, columns, headerHeight, Object, scaler);
        GenerateMaze(matrix, Callback);
    }

    public Tile[] InstantiateMatrix(int rows, int columns, SceneObject mazeScaler)
    {
        var tiles = new Tile[rows * columns];
        for (int i = 0; i < tiles.Length; i++)
        {
            var made = tiles[i] = tile.Object.Copy(mazeScaler, active: true).Get<Tile>()!;
            made.SetUp(i % rows, i / rows);
            made.Object.Position = new(made.Column, 0, -made.Row);
            // Of the two walls between neighbours, one is enough to be seen.
            made.leftWall.Get<Model>()!.Enabled = made.Column == 0;
            made.upperWall.Get<Model>()!.Enabled = made.Row == 0;
        }
        return tiles;
    }

    public void SetNeighbours(Tile[] matrix)
    {
        for (int i = 0; i < col * row; i++)
        {
            if (i % row > 0) matrix[i].SetNeighbourUp(matrix[i - 1]);
            if (i % row < row - 1) matrix[i].SetNeighbourDown(matrix[i + 1]);
            if (i / row > 0) matrix[i].SetNeighbourLeft(matrix[i - row]);
            if (i / row < col - 1) matrix[i].SetNeighbourRight(matrix[i + row]);
        }
    }

    public void MatchOnScreen(int rows, int columns, float headerHeight, SceneObject mazeParent, SceneObject mazeScaler)
    {
        float side = MathF.Min(ViewHeight * Screen.Aspect / columns, (ViewHeight - headerHeight) / rows);
        mazeScaler.Scale = new(side, 1, side);
        mazeParent.Position = new Vector3(side - side * columns, 0, side * rows - side - headerHeight) / 2;
    }

    public void GenerateMaze()
    {
        foreach (var each in matrix) each.Reset();
        GenerateMaze(matrix, null);
    }

    /// <summary>Digs on to any neighbour that it has not seen, and goes back where there is none.</summary>
    public void GenerateMaze(Tile[] matrix, Action? Callback)
    {
        var current = matrix[0];
        HashSet<Tile> visited = [current];
        Stack<Tile> wayBack = [];
        while (visited.Count < matrix.Length)
        {
            var unseen = current.GetNeighbours().FindAll(neighbour => !visited.Contains(neighbour));
            if (unseen.Count == 0)
            {
                current = wayBack.Pop();
                continue;
            }
            var next = CommonUtility.RandomSelect(unseen);
            wayBack.Push(current);
            current.OpenWayTo(next);
            visited.Add(next);
            current = next;
        }
        Callback?.Invoke();
    }
}
