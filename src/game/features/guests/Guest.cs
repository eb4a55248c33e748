using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The guests of the town that is shown. Its object stands at the world's origin.</summary>
public class Guest : Component
{
    /// <summary>The template of a guest.</summary>
    public SceneObject guest = null!;
    public int update_inteval_frame = 2;

    public readonly List<NPCGuest> list = [];
    public readonly Subject<NPCGuest> onEnter = new(), onExit = new();

    /// <summary>A tick may change the list.</summary>
    readonly List<NPCGuest> _ticked = [];

    public int Count => list.Count;

    /// <summary>Where arriving guests appear, and where their first walk ends.</summary>
    public SceneObject EnterStart => Object.Find("enter/start")!;
    public SceneObject EnterEnd => Object.Find("enter/end")!;

    protected override void Start() => GuestEvent.onExitTown.Where(list.Contains).Subscribe(leaving =>
    {
        Archive.Instance.GuestRemove(leaving.ID);
        leaving.movement.Enable = false;
        Remove(leaving);
    }).AddTo(this);

    protected override void Update()
    {
        if (!SceneTown.done || Time.Frame % update_inteval_frame != 0) return;
        _ticked.Clear();
        _ticked.AddRange(list);
        foreach (var one in _ticked)
            if (one != null) one.DoUpdate();
    }

    public NPCGuest? Find(int id)
    {
        foreach (var one in list)
            if (one.ID == id) return one;
        return null;
    }

    /// <summary>A new guest who stays: the player's record keeps it.</summary>
    /// <param name="data">Its kind; 0 for any.</param>
    public SceneObject Enter(Vector3 position, NPCFSMState? state, int data)
    {
        var made = Spawn(Archive.Instance.GuestAddInstanceID(), data, position, state);
        Archive.Instance.GuestUpdate(made.ID, made.data.id);
        return made.Object;
    }

    public SceneObject Add(Vector3 position, NPCFSMState? state, int data) =>
        Spawn(Archive.Instance.GuestAddInstanceID(), data, position, state).Object;

    /// <summary>Brings a saved guest back.</summary>
    public SceneObject Add(int id, int data, NPCFSMState? state) => Spawn(id, data, default, state).Object;

    NPCGuest Spawn(int id, int data, Vector3 position, NPCFSMState? state)
    {
        var made = guest.Copy(Object, active: true).Get<NPCGuest>()!;
        made.Object.WorldPosition = position;
        made.ID = id;
        made.Init(data);
        made.SetState(state);
        list.Add(made);
        return made;
    }

    public void Remove(NPCGuest guest) => list.Remove(guest);
    public void Enter(NPCGuest guest) => onEnter.OnNext(guest);
    public void Exit(NPCGuest guest) => onExit.OnNext(guest);
    public void Resume() { }

    public static GuestData SelectGuest(int level, int status, int easy, int normal, int hard) =>
        CommonUtility.RandomSelect(GameDatabase.Instance.guests);
}

public class GuestEnter : Component;
