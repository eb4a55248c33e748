namespace TOWN;

/// <summary>A window over the sea chart. The chart decides which of them the back key closes.</summary>
public abstract class UIPopupFishingDialog : UIPopupBase
{
    public UIPopupFishing2 popupFishing = null!;

    protected void Show()
    {
        Object.Active = true;
        Begin();
    }

    public void Close() => End(false);
    public virtual void OnClose() => Close();
    public override void Esc() => popupFishing.Esc();
}
