using System.Numerics;
using Engine;

namespace TOWN.PATHFINDER;

/// <summary>A place of the search map.</summary>
public class Node(int indexX, int indexY, float height, int id, float xcoord, float zcoord, bool walkable, Node? parent = null)
{
    public readonly int x = indexX, y = indexY, ID = id;
    public readonly float yCoord = height, xCoord = xcoord, zCoord = zcoord;
    public bool walkable = walkable;
    public Node? parent = parent;
    /// <summary>The whole cost, the guess to the end, the way so far, and what the place costs by itself.</summary>
    public int F, H, G, B;
    /// <summary>Its place in the heap.</summary>
    public int sortedIndex = -1;

    public Vector3 Position => new(xCoord, yCoord, zCoord);
    public Node Copy(Node? from = null) => new(x, y, yCoord, ID, xCoord, zCoord, walkable, from);
}

/// <summary>An entry of the heap of open nodes.</summary>
public class NodeSearch(int id, int f) : IComparable<NodeSearch>
{
    public int id = id, F = f;

    public int CompareTo(NodeSearch? other) => F.CompareTo(other?.F ?? 0);
}

/// <summary>Finds ways over the tiles of a town, with limits to how far one climbs and falls. The town's people walk by the engine's own.</summary>
public class Pathfinder
{
    const int Straight = 10, Diagonal = 14, FarthestRing = 10;

    public Grid? grid;
    public Node[,] Map = new Node[0, 0];
    public float Tilesize = 1;
    public Vector2 MapStartPosition;
    public int min_index, maxSearchRounds, HeuristicAggression;
    public float ClimbLimit = .1f, MaxFalldownHeight = 1;

    Node?[] openList = [], closedList = [];
    Node? startNode, endNode, currentNode;
    readonly List<NodeSearch> sortedOpenList = [];
    readonly List<Vector3> returnPath = [];

    /// <summary>A node for each tile.</summary>
    public void CreateMap(Grid grid)
    {
        this.grid = grid;
        Tilesize = grid.cell_size;
        MapStartPosition = grid.TransformPoint2;
        Map = new Node[grid.cell_col, grid.cell_row];
        for (int y = 0, id = 0; y < grid.cell_row; y++)
            for (int x = 0; x < grid.cell_col; x++, id++)
                Map[x, y] = new(x, y, 0, id, MapStartPosition.X + (x + .5f) * Tilesize, MapStartPosition.Y + (y + .5f) * Tilesize, false);
        SetListsSize(Map.Length);
        UpdateMapState();
    }

    public void UpdateMapState()
    {
        foreach (var node in Map) node.walkable = grid!.IsPassable(0, GetGridIndex(node.x, node.y));
    }

    public void SetListsSize(int size) => (openList, closedList) = (new Node?[size], new Node?[size]);

    public int GetGridIndex(int x, int y) => x + y * grid!.cell_col + min_index;

    /// <summary>A node drawn by chance.</summary>
    public bool RandomSelect(out Vector3 target)
    {
        target = Map[Dice.Range(0, Map.GetLength(0)), Dice.Range(0, Map.GetLength(1))].Position;
        return true;
    }

    (int X, int Y) CellOf(Vector3 pos) =>
        ((int)MathF.Floor((pos.X - MapStartPosition.X) / Tilesize), (int)MathF.Floor((pos.Z - MapStartPosition.Y) / Tilesize));

    Node? At(int x, int y) => x >= 0 && y >= 0 && x < Map.GetLength(0) && y < Map.GetLength(1) ? Map[x, y] : null;

    /// <summary>The node under a position, or a walkable one right beside it.</summary>
    public Node? FindClosestNode(Vector3 pos)
    {
        var (x, y) = CellOf(pos);
        if (At(x, y) is not { } under) return null;
        if (under.walkable) return under.Copy();
        for (int row = y - 1; row <= y + 1; row++)
            for (int column = x - 1; column <= x + 1; column++)
                if (At(column, row) is { walkable: true } near) return near.Copy();
        return null;
    }

    /// <summary>Looks for a walkable node in wider and wider squares around a position.</summary>
    public void FindEndNode(Vector3 pos)
    {
        var (x, y) = CellOf(pos);
        if (At(x, y) is not { } wanted) return;
        List<Node> found = [];
        for (int ring = 1; found.Count == 0 && maxSearchRounds < FarthestRing / Tilesize; ring++, maxSearchRounds++)
            for (int row = y - ring; row <= y + ring; row++)
                for (int column = x - ring; column <= x + ring; column++)
                    if (Math.Max(Math.Abs(column - x), Math.Abs(row - y)) == ring && At(column, row) is { walkable: true } node) found.Add(node);
        endNode = found.MinBy(node => Heuristic(node, wanted))?.Copy();
    }

    int Heuristic(Node from, Node to)
    {
        int weight = Math.Max(HeuristicAggression, 0) * Straight + Straight;
        return weight * Math.Abs(to.x - from.x) + weight * Math.Abs(to.y - from.y);
    }

