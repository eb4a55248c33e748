using Engine;

namespace TOWN;

/// <summary>
/// The shortcuts from before <see cref="UIWidgetQuickButtons"/>. Its entries stay hidden; their row lays itself out.
/// </summary>
public class UIWidgetQuick : Component
{
    [Record]
    public class BUILD
    {
        public int level;
        public SceneObject? main;
    }

    [Record]
    public class MINE
    {
        public SceneObject? root;
        public Slider? progressBar;
        public Label? label;
    }

    public SceneObject? Question, Order, Roomservice;
    public BUILD Airport = new();
    public MINE mine = new();

    protected override void Awake()
    {
        foreach (var entry in new[] { Question, Order, Airport.main, mine.root, Roomservice }) UIPageCenter.Hide(entry);
    }

    protected override void Start()
    {
        if (UIPopupRoot.Instance.Find("town_mine") is { } game) game.Send("InitChargeFuelByTime");
    }
}
