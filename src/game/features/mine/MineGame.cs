using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The dig game: a shaft twelve blocks wide that goes down without end. This file has its state and its view.
/// </summary>
public partial class MineGame : Component
{
    public const int FUEL_ID = (int)KZMType.Bell, BLOCK_SIZE = 74;
    const int FirstViewRow = 3;

    [Record]
    public class CAMERA
    {
        /// <summary>The cell at the lower left of the rows that can be reached.</summary>
        public Vector2 position;
        /// <summary>Rows that are kept above the depth record, and from it down.</summary>
        public Vector2 trim = new(6, 6);
    }

    public int col = 12, row = 6;
    public CAMERA view = new();
    public MinePlayer player = null!;
    public MineMap map = null!;
    public MineBackground background = null!;
    public MinePositionTransferer transferer = null!;
    /// <summary>What stands on the ground around the shaft's mouth.</summary>
    public MineEntity surface = null!;

    public readonly List<MineEntity> entirys = [];
    /// <summary>The state has been written into the building's record.</summary>
    public readonly Subject<bool> serialize = new();

    [Runtime]
    public BuildingWorkMine work
    {
        get => field != null ? field : field = SceneTownGroup.Instance.GetMine()!;
        set;
    }

    UIPopupMine? popup => Get<UIPopupMine>();

    /// <summary>Finds the shaft as it was left, or makes a new one.</summary>
    public void Begin()
    {
        StopRoutines();
        IsPlay = false;
        if (!entirys.Contains(player)) entirys.AddRange([player, surface]);
        player.SetAction(MinePlayer.ACTION.IDLE);
        player.position = new(col / 2, 0);
        player.highest_record_y = 0;
        view.position.Y = FirstViewRow;
        if (work.data?.ContainsKey("player") == true) Load();
        else
        {
            map.Build(this);
            map.SightRound(this, player.position);
            BuildingWorkMine.AddBells(work.maxFuel);
            Save();
        }
        background.Build(this);
        player.Init();
        player.Refresh(this);
        player.DisableArrows();
        map.Open();
        TrimEntity();
        // The window's first picture must not show all blocks in one heap.
        LateUpdate();
        StartRoutine(FindFooting());
    }

    // The game may have been left in the middle of a fall.
    IEnumerator FindFooting()
    {
        yield return null;
        CheckArrows();
        CheckDown();
    }

    /// <summary>The recharge needs no starting: it follows from the clock.</summary>
    public void InitChargeFuelByTime() { }

    public void Save()
    {
        if (work == null || work.data is not { } data) return;
        Write("player", player);
        Write("map", map);
        serialize.OnNext(true);

        void Write(string key, MineSerialize part)
        {
            var record = data.GetData(key) ?? new GameSparksData();
            part.Save(this, record);
            data.AddData(key, record);
        }
    }

    public void Load()
    {
        if (work.data?.GetData("player") is { } miner) player.Load(this, miner);
        if (work.data?.GetData("map") is { } shaft) map.Load(this, shaft);
    }

    public int GetIndex(Vector2 value) => (int)value.X + col * (int)value.Y - map.offset;

    /// <param name="y">Counted from the first row that is kept.</param>
    public bool CheckBound(int x, int y) => x >= 0 && x < col && y >= 0 && x + y * col < map.list.Count;

    /// <summary>Null beside the shaft, and above or below the rows that are kept.</summary>
    public MineBlock? GetBlock(Vector2 _next_position) =>
        CheckBound((int)_next_position.X, (int)_next_position.Y - map.offset / col)
            ? map.list[GetIndex(_next_position)] : null;

    public bool IsEmptyBlock(Vector2 _next_position) => GetBlock(_next_position) is not { health: > 0 };

    /// <summary>A copy of a template that follows the view from now on.</summary>
    public T Add<T>(SceneObject template, SceneObject parent, Vector2 cell, string? name = null) where T : MineEntity
    {
        var entity = template.Copy(parent, active: true).Get<T>()!;
        entity.Name = name ?? template.Name;
        entity.position = cell;
        entirys.Add(entity);
        return entity;
    }

    public void TrimEntity() => entirys.RemoveAll(static entity => entity == null);

    protected override void LateUpdate()
    {
        float depth = player.position.Y >= player.highest_record_y - 1 ? player.position.Y : player.highest_record_y;
        view.position.Y = Math.Max(view.position.Y, depth + 1);
        foreach (var entity in entirys)
        {
            if (entity == null) continue;
            var away = (entity.position - view.position) * BLOCK_SIZE;
            var place = new Vector3(away.X, -MathF.Round(away.Y), 0);
            if (entity.Object.Position != place) entity.Object.Position = place;
        }
    }
}
