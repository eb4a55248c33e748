using Engine;

/// <summary>Shows the main building of a theme.</summary>
public class UIWidgetEventMainBuildingIcon : Component
{
    public enum MODE { LAST_EVENT, SELECT }

    /// <summary>The theme that a guide is opened for.</summary>
    public static int event_id = -1;

    public MODE mode;
    public Sprite? sprite;

    static UIWidgetEventMainBuildingIcon() => World.Emptied += static () => event_id = -1;

    public static void SetEventID(int id) => event_id = id;

    protected override void OnEnable()
    {
        var shown = sprite != null ? sprite : Get<Sprite>();
        var calendar = TOWN.EventManager.Instace;
        long now = SyncTimeControl.Calendar.DateTimeUtc;
        calendar.SetActive(now, UserHelper.GetRank());
        int id = mode == MODE.SELECT ? event_id : calendar.GetLatestActiveEvent(TOWN.EventManager.EVENT.THEME);
        if (shown == null || id < 0 || !calendar.CheckEvent(id, now, UserHelper.GetRank())) return;
        var main = GameDatabase.Instance.event_items
            .Find(item => item.event_id == id && item.type == TOWN.Collection.END_TYPE);
        if (GameDatabaseSearch.Building(main?.id ?? 0) is { } building)
            UIAtlasManager.Instance.Set(shown, AssetHelper.GetResource(building.Last));
    }
}

/// <summary>Goes when it is told so by name.</summary>
public class UIWidgetEventInactive : Component
{
    public string message = "";

    public void OnGameEventNotify(string tag, int id, int count, object[] args)
    {
        if (tag == message) Object.Active = false;
    }
}

/// <summary>Holds the events of an older list, and does nothing by itself.</summary>
public class UIWidgetGameEvent : Component
{
    [Record]
    public class ITEM
    {
        public float time = 2;
        public SceneObject obj = null!;
    }

    public SceneObject? uiItem;
    public float duration = 3;
    public List<ITEM> items = [];

    protected override void Start() => Enabled = false;
}
