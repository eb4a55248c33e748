using Engine;
using R3;

namespace TOWN;

/// <summary>The heart mailbox: those who have sent a heart, and the basket into which their hearts drop.</summary>
public class UIPopupHeart : UIPopupBase
{
    public UIHeartList ui_list = null!;
    public UIHeartShip ui_ship = null!;
    /// <summary>Shows what the building's camera sees.</summary>
    public Picture view = null!;
    public int reload_interval_min = 5;

    BuildingWorkHeartBalloon? work;

    static GameSparksContents Services => GameSparksContents.Instance;

    /// <summary>A heart that comes while the player looks drops into the basket with the others.</summary>
    protected override void Awake() =>
        Services.friend_presents.onChange.Where(_ => Object.ActiveInTree).Subscribe(_ => OpenHalves()).AddTo(this);

    public void Open(BuildingWorkHeartBalloon? building = null)
    {
        work = building;
        if (work != null) Film(work.Cam);
        if (IsStale() && NetworkHelper.Available()) Services.friend_presents.LOAD_FRIENDSHIP(_ => OpenHalves());
        else OpenHalves();
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_HEART_SHIP_OPEN, count: 1);
    }

    /// <summary>The list hears of a sender at once, and must not name one whose heart the basket lacks.</summary>
    bool IsStale() => Services.friend_presents.HasNewHeart
        || Services.friend_presents.LoadTime + reload_interval_min * TimeSpan.MillisecondsPerMinute < SyncTimeControl.Instance.epoch_now;

    void OpenHalves()
    {
        if (!Object.ActiveInTree) return;
        ui_list.Open();
        ui_ship.Open();
    }

    void Film(Camera camera)
    {
        var pixels = view.Size * Screen.Height / Canvas.Height;
        view.Texture?.Dispose();
        view.Texture = camera.Target = new("heart mailbox", (int)pixels.X, (int)pixels.Y);
        camera.Object.Active = true;
    }

    public void Close() => OnEnd();
    public void OnClose() => Close();

    public override void Esc()
    {
        if (UIHeartList.Esc()) Close();
    }

    public override void OnEnd()
    {
        ui_ship.Close();
        Object.Active = false;
        SceneTown.BuildingLandUnselect();
    }

    protected override void OnDisable()
    {
        if (work != null) work.Cam.Object.Active = false;
        view.Texture?.Dispose();
        view.Texture = null;
    }
}

/// <summary>Those who have sent the player a heart lately, each with a button that sends one back.</summary>
public class UIHeartList : Component
{
    public ReuseGrid grid = null!;
    public SceneObject count_root = null!;

    static GameSparksFriendPresents Presents => GameSparksContents.Instance.friend_presents;

    TypedList<Acquaintance> Helpers => field ??= new(grid, Paint);

    protected override void Start() => GameEvent.onProfileManagerUpdate.Select(_ => 0)
        .Merge(GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH).Select(_ => 0))
        .Where(_ => Object.ActiveInTree && SceneTown.done).Subscribe(_ => Repaint()).AddTo(this);

    /// <summary>Whether the back key may close the popup.</summary>
    public static bool Esc() => Presents.state != GameSparksItem.STATE.RUNNING;

    public void Open()
    {
        var all = GameSparksContents.Instance.helper.helped_users;
        Helpers.Show(Acquaintance.Helpers(all.Where(helper => helper.Find((int)KZMType.Heart) != null)));
        PaintCount();
    }

    static void Paint(UIWidgetHelper row, Acquaintance helper)
    {
        bool sent = Presents.ContainsSendlist(helper.Id), anyLeft = Presents.GetSendableCount() > 0;
        row.Object.Name = helper.Id;
        row.SetText("txt_name", helper.Info.name).SetText("txt_lv", helper.Info.rank)
            .SetPhoto("tex_profile", helper.Info)
            .SetText("txt_time", Acquaintance.Ago("1526 {0} ago", helper.Time)).SetActive("wdg_button_sended", sent)
            .SetActive("wdg_button_enable", !sent && anyLeft).SetActive("wdg_button_disalbe", !sent && !anyLeft);
    }

    void PaintCount() => count_root.GetWidgetHelper()
        .SetText("txt_heart_send_count", $"{Presents.GetSendableCount()}/{GameSparksFriendPresents.MAX_COUNT}");

    void Repaint()
    {
        Helpers.Refresh();
        PaintCount();
    }

    public void OnSendHeart(SceneObject cell)
    {
        if (Presents.Hindrance(cell.Name) is { } hindrance)
        {
            SocialService.NotToday(hindrance);
            Repaint();
            return;
        }
        Presents.FRIENDSHIP_SEND(cell.Name, () =>
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.HEART_SEND_TO_FRIEND, count: 1);
            Repaint();
        });
    }
}
