using Engine;

namespace TOWN;

/// <summary>One box as it stands in the town: the crate of an order, or the parcel that has come back for it.</summary>
public class MODEL_BOX : Component
{
    public SceneObject body = null!, cap = null!, check = null!, reward = null!;
    /// <summary>Where the picture of the reward floats.</summary>
    public SceneObject reward_image = null!;

    protected override void Awake() => ShowPlace(open: false);
    protected override void OnDestroy() => HidePicture();

    /// <summary>An empty crate, or nothing.</summary>
    public void ShowPlace(bool open)
    {
        body.Active = open;
        cap.Active = check.Active = reward.Active = false;
        HidePicture();
    }

    public void ShowOrder(bool filled, bool canBeFilled)
    {
        ShowPlace(open: true);
        cap.Active = filled;
        check.Active = canBeFilled;
    }

    /// <param name="id">What is still in it; 0 when it has been collected.</param>
    public void ShowReward(bool earned, int id, Action onClick)
    {
        body.Active = cap.Active = check.Active = false;
        reward.Active = earned;
        if (!earned || id == 0) HidePicture();
        else if (SceneTownWidget.Instance.Add("box_reward", Object, reward_image, _ => onClick()) is { } picture)
            picture.Object.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(id));
    }

    void HidePicture()
    {
        if (SceneTownWidget.Instance != null) SceneTownWidget.Instance.Remove(Object);
    }
}
