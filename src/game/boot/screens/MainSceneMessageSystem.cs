using Engine;
using TOWN;

/// <summary>The town's message dialog on the title's canvas, for the time before the interface is loaded. It is made at its first use.</summary>
public class MainSceneMessageSystem : Component
{
    public static MainSceneMessageSystem Instance { get; private set; } = null!;

    /// <summary>Hidden while the dialog shows.</summary>
    public SceneObject[] disabledItems = [];

    UIPopupMessageSystem? dialog;

    protected override void Awake() => Instance = this;

    // The town's back key is not there yet.
    protected override void Update()
    {
        if (!UISplashScreen.Instance.main.Object.Active || !Input.WentDown(Key.Escape)) return;
        if (Object.Children.LastOrDefault(static child => child.Active && child.Get<UIPopupBase>() != null) is { } top) top.Get<UIPopupBase>()!.Esc();
    }

    /// <summary>Exactly one of the two answers runs.</summary>
    public static void Open(string title, string? icon, string desc, int btn_type, Action? ok, Action? cancel = null, CostData? cost = null)
    {
        var self = Instance;
        if (self.dialog == null)
            self.dialog = Resources.Load<SceneObject>("layouts/messages/message_system")!.Copy(self.Object).Get<UIPopupMessageSystem>()!;
        self.dialog.Get<Widget>()!.Size = UISplashScreen.Instance.main.Size;
        var answer = cancel;
        self.Show(true);
        self.dialog.Open(title, icon, desc, btn_type, () => answer = ok, Leave, cost, need_cancel: true);

        void Leave()
        {
            self.Show(false);
            answer?.Invoke();
        }
    }

    public static void Close()
    {
        if (Instance.dialog != null) Instance.Show(false);
    }

    void Show(bool shown)
    {
        dialog!.Object.Active = shown;
        foreach (var item in disabledItems) item.Active = !shown;
    }
}
