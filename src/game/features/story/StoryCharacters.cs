using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>A character who has, beside the post, a place where the story may leave it.</summary>
public abstract class NPCWithStorySpot : NPC
{
    protected const int Away = 0, AtPost = 1, AtStorySpot = 2;

    protected int Placement => UserHelper.GetNpc(User.current).GetIndex(ID);
}

/// <summary>The pilot: in her plane when she is at her post, or resting in Gerold's yard.</summary>
public class NPCCyndi : NPCWithStorySpot
{
    int BUILDING_AIRPORT_READY;

    static BuildingWorkAirport2? Airport => SceneTown.Instance.FindBuildingWorkAirport();

    protected override void Start()
    {
        base.Start();
        GameEvent.onLoadComplete.Subscribe(_ => SetCockpit()).AddTo(this);
    }

    public override void Init()
    {
        BUILDING_AIRPORT_READY = TownState.Instance.GetHandle(TownStateID.BUILDING_AIRPORT_READY);
        LeaveCockpit();
        base.Init();
        if (Placement == AtStorySpot)
            Chapter.SetNpcPositionAndRotation(model, 71.084f, 0, 45.463f, 239.4638f, "sunbed");
        SetCockpit();
    }

    public override void Stop()
    {
        LeaveCockpit();
        base.Stop();
    }

    public void SetCockpit()
    {
        if (model == null || Placement != AtPost) return;
        var airport = Airport;
        model.Active = airport != null;
        if (airport == null || airport.Object.FindDeep("cockpit") is not { } seat) return;
        model.SetParent(seat);
        model.ResetLocal();
    }

    void LeaveCockpit() => model.SetParent(SceneTownNpc.Instance.model_parent);

    public override bool IsNudge() => TownState.Instance.GetValue(BUILDING_AIRPORT_READY) && base.IsNudge();

    public override void Select(bool long_press)
    {
        if (Airport != null) base.Select(long_press);
        else SceneTown.BuildingLandUnselect();
    }
}

/// <summary>The beach guard: on watch, or in bed after his great day.</summary>
public class NPCTed : NPCWithStorySpot
{
    public const string Bed = "1303_ted_bed";

    /// <summary>What stands at his post with him.</summary>
    public IReadOnlyList<SceneObject> objects => Object.Children;

    public static void PutToBed(SceneObject ted)
    {
        Chapter.SetNpcPositionAndRotation(ted, 62.98f, .24f, 23.93f, 248.1845f, "bed_idle");
        Chapter.TurnOnCutSceneObject(Bed);
    }

    public override void Init()
    {
        base.Init();
        objects[0].Active = Placement is not (Away or AtStorySpot);
        if (Placement == AtStorySpot) PutToBed(model);
        else Chapter.TurnOffCutSceneObject(Bed);
    }

    public override void Stop()
    {
        base.Stop();
        Chapter.TurnOffCutSceneObject(Bed);
    }
}

/// <summary>The host of Coral Hill, at her post or beside the heliport. She never asks for goods.</summary>
public class NPCMari : NPCWithStorySpot
{
    public override void Init()
    {
        model.Active = Placement != Away;
        EnableCollider(model.Active);
        if (!model.Active) return;
        var post = pivot.WorldPosition;
        if (Placement == AtStorySpot) Chapter.SetNpcPositionAndRotation(model, 88.388f, 0, 10.355f, 242.7327f, "idle");
        else Chapter.SetNpcPositionAndRotation(model, post.X, 0, post.Z, pivot.Angles.Y, "idle");
    }
}
