using Engine;

/// <summary>Tells of one thing that an event gives. It has no screen yet.</summary>
public class UIPopupEventNotice : UIPopup
{
    [Runtime] public Item? item;

    public static UIPopupEventNotice? Popup() => UIPopupRoot.Activate<UIPopupEventNotice>("town_event_notice");

    public void SetItem(int id, int count) => item = new(id, count);
}
