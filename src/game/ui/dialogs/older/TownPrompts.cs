using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A countdown over something in the town, with ways to shorten it.</summary>
public class UIPopupWorking : UIPopup
{
    [Record]
    public class TREE
    {
        public SceneObject main = null!;

        UIWidgetHelper Widgets => main.GetWidgetHelper();

        public void Start(string name) => Widgets.SetText("txt_title", name);

        public void Update(long tick)
        {
            int cash = IsTutorial ? 0 : TimeControl.Instance.toCash(tick);
            Widgets.SetActive("wdg_quick", cash > 0).SetActive("wdg_free", cash < 1)
                .SetText("txt_time", StringUtility.toTime(Math.Max(0, tick))).SetText("txt_good_2", $"{cash}");
        }
    }

    public TREE tree = new();
    /// <summary>One for each kind of countdown.</summary>
    public SceneObject[] type = [];
    public Button heart = null!;
    public Label heart_count = null!;
    public Widget board = null!;
    public SceneObject? tutorial_finger;

    [Runtime] public Action? onComplete, onReduceTime;
    /// <summary>In ticks of the game's clock; 0 while it is shut.</summary>
    long end_time;
    SceneObject? target;
    Vector3 offset;

    public void Open(string name, long end_time, int type, Action? onComplete, Action? onReduceTime, SceneObject? target, Vector3 offset)
    {
        this.onComplete = onComplete;
        this.onReduceTime = onReduceTime;
        this.end_time = end_time;
        this.target = target;
        this.offset = offset;
        foreach (var (index, kind) in this.type.Index()) kind.Active = index == type;
        tree.Start(name);
        Refresh();
        Begin();
    }

    public static int CountHeart(long tick) => TimeControl.Instance.toHeart(tick, 1);

    protected override void Update()
    {
        if (end_time < 1) return;
        if (TimeControl.Now >= end_time) SceneTown.BuildingLandUnselect();
        Refresh();
    }

    void Refresh()
    {
        long left = end_time - TimeControl.Now;
        tree.Update(left);
        int hearts = CountHeart(left);
        heart_count.Text = $"{hearts}";
        heart.Interactive = USER.User.me.info.Heart >= hearts;
        UpdatePosition();
    }

    /// <summary>Stays over its target, and wholly on the screen.</summary>
    public void UpdatePosition()
    {
        if (target == null) return;
        var at = UITools.GetPosition(target) + offset;
        float half = board.Width / 2f;
        board.Object.Position = new(
            Math.Clamp(at.X, half, UITools.Width - half) - UITools.Width / 2,
            Math.Clamp(at.Y, 0, UITools.Height - board.Height) - UITools.Height / 2, 0);
    }

    public void OnComplete()
    {
        onComplete?.Invoke();
        Close();
    }

    public void OnReduceTime() => onReduceTime?.Invoke();

    public override void Close()
    {
        if (tutorial_finger != null) tutorial_finger.Active = false;
        onComplete = null;
        end_time = 0;
        target = null;
        base.Close();
    }
}

/// <summary>Names something that lies in the way.</summary>
public class UIPopupObstacle : UIPopup
{
    public Sprite icon = null!;
    public Label count = null!;
    [Runtime] public BuildingWorkObstacle? work;
}

/// <summary>Asks before something is taken away.</summary>
public class UIPopupRemove : UIPopup
{
    public Callbacks onOk = new(), onCancel = new();

    public void OnOk() => Answer(onOk);
    public void OnCancel() => Answer(onCancel);

    void Answer(Callbacks answer)
    {
        answer.Run();
        Close();
    }
}

/// <summary>Says until when the server is being looked after.</summary>
public class UIPopupServerInspectionNotice : Component
{
    public Label time = null!;

    public void Open(string text)
    {
        time.Text = text;
        Object.Active = true;
    }

    public void OnQuitGame() => Window.Close();
}

/// <summary>A wait with one of several pictures, another each time.</summary>
public class UIPopupLoadingTip : Component
{
    const string Pictures = "title/loading_tip_random_{0}";

    public Picture tex_bg = null!;
    public Label txt_tip = null!;
    /// <summary>How many pictures there are.</summary>
    public int count = 11;

    protected override void OnEnable()
    {
        tex_bg.Texture = Resources.Load<Texture>(string.Format(Pictures, Dice.Range(1, count + 1)));
        if (CommonUtility.RandomSelect(GameDatabase.Instance.tipLoadings) is { } tip) txt_tip.Text = Localization.Get(tip.desc);
    }

    protected override void OnDisable() => tex_bg.Texture = null;
}

/// <summary>The window around the book of topics.</summary>
public class UIPopupHelpBook : UIPopup;
