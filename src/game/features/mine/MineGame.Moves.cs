using System.Collections;
using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;
using static TOWN.MinePlayer;

namespace TOWN;

// Stepping, digging and falling.
public partial class MineGame
{
    const float StrokeSeconds = .5f;
    static readonly Vector2 Left = new(-1, 0), Right = new(1, 0), Up = new(0, -1), Down = new(0, 1);
    static readonly Key[] ArrowKeys = [Key.Left, Key.Right, Key.Up, Key.Down];

    /// <summary>They carry the fuel's id, the new depth record and the number of the item.</summary>
    public readonly Subject<int> onUseOxygen = new(), onMoved = new(), onUseItem = new();
    [Runtime] public Vector2 next_MoveTo;
    /// <summary>An action runs.</summary>
    [Runtime] public bool IsPlay;

    public MinePlayer.ACTION CurrentPlayerAction => player != null ? player.GetCurrentAction() : MinePlayer.ACTION.IDLE;

    public void OnClickLeft() => Go(Left);
    public void OnClickRight() => Go(Right);
    public void OnClickUp() => Go(Up);
    public void OnClickDown() => Go(Down);

    // The arrow keys press the arrows that the mouse could: not what a window covers, nor what a lesson keeps.
    protected override void Update()
    {
        for (int i = 0; i < ArrowKeys.Length; i++)
            if (Input.WentDown(ArrowKeys[i]) && player.arrows[i].Active && Pointer.Reaches(player.arrows[i].Get<Widget>()!))
                player.arrows[i].Get<Button>()!.Click.Run();
    }

    void Go(Vector2 step)
    {
        bool walks = step.Y == 0 && IsEmptyBlock(player.position + step);
        if (IsPlay || !walks && !HasFuel()) return;
        next_MoveTo = step;
        CheckBlock();
    }

    public bool CheckOxygen() => work.Fuel > 0;

    bool HasFuel()
    {
        if (!CheckOxygen()) UIToast.Message(Localization.Get("303 Not enough fuel."));
        return CheckOxygen();
    }

    public void UseOxygen()
    {
        GameEvent.Use(FUEL_ID, 1);
        player.Refresh(this);
        if (!CheckOxygen()) GameEvent.Publish(MINE_GAME_LACK_OXYGEN, count: 1);
        onUseOxygen.OnNext(FUEL_ID);
        LogEvent.SendAction("mine_use");
    }

    void CheckArrows()
    {
        var at = player.position;
        Offer(DIRECTION.LEFT, GetBlock(at + Left) is { isInvincibility: false });
        Offer(DIRECTION.RIGHT, GetBlock(at + Right) is { isInvincibility: false });
        Offer(DIRECTION.UP, GetBlock(at + Up) is { IsBreakable: true });
        Offer(DIRECTION.DOWN, GetBlock(at + Down) is { IsBreakable: true });
        player.UpdateArrows();

        void Offer(DIRECTION direction, bool open) => player.arrows[(int)direction].Active |= open;
    }

    void CheckBlock() => MoveTo(player.position + next_MoveTo);

    public void MoveTo(Vector2 _next_position)
    {
        player.DisableArrows();
        if (!IsEmptyBlock(_next_position)) StartRoutine(Dig(GetBlock(_next_position)!));
        else if (_next_position.Y >= player.position.Y) StartRoutine(Walk(_next_position));
    }

    void Act(MinePlayer.ACTION pose, bool right = false)
    {
        IsPlay = true;
        player.SetAction(pose);
        player.SetDirection(right ? DIRECTION.RIGHT : DIRECTION.LEFT);
    }

    /// <summary>One of the three takes of a sound.</summary>
    static void Sound(string name) => SoundManager2.Instance.Play($"{name}_{Dice.Range(1, 4)}");

    IEnumerator Dig(MineBlock block)
    {
        var step = block.position - player.position;
        Sound("mine_attack");
        if (step.X != 0) Act(MinePlayer.ACTION.ATTACK_SIDE, right: step.X > 0);
        else Act(step.Y < 0 ? MinePlayer.ACTION.ATTACK_TOP : MinePlayer.ACTION.ATTACK_DOWN);
        UseOxygen();
        bool broken = Strike(block, player.attack);
        if (!broken) GameEvent.Publish(MINE_GAME_UNBROKEN_ATTACK, count: 1);
        yield return StrokeSeconds;
        if (broken) GameEvent.Publish(MINE_BLOCK_BREAK, count: 1);
        Finish();
    }

    /// <summary>
    /// Tells whether the cell is open afterwards. The shaft is saved with what it paid, so nothing pays twice.
    /// </summary>
    bool Strike(MineBlock block, int damage)
    {
        block.Damage(damage);
        if (block.IsDestroy)
        {
            var at = block.position;
            Sound("mine_block_destroy");
            map.list[GetIndex(at)] = map.MakeEmptyBlock(this, (int)at.X, (int)at.Y, sight: true);
            foreach (var cell in MineMap.Around(at)) map.RefreshBlock(this, cell);
            block.Remove(this);
        }
        else block.Refresh(this);
        Save();
        return block.IsDestroy;
    }

    IEnumerator Walk(Vector2 target)
    {
        Act(MinePlayer.ACTION.MOVE, target.X > player.position.X);
        SoundManager2.Instance.Play("mine_move_1");
        yield return Enter(target, player.speed);
        KeepRecord();
        Finish();
    }

    void Finish()
    {
        player.DisableArrows();
        CheckArrows();
        Save();
        next_MoveTo = default;
        IsPlay = false;
        CheckDown();
    }

    void CheckDown()
    {
        if (GetBlock(player.position + Down) is { IsDestroy: true }) StartRoutine(Fall());
        else player.SetAction(MinePlayer.ACTION.IDLE);
    }

    IEnumerator Fall()
    {
        Act(MinePlayer.ACTION.FALL);
        player.DisableArrows();
        yield return Enter(player.position + Down, player.speed);
        CheckArrows();
        KeepRecord();
        Announce(rows: 1);
        IsPlay = false;
        CheckDown();
    }

    // Missions read the depth from the record.
    void Announce(int rows)
    {
        Save();
        GameEvent.Publish(MINE_MOVE_DOWN, count: rows);
        GameEvent.Publish(MINE_DISTANCE, count: player.highest_record_y);
    }

    /// <summary>Tells by how many rows the miner has beaten his record.</summary>
    int KeepRecord()
    {
        int gained = (int)player.position.Y - player.highest_record_y;
        if (gained < 1) return 0;
        player.highest_record_y += gained;
        var record = new Vector2(0, player.highest_record_y);
        TrimEntity();
        map.Trim(record, this);
        background.Trim(record, this);
        onMoved.OnNext(player.highest_record_y);
        return gained;
    }

    IEnumerator Enter(Vector2 cell, float speed)
    {
        yield return _MoveTo(player, cell, speed);
        map.SightRound(this, cell);
    }

    static IEnumerator _MoveTo(MineEntity entity, Vector2 target, float speed)
    {
        var start = entity.position;
        float duration = Vector2.Distance(start, target) / speed;
        for (float elapsed = Time.Delta; elapsed < duration; elapsed += Time.Delta)
        {
            entity.position = Vector2.Lerp(start, target, elapsed / duration);
            yield return null;
        }
        entity.position = target;
    }
}
