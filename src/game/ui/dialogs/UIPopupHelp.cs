using Engine;

/// <summary>A book of topics, each with a tab for every page. A topic's id is the key of its title; "ID_0" names its first tab.</summary>
public class UIPopupHelp : Component
{
    [Record]
    public class HELP
    {
        public string id = "";
        public SceneObject[] desc = [];
    }

    [Record]
    public class LIST
    {
        public SceneObject parent = null!, item = null!;
    }

    [Record]
    public class BOARD
    {
        public SceneObject main = null!;
        public Label title = null!;
        public Toggle[] toggle = [];
    }

    public LIST list = new();
    public HELP[] help = [];
    public BOARD board = new();

    SceneObject[] _pages = [];

    protected override void Start()
    {
        foreach (var (index, topic) in help.Index())
        {
            var button = Widget.AddChild(list.parent, list.item);
            button.Name = index.ToString();
            button.GetWidgetHelper().SetText("txt_name", Localization.Get(topic.id));
        }
    }

    public void OnSelect(SceneObject button)
    {
        if (help.ElementAtOrDefault(StringUtility.GetIndex(button.Name)) is not { } topic) return;
        foreach (var page in help.SelectMany(other => other.desc)) page.Active = false;
        _pages = topic.desc;
        board.main.Active = true;
        board.title.Text = Localization.Get(topic.id);
        foreach (var (index, tab) in board.toggle.Index())
        {
            tab.Object.Active = index < _pages.Length;
            if (tab.Object.Active) tab.Object.GetWidgetHelper().SetText("txt_name", Localization.Get($"{topic.id}_{index}"));
        }
        Show(0);
    }

    public void OnSelectDesc(SceneObject button) => Show(StringUtility.GetIndex(button.Name));

    void Show(int shown)
    {
        if (shown >= _pages.Length) return;
        foreach (var (index, page) in _pages.Index()) page.Active = index == shown;
        foreach (var (index, tab) in board.toggle.Index()) tab.Set(index == shown, notify: false);
    }
}
