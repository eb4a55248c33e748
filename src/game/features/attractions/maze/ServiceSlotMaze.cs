using System.Numerics;
using Engine;
using MazeGenerator;

namespace TOWN;

/// <summary>
/// A walker in the maze, in the space of its tiles. It keeps its heading where it can and backs out of dead ends; at
/// the last tile the hedges are laid out anew, and it starts over.
/// </summary>
public class ServiceSlotMaze : ServiceSlotMoving
{
    public enum STATE { GENERATE, NEXT, MOVE, FINISH }

    const float WalkingPace = .8f, TurningRate = 6;

    /// <summary>Tiles of the maze in a second.</summary>
    public float speed = 1.5f;
    public Sound? sound;

    [Runtime] public STATE state;
    [Runtime] public Tile prev_tile = null!, next_tile = null!;

    readonly List<Tile> visited_tiles = [];
    /// <summary>The way back to the first tile.</summary>
    readonly Stack<Tile> path = [];
    int direction;
    /// <summary>It tries the sides the other way round.</summary>
    bool reverse;
    BuildingWorkServiceBuildingMaze? work_maze;

    Generator Maze => work_maze!.generator!;

    public override void Init(BuildingWorkServiceBase work)
    {
        base.Init(work);
        work_maze = work as BuildingWorkServiceBuildingMaze;
    }

    protected override void Prepare()
    {
        state = STATE.GENERATE;
        play = true;
    }

    protected override Do[] Script() => [Do.Call(() => Motion.Play(AnimatorHash.locomotion)), WhilePlaying(DoUpdate)];

    void DoUpdate()
    {
        if (work_maze == null || guest == null) return;
        if (state == STATE.NEXT) state = FindNextTile() ? STATE.MOVE : STATE.GENERATE;
        switch (state)
        {
            case STATE.GENERATE:
                Generate();
                break;
            case STATE.MOVE:
                Move();
                Check();
                break;
            case STATE.FINISH:
                AttractionSound.Play(sound, Object);
                state = STATE.GENERATE;
                break;
        }
    }

    void Generate()
    {
        Motion.Play(AnimatorHash.locomotion);
        Motion.SetFloat(AnimatorHash.speed, 0);
        Maze.GenerateMaze();
        visited_tiles.Clear();
        path.Clear();
        reverse = Dice.Value >= .5f;
        prev_tile = next_tile = Maze.Start!;
        visited_tiles.Add(next_tile);
        Object.Position = next_tile.Object.Position;
        state = STATE.NEXT;
    }

    /// <summary>False when no way is left: the hedges were laid out anew for somebody else.</summary>
    bool FindNextTile()
    {
        prev_tile = next_tile;
        for (int turn = 0; turn < Tile.Directions; turn++)
        {
            int side = (direction + turn) % Tile.Directions;
            if (!next_tile.IsOpen(side, reverse) || next_tile.GetNeighbour(side, reverse) is not { } beyond) continue;
            if (visited_tiles.Contains(beyond)) continue;
            visited_tiles.Add(beyond);
            path.Push(next_tile);
            next_tile = beyond;
            direction = side;
            return true;
        }
        if (path.Count == 0) return false;
        next_tile = path.Pop();
        direction = Tile.Opposite(direction);
        return true;
    }

    void Move()
    {
        Motion.SetFloat(AnimatorHash.speed, WalkingPace);
        var way = next_tile.Object.Position - Object.Position;
        Object.Rotation = Quaternion.Slerp(Object.Rotation, Turn.Look(way, Vector3.UnitY), TurningRate * Time.Step);
        float stride = speed * Time.Step;
        if (way.Length() > stride) Object.Position += Vector3.Normalize(way) * stride;
        else Object.Position = next_tile.Object.Position;
    }

    void Check()
    {
        if (Object.Position == Maze.End!.Object.Position) state = STATE.FINISH;
        else if (Object.Position == next_tile.Object.Position) state = STATE.NEXT;
    }
}
