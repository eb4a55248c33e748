namespace TOWN;

/// <summary>The frame of the dialog that shows a buff that was won.</summary>
public class UIPopupBuffReward : UIPopup
{
    public UIPopupBuffReward() => priority = 1;
}
