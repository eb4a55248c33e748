using System.Collections;
using System.Numerics;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The three items: one breaks upwards, one sideways, one any block in sight. Each shows first what it would hit.
public partial class MineGame
{
    public static readonly int[] ITEM_IDS = [40308, 40309, 40310];
    public const int skill_damage_00 = 2, skill_damage_01 = 2;
    const int Upward = 0, Sideways = 1, Bomb = 2, UpwardReach = 4, BombDamage = 99999999;

    public MineSkill skill = null!;
    public SceneObject[] skillHighlight = [];

    /// <summary>The lowest row that is offered to an item.</summary>
    public int LowestRow => Math.Max(player.highest_record_y + 1, FirstViewRow);

    /// <param name="_item">Its name is the number of the item.</param>
    public void OnUseItem(SceneObject _item)
    {
        if (IsPlay) return;
        int index = StringUtility.GetID(_item.Name);
        OnCancelItem();
        if (AssetHelper.GetCount(ITEM_IDS[index]) < 1)
        {
            if (popup != null) popup.OnAddItem(_item);
            else UIToast.Message(Localization.Get("mine.no_item"));
            return;
        }
        if (!HasFuel()) return;
        if (!Preview(index))
        {
            UIToast.Message(Localization.Get("788 Nothing to hit there."));
            return;
        }
        player.DisableArrows();
        skillHighlight[index].Active = true;
    }

    bool Preview(int index)
    {
        var at = player.position;
        if (index == Upward)
        {
            // In the picture's top row nothing could be clicked: all that he would strike lies above it.
            int length = at.Y > LowestRow - row + 1 ? Reach(Up, UpwardReach, skill_damage_00, withLast: false) : 0;
            if (length > 0) skill.SKILL.skill_0_open(at + Up, length);
        }
        else if (index == Sideways)
        {
            int left = Reach(Left, col, skill_damage_01, withLast: true);
            int right = Reach(Right, col, skill_damage_01, withLast: true);
            if (left + right > 0) skill.SKILL.skill_1_open(at + Left, left, at + Right, right);
        }
        else
        {
            // Where he stands there is nothing to break, and nowhere to go.
            var kept = Enumerable.Range(0, col * row)
                .Where(i => BombCell(i) != at && GetBlock(BombCell(i)) is { isInvincibility: false }).ToList();
            skill.SKILL.skill_2_open(kept.ConvertAll(BombCell), kept);
        }
        return skill.SKILL.isUseWait;
    }

    Vector2 BombCell(int index) => new(index % col, LowestRow - index / col);

    /// <summary>The cells in a line from the miner, up to a wall or an unbreakable block.</summary>
    IEnumerable<MineBlock> Line(Vector2 step, int most)
    {
        var from = player.position;
        for (int i = 1; i <= most && GetBlock(from + step * i) is { isInvincibility: false } cell; i++)
            yield return cell;
    }

    /// <param name="withLast">Whether the block that withstands the damage counts as hit.</param>
    int Reach(Vector2 step, int most, int damage, bool withLast)
    {
        int length = 0;
        foreach (var (i, cell) in Line(step, most).Index())
        {
            if (cell.health > damage) return withLast ? i + 1 : length;
            if (!cell.IsDestroy) length = i + 1;
        }
        return length;
    }

    public bool CheckSkill(int _index)
    {
        if (_index != Upward || Enumerable.Range(1, UpwardReach)
            .Any(i => GetBlock(player.position + Up * i) is { IsBreakable: true }))
            return true;
        UIToast.Message(Localization.Get("788 Nothing to hit there."));
        return false;
    }

    public void OnCancelItem()
    {
        ClosePreview();
        CheckArrows();
    }

    void ClosePreview()
    {
        skill.SKILL.Close();
        foreach (var highlight in skillHighlight) highlight.Active = false;
    }

    /// <param name="option">Its name ends in the bomb's cell, or in 1 for the right side.</param>
    public void OnSkill(SceneObject item, SceneObject option)
    {
        int index = StringUtility.GetID(item.Name), choice = StringUtility.GetIndex(option.Name);
        OnSkill(index, index == Bomb ? BombCell(choice) : player.position + (choice == 1 ? Right : Left));
    }

    public void OnSkill(int id, Vector2 position)
    {
        if (IsPlay) return;
        IsPlay = true;
        ClosePreview();
        GameEvent.Publish(MINE_GAME_USE_ITEM, id, 1);
        Sound($"mine_skill{id}");
        UseItem(id);
        StartRoutine(id switch
        {
            Upward => BreakUpward(),
            Sideways => BreakSideways(position.X > player.position.X ? Right : Left),
            _ => Blow(position),
        });
    }

    public void UseItem(int _index)
    {
        GameEvent.Use(ITEM_IDS[_index], 1);
        onUseItem.OnNext(_index);
        LogEvent.SendAction("mine_use");
    }

    public void AddItem(int _index) => onUseItem.OnNext(_index);

    IEnumerator BreakUpward()
    {
        Act(MinePlayer.ACTION.ATTACK_TOP);
        UseOxygen();
        int broken = 0;
        for (int i = 1; i <= UpwardReach && GetBlock(player.position + Up * i) is { } cell; i++)
        {
            map.Sight(this, cell.position);
            if (cell.IsDestroy) continue;
            if (cell.isInvincibility || !Strike(cell, skill_damage_00)) break;
            broken++;
        }
        GameEvent.Publish(MINE_BLOCK_BREAK, count: broken);
        map.SightRound(this, player.position);
        yield return StrokeSeconds;
        Finish();
    }

    IEnumerator BreakSideways(Vector2 step)
    {
        Act(MinePlayer.ACTION.ATTACK_SIDE, step == Right);
        UseOxygen();
        int passed = 0;
        foreach (var cell in Line(step, col))
        {
            var at = cell.position;
            if (!Strike(cell, skill_damage_01)) break;
            passed++;
            yield return Enter(at, 2 * player.speed);
        }
        GameEvent.Publish(MINE_BLOCK_BREAK, count: passed);
        Finish();
    }

    IEnumerator Blow(Vector2 target)
    {
        var cell = GetBlock(target)!;
        bool rock = cell.IsBreakable;
        map.Sight(this, target);
        if (rock) UseOxygen();
        if (!cell.isInvincibility) Strike(cell, BombDamage);
        if (rock)
        {
            GameEvent.Publish(MINE_BLOCK_BREAK, count: 1);
            yield return StrokeSeconds;
        }
        if (IsEmptyBlock(target))
        {
            yield return Enter(target, 2 * player.speed);
            if (KeepRecord() is > 0 and var rows) Announce(rows);
        }
        Finish();
    }
}
