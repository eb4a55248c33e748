using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// A spot on the sand where a bottle washes up while letters with hearts are waiting. Its bubble is the way in.
/// </summary>
public class BuildingWorkBottleLetter : BuildingWork
{
    NPCWidget? bottle_widget;

    protected override void Awake() =>
        GameSparksEvent.onSocialHeart.Where(_ => User.current.own && building != null).Subscribe(Setting).AddTo(this);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        Setting(0);
    }

    void Setting(int _count)
    {
        if (Object.Find("bottle_letter") is { } bottle_letter) bottle_letter.Active = _count > 0;
        if (_count > 0)
            bottle_widget = SceneTownWidget.Instance.Add("hearts_waiting", building.Object, mark, _ => OnClick());
        else if (bottle_widget != null) SceneTownWidget.Instance.Dispose(ref bottle_widget);
    }

    public override bool HasCompletedWork() => true;
    public void OnClick() => SceneTown.Instance.BuildingSelect(building, false, true);
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_gift_heart");
}
