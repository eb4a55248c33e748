using System.Numerics;
using Engine;
using static TOWN.MineSkillClickEventManager;

namespace TOWN;

/// <summary>
/// The preview of an item: the cells that it would hit, a line that says what to do, and the way back.
/// </summary>
public class MineSkill : Component
{
    public const int NO_SKIIL_INDEX = -1;

    [Record]
    public class Preview
    {
        public SceneObject cancel = null!, skill_0_root = null!, skill_1_root = null!, skill_2_root = null!;
        public MineSkillClickEventManager eventMnager = null!;
        public Vector2 offset = new(62.5f, 996);
        public bool isUseWait;
        public int SkillID = NO_SKIIL_INDEX;

        public void Close()
        {
            isUseWait = cancel.Active = skill_0_root.Active = skill_1_root.Active = skill_2_root.Active = false;
            SkillID = NO_SKIIL_INDEX;
            eventMnager.Deactive();
        }

        public void ActiveSkill(SceneObject root) => isUseWait = cancel.Active = root.Active = true;
        public Vector2 ModifyPosition(Vector2 pos) => pos + offset;

        public void skill_0_open(Vector2 _start_pos, int _length)
        {
            SkillID = 0;
            ActiveSkill(skill_0_root);
            eventMnager.Activate(_start_pos, Direction.UP, _length);
        }

        public void skill_1_open(Vector2 _left_start_pos, int _left_length, Vector2 _right_start_pos, int _right_length)
        {
            SkillID = 1;
            ActiveSkill(skill_1_root);
            eventMnager.Activate(_left_start_pos, Direction.LEFT, _left_length);
            eventMnager.Activate(_right_start_pos, Direction.RIGHT, _right_length);
        }

        public void skill_2_open(List<Vector2> _pos_list, List<int> _index_list)
        {
            SkillID = 2;
            ActiveSkill(skill_2_root);
            eventMnager.Activate(_pos_list);
        }
    }

    public Preview SKILL = new();
}

/// <summary>One cell of the preview that can be clicked.</summary>
public class MineSkillClickEventHandler : Component
{
    [Runtime] public Vector2 position;
}

/// <summary>The marks over the cells in view. Row 0 is the lowest.</summary>
public class MineSkillClickEventManager : Component
{
    public enum Direction { UP, RIGHT, DOWN, LEFT }

    public int colSize = 12, rowSize = 6;
    public SceneObject eventReciverRoot = null!, oriEventReciever = null!;
    public MineGame mineGame = null!;

    /// <summary>Row by row; made when an item is first used.</summary>
    readonly List<MineSkillClickEventHandler> eventRecivers = [];

    public void Build()
    {
        foreach (var old in eventRecivers) old.Object.DestroyNow();
        eventRecivers.Clear();
        for (int i = 0; i < colSize * rowSize; i++)
        {
            var cell = oriEventReciever.Copy(eventReciverRoot, active: false);
            cell.Name = $"mark_{i % colSize}_{i / colSize}";
            cell.Position = new Vector3(i % colSize, i / colSize, 0) * MineGame.BLOCK_SIZE;
            eventRecivers.Add(cell.Get<MineSkillClickEventHandler>()!);
        }
    }

    public (int Column, int Row) GetCoordinate(Vector2 cell) => ((int)cell.X, mineGame.LowestRow - (int)cell.Y);

    public static Vector2 GetNextPosition(Vector2 pos, Direction dir) => pos + dir switch
    {
        Direction.UP => -Vector2.UnitY,
        Direction.RIGHT => Vector2.UnitX,
        Direction.DOWN => Vector2.UnitY,
        _ => -Vector2.UnitX,
    };

    public void Activate(Vector2 position)
    {
        if (eventRecivers.Count == 0) Build();
        var (column, row) = GetCoordinate(position);
        if (column >= colSize || row >= rowSize) return;
        var cell = eventRecivers[column + row * colSize];
        cell.position = position;
        cell.Object.Active = true;
    }

    public void Activate(Vector2 startPosition, Direction dir, int length)
    {
        for (var at = startPosition; length-- > 0; at = GetNextPosition(at, dir)) Activate(at);
    }

    public void Activate(List<Vector2> list) => list.ForEach(Activate);

    public void Deactive()
    {
        foreach (var cell in eventRecivers) cell.Object.Active = false;
    }

    public void OnClicked(MineSkillClickEventHandler reciver) =>
        mineGame.OnSkill(mineGame.skill.SKILL.SkillID, reciver.position);
}
