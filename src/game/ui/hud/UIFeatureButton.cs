using Engine;

namespace TOWN;

/// <summary>Takes a button off the screen when the game has no popup or page of this name for it to open.</summary>
public class UIFeatureButton : Component
{
    public string screen = "";

    public static bool Exists(string screen) => UIPopupRoot.Instance.Find(screen) != null || UIPageManager.Instance.Object.Find(screen) != null;

    protected override void Start() => Object.Active = Exists(screen);
}
