using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The mailbox in which the friends' presents gather. A bubble tells that hearts are waiting.</summary>
public class BuildingWorkHeartBalloon : BuildingWorkFeature
{
    const float CameraDistance = 9, CameraPitch = 9, CameraYaw = 12, EyeHeight = .75f;
    const string Garden = "heart_stage";

    /// <summary>Far from the island, and from the stages of the models in popups.</summary>
    static readonly Vector3 Stage = new(-400, -200, 0);
    static readonly Color Sky = Color.FromBytes(189, 235, 250);

    NPCWidget? badge;
    Camera? cam;

    /// <summary>Films the mailbox in a garden of its own for the popup, which gives it a target and switches it on.</summary>
    public Camera Cam => cam != null ? cam : cam = MakeCamera();

    Camera MakeCamera()
    {
        // Not below the building, whose models get an outline while it is chosen.
        var holder = new SceneObject("heart mailbox stage") { Active = false };
        var made = holder.Add(new Camera { Mask = 1u << Layers.Preview, Background = Sky });
        made.Aim(Stage + Vector3.UnitY * EyeHeight, CameraDistance, pitch: CameraPitch, yaw: CameraYaw);
        // They belong to the camera, so they are there only while it films.
        foreach (string source in new[] { Garden, AssetHelper.GetResource(building.ID) })
        {
            var model = Model.Make(source, holder).Object;
            model.WorldPosition = Stage;
            model.WorldRotation = Turn.FromAngles(new(0, 180, 0));
            model.SetLayerDeep(Layers.Preview);
        }
        return made;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (cam != null) cam.Object.Destroy();
    }

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        GameEvent.Receive(RANK_UP, RECEIVABLE_HEART_COUNT_UPDATE).Select(_ => 0).Merge(GameEvent.onPostLoadComplete)
            .Where(_ => b is not BuildingPreview).Subscribe(_ => CheckBadge()).AddTo(this);
    }

    public bool CheckBadgeActive() => SceneTown.owner && !HasCompletedWork();

    public static bool HasHerats() =>
        GameSparksContents.Instance.friend_presents.receive_list.SelectMany(GameSparksFriendPresents.HeartsIn).Any();

    public bool CheckBadge()
    {
        bool shown = CheckBadgeActive() && HasHerats();
        if (shown) badge = SceneTownWidget.Instance.Add("hearts_waiting", building.Object, mark, _ => Choose());
        else SceneTownWidget.Instance.Dispose(ref badge);
        return shown;
    }

    void Choose() => SceneTown.Instance.BuildingSelect(building);

    public override SceneObject? OpenPopup()
    {
        if (CheckBadgeActive()) return UIPopupRoot.Instance.Open("town_heart", this);
        UIToast.Message(Localization.Format("220 Opens at level {0}.", building.data!.level));
        return null;
    }
}
