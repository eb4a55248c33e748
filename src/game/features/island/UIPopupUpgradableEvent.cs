using Engine;

namespace TOWN;

/// <summary>Announces the event island, once a day at most if the player wishes so.</summary>
public class UIPopupUpgradableEvent : UIPopup
{
    public Toggle toggle = null!;
    public UIWidgetEventEnd event_end = null!;
    public KZMEvent type = KZMEvent.EVENT_ISLAND;

    [Runtime] public int event_id = 10;

    string Key => type + "_check_oneday";

    public void Open(bool attendance) => Open();

    public override void Open()
    {
        var (calendar, now) = (EventManager.Instace, SyncTimeControl.Calendar.DateTimeUtc);
        calendar.SetActive(now, UserHelper.GetRank());
        toggle.Value = !EventHelper.CheckOneday(type, TimeControl.Date);
        // While the machine's date stands before the event, it is not over and does not run either.
        if (EventSquare.Stage is not { } stage || EventSquare.IsOver || EventSquare.RunningEvent(stage) is not { } running)
        {
            Close();
            return;
        }
        event_id = stage.event_id;
        event_end.ShowEnd(running.end);
        Widgets.SetText("txt_name", calendar.GetEventName(event_id)).SetAtlasImage("img_island", EventSquare.Building!.resource);
        Begin();
    }

    public override void Close()
    {
        if (toggle.Value) PlayerPrefsEx.SetLong(Key, TimeControl.Date);
        else Preferences.Delete(Key);
        base.Close();
    }

    public void OpenEventPopUp()
    {
        Close();
        if (IslandStages.Building != null) SceneTown.Instance.camera.MoveTo2(IslandStages.Building.building.Object.WorldPosition, 0);
        else Maps.AskToGo(Maps.Sunmere, EventSquare.Index);
    }
}
