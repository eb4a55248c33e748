using Engine;
using TOWN;

/// <summary>The popup "event2": one speaker in a box that can stand out of the way of what is talked about.</summary>
public class MissionScript2 : ScriptPlayer
{
    const float Edge = 276, OutOfSight = -1000;

    [Record]
    public class NPC
    {
        public Sprite portrait = null!;
        public Label script_label = null!;

        [Runtime] public int id;
    }

    public NPC left = new();
    public SceneObject pivot = null!;

    [Runtime] public bool ControlPage = true;

    protected override bool HidesPage => ControlPage;

    public void SetControlPage(bool value) => ControlPage = value;
    public void Reset() { }

    public void PivotSetting(string anchor) =>
        pivot.Position = new(0, anchor switch { "" or "bottom" => -Edge, "top" => Edge, _ => 0 }, 0);

    public override void Open(int id)
    {
        if (pivot.Position.Y == OutOfSight) PivotSetting("");
        base.Open(id);
    }

    protected override void Update() => skip |= Input.AnyDown;

    protected override Label Introduce(ScriptData.VALUE line)
    {
        if (Portrait.IconOf(line.npc) is { Length: > 0 } icon) UIAtlasManager.Instance.Set(left.portrait, icon);
        left.id = line.npc;
        left.script_label.Text = "";
        return left.script_label;
    }

    protected override void Finished()
    {
        pivot.Position = new(0, OutOfSight, 0);
        ControlPage = true;
    }
}
