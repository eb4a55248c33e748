using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>A part of the dig game that has its share of the saved record.</summary>
public class MineSerialize : Component
{
    public virtual void Save(MineGame game, IData stream) { }
    public virtual void Load(MineGame game, IData stream) { }
}

/// <summary>Something that stands in the shaft and moves with the view.</summary>
public class MineEntity : MineSerialize
{
    [Runtime] public int id;
    /// <summary>In cells: x from the left wall, y down from the surface.</summary>
    [Runtime] public Vector2 position;

    public virtual void Refresh(MineGame game) { }
    public virtual void Remove(MineGame game) => Object.Destroy();
}

public class MineBlockBackground : MineEntity;

/// <summary>The back wall of the shaft: a few pieces that take turns as the miner sinks.</summary>
public class MineBackground : Component
{
    /// <summary>What the pieces cover around the miner, and the height of one, in units of the screen.</summary>
    public Vector2 range = new(-500, 800);
    public float step = 444;
    public SceneObject parent = null!, template = null!;

    readonly List<MineEntity> list = [];

    float Rows => step / MineGame.BLOCK_SIZE;

    public void Build(MineGame game)
    {
        foreach (var old in list) old.Object.DestroyNow();
        list.Clear();
        // The view reaches five rows above the deepest one, also when the miner has come back up.
        int first = (int)(Math.Max(0, game.player.highest_record_y - game.row + 1) / Rows);
        for (int i = 0; i < MathF.Ceiling((range.Y - range.X) / step); i++)
            list.Add(game.Add<MineEntity>(template, parent, new(0, Rows * (first + i))));
    }

    /// <summary>
    /// A piece reaches from its place downwards, so it is out of sight once the next has passed the range.
    /// </summary>
    public void Trim(Vector2 position, MineGame game)
    {
        var top = list[0];
        if ((top.position.Y + Rows - position.Y) * MineGame.BLOCK_SIZE > range.X) return;
        top.position.Y = list[^1].position.Y + Rows;
        list.RemoveAt(0);
        list.Add(top);
    }
}

/// <summary>The darkness at the corner between four cells. Its id has a bit for each of them that is hidden.</summary>
public class MineFog : MineEntity
{
    public float time = .5f;

    public override void Remove(MineGame game) => OnRemove();
    public virtual void OnRemove() => Object.Destroy(time);
}

/// <summary>The darkness over what the miner has not stood next to.</summary>
public class MineMapFog : Component
{
    const int TopLeft = 8, TopRight = 4, BottomRight = 2, BottomLeft = 1;

    public SceneObject parent = null!, template = null!;

    /// <summary>The pieces are used again; each draws the tile of its present code.</summary>
    readonly List<MineFog> list = [];

    public void Build(MineGame game)
    {
        var map = game.map;
        int top = map.offset / game.col, used = 0;
        for (int y = top; y < top + map.list.Count / game.col - 1; y++)
            for (int x = -1; x < game.col; x++)
            {
                if (used == list.Count) list.Add(game.Add<MineFog>(template, parent, default, $"{used}"));
                var piece = list[used++];
                piece.id = Bit(x, y, TopLeft) + Bit(x + 1, y, TopRight)
                    + Bit(x + 1, y + 1, BottomRight) + Bit(x, y + 1, BottomLeft);
                piece.position = new(x + .5f, y + .5f);
                piece.Refresh(game);
            }
        foreach (var spare in list.Skip(used)) spare.Object.Active = false;

        // Beside the shaft is rock, and over it the open air.
        int Bit(int x, int y, int bit) => y == 0 || game.GetBlock(new(x, y)) is { sight: true } ? 0 : bit;
    }
}

/// <summary>What lies over one cell. It can show a tile in each corner where two neighbours are blocks.</summary>
public class MineMarching : MineEntity
{
    [Record]
    public class MARCHING
    {
        public bool health_check;
        public int layer = 1;
        /// <summary>By the sum of two directions.</summary>
        public SceneObject?[] tiles = [];

        public void Reset()
        {
            foreach (var tile in tiles)
                if (tile != null) tile.Active = false;
        }
    }

    public MARCHING[] marching = [];

    /// <summary>Directions are 1 down, 2 right, 4 up and 8 left.</summary>
    public void DetectTile(MineGame game, MARCHING marching, int value1, int value2)
    {
        if (IsSolid(value1) && IsSolid(value2) && marching.tiles.Get(value1 | value2) is { } tile) tile.Active = true;

        bool IsSolid(int direction)
        {
            Vector2 step = direction switch { 1 => new(0, 1), 2 => new(1, 0), 4 => new(0, -1), _ => new(-1, 0) };
            return game.GetBlock(position + step) is { health: > 0 } block && block.layer == marching.layer;
        }
    }
}
