using Engine;

namespace MazeGenerator;

public class Neighbours
{
    public Tile? Left, Up, Right, Down;
}

/// <summary>A cell of a maze. A wall that is hidden is a passage.</summary>
public class Tile : Component
{
    /// <summary>Directions count left, up, right, down; reversed, they go round the other way.</summary>
    public const int Directions = 4;

    public SceneObject leftWall = null!, upperWall = null!, rightWall = null!, lowerWall = null!;
    public readonly Neighbours neighbours = new();

    int row, column;

    public int Row => row;
    public int Column => column;
    public bool HasNeighbourLeft => neighbours.Left != null;
    public bool HasNeighbourUp => neighbours.Up != null;
    public bool HasNeighbourRight => neighbours.Right != null;
    public bool HasNeighbourDown => neighbours.Down != null;
    public bool IsEdge => !(HasNeighbourLeft && HasNeighbourUp && HasNeighbourRight && HasNeighbourDown);

    public void SetUp(int row, int column)
    {
        this.row = row;
        this.column = column;
        Name = $"[{row} | {column}]";
    }

    public void SetNeighbourLeft(Tile tile) => neighbours.Left = tile;
    public void SetNeighbourUp(Tile tile) => neighbours.Up = tile;
    public void SetNeighbourRight(Tile tile) => neighbours.Right = tile;
    public void SetNeighbourDown(Tile tile) => neighbours.Down = tile;

    public List<Tile> GetNeighbours() =>
        [.. Enumerable.Range(0, Directions).Select(direction => GetNeighbour(direction, false)).OfType<Tile>()];

    public Tile? GetNeighbour(int direction, bool reverse) => Side(direction, reverse).Beyond;
    public bool IsOpen(int direction, bool reverse) =>
        Side(direction, reverse).Wall is var wall && wall != null && !wall.Active;

    public void OpenWayTo(Tile neighbour)
    {
        for (int direction = 0; direction < Directions; direction++)
        {
            if (GetNeighbour(direction, false) != neighbour) continue;
            Side(direction, false).Wall!.Active = false;
            neighbour.Side(Opposite(direction), false).Wall!.Active = false;
        }
    }

    public void Reset() => leftWall.Active = upperWall.Active = rightWall.Active = lowerWall.Active = true;

    public static int Opposite(int direction) => (direction + Directions / 2) % Directions;

    (SceneObject? Wall, Tile? Beyond) Side(int direction, bool reverse) => (direction, reverse) switch
    {
        (0, _) => (leftWall, neighbours.Left),
        (1, false) or (3, true) => (upperWall, neighbours.Up),
        (2, _) => (rightWall, neighbours.Right),
        (3, false) or (1, true) => (lowerWall, neighbours.Down),
        _ => default,
    };
}
