using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>
/// The rows of the shaft around the deepest one reached. Older ones are dropped, new ones come from the table.
/// </summary>
public class MineMap : MineSerialize
{
    public const int EMPMTY_BLOCK_INDEX = 99;

    public SceneObject block_parent = null!, baseBlock = null!, emptyBlock = null!;
    public SceneObject marching_parent = null!, marching = null!;
    public MineMapFog map_fog = null!;
    public BuffDisplayer buff_displayer = null!;

    /// <summary>Cells that were dropped from the top: whole rows.</summary>
    [Runtime] public int offset;
    /// <summary>Row by row, from the left.</summary>
    public readonly List<MineBlock> list = [];
    public readonly List<MineMarching> marchings = [];
    /// <summary>Unbreakable blocks that had to give way and are still owed, and all that ever did.</summary>
    [Runtime] public int skipInvincibilityBlock, totalSkipInvincibilityBlock;

    int unbreakable_block_id = -1, default_block_id = -1;

    static List<MineBlockInfo> Kinds => GameDatabase.Instance.mineBlockDefines;

    public void Init(MineGame game)
    {
        unbreakable_block_id = Kinds.Find(kind => kind.IsUnbreakable)?.id ?? -1;
        default_block_id = Kinds.Find(kind => kind.hp == 1 && kind.reward.id == 0)?.id ?? -1;
        Drop(list.Count);
        offset = 0;
    }

    /// <summary>Null for open air; an unknown kind cannot be broken.</summary>
    public MineBlockInfo? GetBlockInfo(int id) => Kinds.Find(kind => kind.id == id)
        ?? (id == EMPMTY_BLOCK_INDEX ? null : Kinds.Find(kind => kind.id == unbreakable_block_id));

    public void Build(MineGame game)
    {
        Init(game);
        Build(game, 0, game.col, 0, 2 * game.row);
        map_fog.Build(game);
    }

    public void Build(MineGame game, int start_x, int end_x, int start_y, int end_y)
    {
        int first = list.Count;
        for (int y = start_y; y < end_y; y++)
        {
            var pattern = PatternAt(y);
            for (int x = start_x; x < end_x; x++) Append(game, MakeCell(game, x, y, pattern.Get(x, default_block_id)));
        }
        UpdateBuffMarks(list, first);
        RefreshRange(game, first, list.Count);
    }

    /// <summary>Beyond its end the table repeats rows of its second half.</summary>
    static List<int> PatternAt(int y)
    {
        const int Size = MineMapTable.SIZE;
        var table = GameDatabase.Instance.mineMapTable;
        var ids = table[y < table.Count ? y : Dice.Range(table.Count / 2, table.Count)].depth;
        return ids.Count < Size ? [] : ids.GetRange(Size * Dice.Range(0, ids.Count / Size), Size);
    }

    MineBlock MakeCell(MineGame game, int x, int y, int id)
    {
        if (GetBlockInfo(id) is not { } kind) return MakeEmptyBlock(game, x, y, sight: true);
        if (list.Count > 2 * game.col) kind = KeepPassable(game, x, kind);
        var block = MakeBlock(game, x, y, kind);
        block.item_id = kind.reward.id;
        block.item_count = Dice.Range(kind.reward.min_count, kind.reward.max_count + 1);
        block.Refresh(game);
        return block;
    }

    /// <summary>Two unbreakable blocks corner to corner could trap the miner, so the lower one is put off.</summary>
    MineBlockInfo KeepPassable(MineGame game, int x, MineBlockInfo kind)
    {
        int above = list.Count - game.col;
        bool cornered = x > 0 && list[above - 1].isInvincibility || x < game.col - 1 && list[above + 1].isInvincibility;
        if (cornered && kind.IsUnbreakable)
        {
            skipInvincibilityBlock++;
            totalSkipInvincibilityBlock++;
            return GetBlockInfo(default_block_id)!;
        }
        if (cornered || skipInvincibilityBlock < 1 || kind.reward.id != 0) return kind;
        skipInvincibilityBlock--;
        return GetBlockInfo(unbreakable_block_id)!;
    }

