namespace TOWN;

/// <summary>The page of the photo contest. No photo can be entered yet.</summary>
public class UIGamePhotoEvent : UIPopupGameEvents.UIItem
{
    public void OpenMyPhotoPage() { }
}
