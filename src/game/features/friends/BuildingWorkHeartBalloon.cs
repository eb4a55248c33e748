using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The mailbox in which the friends' presents gather. A bubble tells that hearts are waiting.</summary>
public class BuildingWorkHeartBalloon : BuildingWorkFeature
{
    const float CameraDistance = 8, CameraPitch = 14, CameraYaw = 14, EyeHeight = .6f;

    NPCWidget? badge;
    Camera? cam;

    /// <summary>Films the building for its popup, which gives it a target and switches it on.</summary>
    public Camera Cam => cam != null ? cam : cam = MakeCamera();

    Camera MakeCamera()
    {
        var holder = new SceneObject("cam", Object) { Active = false };
        var made = holder.Add(new Camera { Mask = SceneTown.Instance.camera.Value.Mask });
        made.Aim(Object.WorldPosition + Vector3.UnitY * EyeHeight, CameraDistance, pitch: CameraPitch, yaw: CameraYaw);
        return made;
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