    public static int GetMovementCost(int x, int y, int j, int i) => x == j || y == i ? Straight : Diagonal;

    public bool OnOpenList(int id) => openList[id] != null;
    public bool OnClosedList(int id) => closedList[id] != null;
    public Node? GetNodeFromOpenList(int id) => openList[id];

    public void ChangeFValue(int id, int F)
    {
        foreach (var entry in sortedOpenList) if (entry.id == id) entry.F = F;
    }

    public void SetStartAndEndNode(Vector3 start, Vector3 end) => (startNode, endNode) = (FindClosestNode(start), FindClosestNode(end));

    /// <summary>Always answers, with no points when there is no way.</summary>
    public void FindPath(Vector3 startPos, Vector3 endPos, bool MoveDiagonal, Action<List<Vector3>> listMethod)
    {
        returnPath.Clear();
        SetStartAndEndNode(startPos, endPos);
        bool substituted = endNode == null;
        if (startNode != null && endNode == null) FindEndNode(endPos);
        if (startNode != null && endNode != null && Search(MoveDiagonal)) Trace(startPos, smooth: !substituted);
        maxSearchRounds = 0;
        listMethod(returnPath);
    }

    bool Search(bool diagonal)
    {
        Array.Clear(openList);
        Array.Clear(closedList);
        sortedOpenList.Clear();
        openList[startNode!.ID] = startNode;
        Insert(startNode);
        while (sortedOpenList.Count > 0)
        {
            int lowest = TakeLowest();
            currentNode = closedList[lowest] = openList[lowest]!;
            openList[lowest] = null;
            if (lowest == endNode!.ID) return true;
            Expand(currentNode, diagonal);
        }
        return false;
    }

    // Goes back from the end to the node after the start.
    void Trace(Vector3 startPos, bool smooth)
    {
        for (var node = currentNode!; node.parent != null; node = node.parent) returnPath.Add(node.Position);
        returnPath.Reverse();
        if (!smooth || returnPath.Count <= 2) return;
        if (Vector3.Distance(returnPath[^1], returnPath[^3]) < Vector3.Distance(returnPath[^3], returnPath[^2])) returnPath.RemoveAt(returnPath.Count - 2);
        if (Vector3.Distance(returnPath[1], startPos) < Vector3.Distance(returnPath[0], returnPath[1])) returnPath.RemoveAt(0);
    }

    bool CanStep(Node from, Node to)
    {
        float up = to.yCoord - from.yCoord;
        return up >= 0 && up < ClimbLimit || up <= 0 && -up < MaxFalldownHeight;
    }

    void Expand(Node from, bool diagonal)
    {
        for (int y = from.y - 1; y <= from.y + 1; y++)
            for (int x = from.x - 1; x <= from.x + 1; x++)
            {
                if (At(x, y) is not { walkable: true } place || OnClosedList(place.ID) || !CanStep(from, place)) continue;
                int step = GetMovementCost(from.x, from.y, x, y);
                if (step == Diagonal && !diagonal) continue;
                Reach(place, from, from.G + step);
            }
    }

    void Reach(Node place, Node from, int cost)
    {
        var known = openList[place.ID];
        if (known != null && cost >= known.G) return;
        var node = known ?? place.Copy();
        node.parent = from;
        node.G = cost;
        node.B = place.B;
        if (known == null) node.H = Heuristic(node, endNode!);
        node.F = node.G + node.H + node.B;
        if (known == null)
        {
            openList[node.ID] = node;
            Insert(node);
        }
        else
        {
            sortedOpenList[node.sortedIndex].F = node.F;
            MoveUp(node.sortedIndex);
        }
    }

    // ------- the heap: the lowest F first, and among equals the one that stood higher

    void Insert(Node node)
    {
        sortedOpenList.Add(new(node.ID, node.F));
        node.sortedIndex = sortedOpenList.Count - 1;
        MoveUp(node.sortedIndex);
    }

    void MoveUp(int at)
    {
        for (int above = (at - 1) / 2; at > 0 && sortedOpenList[at].F < sortedOpenList[above].F; at = above, above = (at - 1) / 2) Swap(at, above);
    }

    int TakeLowest()
    {
        int lowest = sortedOpenList[0].id, last = sortedOpenList.Count - 1;
        Swap(0, last);
        sortedOpenList.RemoveAt(last);
        for (int at = 0; ;)
        {
            int below = at * 2 + 1;
            if (below + 1 < last && sortedOpenList[below + 1].F < sortedOpenList[below].F) below++;
            if (below >= last || sortedOpenList[below].F >= sortedOpenList[at].F) return lowest;
            Swap(at, below);
            at = below;
        }
    }

    void Swap(int a, int b)
    {
        (sortedOpenList[a], sortedOpenList[b]) = (sortedOpenList[b], sortedOpenList[a]);
        openList[sortedOpenList[a].id]!.sortedIndex = a;
        openList[sortedOpenList[b].id]!.sortedIndex = b;
    }
}
