using System.Collections;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Keeps a character in the town for each staff member in a slot. See docs/attractions.md.</summary>
public class SceneTownStaff : Component
{
    public static SceneTownStaff Instance { get; private set; } = null!;

    /// <summary>The template of the characters.</summary>
    public SceneObject staff = null!;
    public readonly List<ITEM> list = [];

    public record ITEM(int id, SceneObject agent);

    protected override void Awake() => Instance = this;

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.STAFF_WORK_END).Subscribe(told => Remove(told.id)).AddTo(this);
        StartRoutine(AddAll());
    }

    public void Add(int id)
    {
        if (GameDatabase.findCrew(id) == null) return;
        var agent = staff.Copy(Object, active: true);
        list.Add(new(id, agent));
        agent.WorldPosition = GuestHelper.Somewhere();
        agent.Get<NPCStaff>()!.Init(id);
    }

    public NPCStaff? Find(int id) => list.Find(item => item.id == id)?.agent.Get<NPCStaff>();

    /// <summary>Takes what a shift that is over has earned.</summary>
    public void Collect(int id) => Find(id)?.OnSelect();

    public void Remove(int id)
    {
        if (list.Find(item => item.id == id) is not { } leaving) return;
        foreach (var component in leaving.agent.Components) component.StopRoutines();
        leaving.agent.Destroy();
        list.Remove(leaving);
    }

    IEnumerator AddAll()
    {
        // Only then is it known where one can stand.
        while (!SceneTown.done) yield return null;
        foreach (int id in User.current.staff.slot.Where(id => id > 0)) Add(id);
    }
}
