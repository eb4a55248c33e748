using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A swimmer in a pool: it rests at one of the pool's places, and swims on to a free one nearby.</summary>
public class ServiceSlotSwim : ServiceSlotScripted
{
    const float ShortestRest = 3, LongestRest = 8;
    /// <summary>Who swims lies ahead of its feet, and so stops short of the place at which it then stands up.</summary>
    const float BodyLength = .6f;

    public ServiceNodes root = null!;
    /// <summary>What the guest follows. It has the same parent as the places.</summary>
    public SceneObject gizmo = null!;
    public float speed = 1;
    public string[] idle_clips = [], move_clips = [];
    public Sound? sound;

    int selected_node_index = -1;
    bool move;
    /// <summary>When the rest is over.</summary>
    double idle_time;

    public override SceneObject _transform => gizmo;

    public void SelectNode() => Take(root.SelectNode());

    public void SelectNextNode()
    {
        if (root.SelectNextNode(selected_node_index) is >= 0 and var next) Take(next);
    }

    public void SetTransform()
    {
        gizmo.Position = root.GetPosition(selected_node_index);
        gizmo.Rotation = root.GetRotation(selected_node_index);
    }

    public void SetIdle()
    {
        move = false;
        idle_time = Time.Now + Dice.Range(ShortestRest, LongestRest);
        Motion.Play(CommonUtility.RandomSelect(idle_clips));
    }

    public void SetPlay()
    {
        // With nowhere to go, its swim has ended before it began.
        if (!move) return;
        Motion.Play(CommonUtility.RandomSelect(move_clips));
        AttractionSound.Play(sound, gizmo);
    }

    public void MoveToNext()
    {
        var way = root.GetPosition(selected_node_index) - gizmo.Position;
        float distance = way.Length(), run = distance > BodyLength ? distance - BodyLength : distance;
        if (distance > 0) gizmo.LookAt(root.GetWorldPosition(selected_node_index));
        gizmo.KillTweens();
        var end = distance > 0 ? gizmo.Position + Vector3.Normalize(way) * run : gizmo.Position;
        gizmo.MoveLocalTo(end, run / speed).Eased(Ease.Linear).OnFinished(SetIdle);
        move = true;
    }

    public void UpdateGuestTransform() => Hold(gizmo);

    protected override void Prepare()
    {
        move = false;
        selected_node_index = -1;
        idle_time = 0;
        TakeOffCap();
        guest!.accessory.Equip(NPCItem.PART.HEAD, Dice.Value < .5f ? NPCItem.NAME.SHOWER : NPCItem.NAME.SWIM_HAT);
        if (Dice.Value < .5f) guest.accessory.Equip(NPCItem.PART.FACE, NPCItem.NAME.SUNGLASS);
    }

    protected override void Leave()
    {
        TakeOffCap();
        Take(-1);
        gizmo.KillTweens();
    }

    protected override Do[] Script() =>
    [
        Change(),
        Do.Call(BeginPlay),
        Do.Call(SelectNode),
        Do.Call(SetIdle),
        Do.While(Follow, Do.If(() => !move && Time.Now >= idle_time,
            Do.Call(SelectNextNode),
            Do.Call(MoveToNext),
            Do.Call(SetPlay))),
    ];

    /// <summary>Keeps the guest at its place or on its way; false when its time is up.</summary>
    bool Follow()
    {
        // Once the rest is over the next place may be held already, and the swim must begin at the old one.
        if (!move && Time.Now < idle_time) SetTransform();
        UpdateGuestTransform();
        return IsPlayTime();
    }

    void Take(int node)
    {
        root.Unuse(selected_node_index);
        selected_node_index = node;
        root.Use(node, this);
    }

    void TakeOffCap()
    {
        if (guest == null) return;
        guest.accessory.Unequip(NPCItem.PART.HEAD);
        guest.accessory.Unequip(NPCItem.PART.FACE);
    }
}