    MineBlock MakeBlock(MineGame game, int x, int y, MineBlockInfo kind)
    {
        var block = game.Add<MineBlock>(baseBlock, block_parent, new(x, y), $"{x + y * game.col}");
        block.Fill(kind);
        return block;
    }

    public MineBlock MakeEmptyBlock(MineGame game, int x, int y, bool sight)
    {
        var cell = game.Add<MineBlock>(emptyBlock, block_parent, new(x, y), $"{x + y * game.col}");
        cell.sight = sight;
        return cell;
    }

    void Append(MineGame game, MineBlock cell)
    {
        var overlay = game.Add<MineMarching>(marching, marching_parent, cell.position, $"{marchings.Count + offset}");
        overlay.id = cell.id;
        marchings.Add(overlay);
        list.Add(cell);
    }

    void Drop(int cells)
    {
        foreach (var entity in list.Take(cells).Concat<MineEntity>(marchings.Take(cells))) entity.Object.DestroyNow();
        list.RemoveRange(0, cells);
        marchings.RemoveRange(0, cells);
        offset += cells;
    }

    /// <summary>Follows a new depth record, which is the y of the position.</summary>
    public void Trim(Vector2 position, MineGame game)
    {
        int record = (int)position.Y - offset / game.col, kept = (int)game.view.trim.X;
        if (record >= kept) Drop((record - kept) * game.col);
        int missing = (int)game.view.trim.Y - (list.Count / game.col - record), next = (offset + list.Count) / game.col;
        if (missing > 0) Build(game, 0, game.col, next, next + missing);
        map_fog.Build(game);
    }

    public void Open() => UpdateBuffMarks(list, 0);

    public void UpdateBuffMarks(List<MineBlock> _list, int _start)
    {
        bool buffed = buff_displayer.CanActive();
        foreach (var cell in _list.Skip(_start))
            if (cell.buff_mark != null) cell.buff_mark.Active = buffed && cell.item_id > 0;
    }

    public void Sight(MineGame game, Vector2 value)
    {
        if (game.GetBlock(value) is not { } cell) return;
        cell.sight = true;
        cell.Refresh(game);
    }

    public void SightRound(MineGame game, Vector2 value)
    {
        foreach (var cell in Around(value))
            if (cell != value) Sight(game, cell);
        map_fog.Build(game);
    }

    /// <summary>The nine cells with this one in their middle.</summary>
    public static IEnumerable<Vector2> Around(Vector2 middle) =>
        Enumerable.Range(0, 9).Select(i => middle + new Vector2(i % 3 - 1, i / 3 - 1));

    public void RefreshBlock(MineGame game, Vector2 value)
    {
        if (game.GetBlock(value) != null) marchings[game.GetIndex(value)].Refresh(game);
    }

    public void RefreshRange(MineGame game, int start, int end)
    {
        for (int i = start; i < end; i++) marchings[i].Refresh(game);
    }

    public override void Save(MineGame game, IData stream) => stream.AddNumber("offset", offset).AddString("data",
        string.Concat(list.Select(c => $"[{c.id},{c.health},{(c.sight ? 1 : 0)},{c.item_id},{c.item_count}]")));

    public override void Load(MineGame game, IData stream)
    {
        Init(game);
        offset = stream.GetInt("offset") ?? 0;
        foreach (string group in StringUtility.ConvertToStringArray(stream.GetString("data")))
        {
            var (y, x) = Math.DivRem(list.Count + offset, game.col);
            var numbers = StringUtility.ConvertToIntArray(group);
            if (numbers is not [var id, > 0 and var health, var sight, var item, var count]
                || GetBlockInfo(id) is not { } kind)
            {
                Append(game, MakeEmptyBlock(game, x, y, sight: true));
                continue;
            }
            var block = MakeBlock(game, x, y, kind);
            block.id = id;
            block.health = health;
            block.sight = sight == 1;
            block.item_id = item;
            block.item_count = count;
            block.Refresh(game);
            Append(game, block);
        }
        RefreshRange(game, 0, list.Count);
        map_fog.Build(game);
    }
}
