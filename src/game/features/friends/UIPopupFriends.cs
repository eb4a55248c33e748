namespace TOWN;

/// <summary>The list of friends. It has no screen yet, so there is no tab to choose and nobody to point at.</summary>
public class UIPopupFriends : UIPopupBase
{
    public void FingerOn() { }
    public void SelectTab(int index) { }
}
