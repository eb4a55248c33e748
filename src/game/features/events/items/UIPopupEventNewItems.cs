using Engine;
using R3;

namespace TOWN;

/// <summary>The buildings of the themes that run, by the way to get them. It opens over the HUD.</summary>
public class UIPopupEventNewItems : EventItemsPopup
{
    const int StagePlaces = 3;

    public UIRepeater themes = null!, types = null!;
    public Label title = null!;
    public ReuseGrid grid = null!;

    [Runtime] public int select = -1, type = 1;

    protected override TypedList<EventItemData> Items => field ??= new(grid, EventItems.Paint);

    // A theme may end while the player looks on, and the next one begin.
    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH_UTC).Where(_ => Running).Subscribe(_ => Open(type, select)).AddTo(this);

    public void Open(int type) => Open(type, wanted: -1);

    /// <param name="wanted">The theme to begin with, if it runs.</param>
    public void Open(int type, int wanted)
    {
        EventItems.RefreshCalendar();
        var calendar = EventManager.Instace;
        var running = calendar.list.Select(one => one.id).Where(calendar.CheckActive).Append(EventItems.AnyTheme)
            .Where(id => EventItems.Of(id).Count > 0).ToList();
        select = running.Contains(wanted) ? wanted : running.Count > 0 ? running[0] : -1;
        themes.Show(running, theme => theme, (button, theme) => button.SetText("txt_name", calendar.GetEventName(theme))
            .SetText("txt_time", theme == EventItems.AnyTheme ? "" : calendar.GetLastDay(theme))
            .SetAtlasImage("img_icon", AssetHelper.GetLastResource(EventItems.Of(theme)[0].id)));
        ShowTheme(type);
    }

    void ShowTheme(int type)
    {
        ShowStage();
        types.Show(EventItems.WaysTo(select), way => $"type_{way}", PaintWay);
        foreach (var button in themes.Object.Children) button.GetWidgetHelper().SetActive("wdg_select", button.Id() == select);
        SelectType(type);
    }

    /// <summary>The main piece stands in the middle.</summary>
    void ShowStage()
    {
        var pieces = EventItems.Of(select).OrderBy(item => item.type != Collection.END_TYPE).Select(item => item.id).Distinct().ToList();
        for (int i = 0; i < StagePlaces; i++)
        {
            Widgets.SetActive("img_piece_", i, i < pieces.Count);
            if (i < pieces.Count) Widgets.SetAtlasImage("img_piece_", i, AssetHelper.GetLastResource(pieces[i]));
        }
        EventManager.Instace.GetDate(select, out DateTime end);
        Widgets.SetText("txt_theme", EventManager.Instace.GetEventName(select)).SetActive("wdg_until", select != EventItems.AnyTheme)
            .SetText("txt_until", UIWidgetEventEnd.GetLeftTime(end))
            .SetText("txt_have", Localization.Format("events.items.have",
                Figures.Progress(GameSparksContents.Instance.item_book.HasCount(Collection.ItemsOf(select).DistinctBy(item => item.id)), pieces.Count)));
    }

    /// <summary>The same buildings with filters and an order of one's own.</summary>
    public void OnBrowse()
    {
        Close();
        UIPopupRoot.Instance.Open("town_event_items");
    }

    public void OnSelectEvent(SceneObject btn)
    {
        select = btn.Id();
        ShowTheme(1);
    }

    public void OnSelectTab(SceneObject btn) => SelectType(StringUtility.GetIndex(btn.Name));

    public void SelectType(int type)
    {
        this.type = type;
        Items.Show(EventItems.Of(select, type));
        foreach (var tab in types.Object.Children)
            tab.GetWidgetHelper().SetActive("img_on", StringUtility.GetIndex(tab.Name) == type);
        title.Text = EventItems.NameOf(type);
    }

    public override void Esc()
    {
        if (!BuildingCard.ClosePreview()) Close();
    }
}
