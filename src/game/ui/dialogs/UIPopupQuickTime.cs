namespace TOWN;

/// <summary>Offers to end a running timer at once for cash. It closes by itself when the time is up.</summary>
public class UIPopupQuickTime : UIPopupBase
{
    /// <summary>In ticks of the server's clock; 0 while the dialog is shut.</summary>
    long end_time;
    long _shownSecond;
    bool unselect_building = true;
    Func<long, int>? onCash;
    Action? onComplete;
    Action<int>? onLog;

    long Remaining => end_time - SyncTimeControl.Instance.date_time_now;
    int Price => onCash?.Invoke(Remaining) ?? 1;

    public static UIPopupQuickTime Popup() => UIPopupRoot.Activate<UIPopupQuickTime>("town_quicktime")!;

    public UIPopupQuickTime SetTime(long end) => With(end_time = end);
    public UIPopupQuickTime SetTitle(string text) => With(Widgets.SetText("txt_title", text));
    public UIPopupQuickTime SetDesc(string text) => With(Widgets.SetText("txt_desc", text));
    public UIPopupQuickTime SetIcon(string name) => With(Widgets.SetAtlasImage("img_icon", name));
    /// <summary>The price for the ticks that remain.</summary>
    public UIPopupQuickTime SetCashCalc(Func<long, int>? price) => With(onCash = price);
    public UIPopupQuickTime SetComplete(Action? action) => With(onComplete = action);
    public UIPopupQuickTime SetLog(Action<int>? action) => With(onLog = action);
    /// <summary>For this one use.</summary>
    public UIPopupQuickTime SetUnselectBuilding(bool unselect) => With(unselect_building = unselect);

    UIPopupQuickTime With<T>(T stored) => this;

    public void Open(long time, Func<long, int>? onCash, Action? onComplete, string title, string desc, string icon, int sound_play = -1,
        Action<int>? onLog = null)
    {
        PlaySound(sound_play);
        SetTime(time).SetCashCalc(onCash).SetComplete(onComplete).SetTitle(title).SetDesc(desc).SetIcon(icon).SetLog(onLog).Open();
    }

    public UIPopupQuickTime Open()
    {
        Begin();
        _shownSecond = -1;
        Update();
        return this;
    }

    public void PlaySound(int index)
    {
        if (index is >= 0 and <= 2) SoundManager2.Instance.Play("service_2");
    }

    protected override void Update()
    {
        if (end_time < 1) return;
        if (Remaining < 1)
        {
            UIPopupRoot.Instance.Close("message_currency_system");      // nothing is left to pay for
            Close();
            return;
        }
        long second = Remaining / TimeSpan.TicksPerSecond;
        if (second == _shownSecond) return;
        _shownSecond = second;
        Widgets.SetText("txt_time", StringUtility.toTime(Remaining)).SetText("txt_price", Figures.Number(Price));
    }

    public void OnApply()
    {
        int cash = Price;
        Cash.AskToFinish(cash, () => Finish(cash));
    }

    void Finish(int cash)
    {
        if (!Object.Active) return;
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: cash);
        onComplete?.Invoke();
        onLog?.Invoke(cash);
        Close();
    }

    public override void Esc() => Close();
    public void OnClose() => Close();

    public void Close()
    {
        if (unselect_building) SceneTown.BuildingLandUnselect();
        end_time = 0;
        onComplete = null;
        onLog = null;
        onCash = null;
        unselect_building = true;
        End(true);
    }
}
