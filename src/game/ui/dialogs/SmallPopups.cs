using System.Collections;
using Engine;

namespace TOWN;

/// <summary>What tips are and what they buy.</summary>
public class UIPopupTipInfo : UIPopup
{
    public void OnShop()
    {
        Close();
        UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.TIP);
    }
}

/// <summary>The notice of the first tip. It cannot be closed before there was time to read it.</summary>
public class UIPopupTipNotify : UIPopup
{
    const float ReadingTime = 2;

    public SceneObject close_button = null!;

    bool is_close_guard;

    public override void Open()
    {
        StopRoutines();
        StartRoutine(Guard());
        Begin();
    }

    IEnumerator Guard()
    {
        is_close_guard = true;
        close_button.Active = false;
        yield return ReadingTime;
        is_close_guard = false;
        close_button.Active = true;
    }

    public override void Close()
    {
        if (!is_close_guard) End(true);
    }
}

/// <summary>The screen darkens, says that a day has passed, and clears again.</summary>
public class UIPopupNextDay : UIPopupBase
{
    public SceneObject text = null!;
    public Widget widget = null!;

    public void Open()
    {
        StopRoutines();
        StartRoutine(Play());
        Begin();
    }

    IEnumerator Play()
    {
        text.Active = false;
        widget.Alpha = 0;
        TweenAlpha.Begin(widget.Object, 1, 1);
        yield return 1;
        text.Active = true;
        yield return 1;
        text.Active = false;
        TweenAlpha.Begin(widget.Object, 1, 0);
        yield return 1;
        Close();
    }

    public void Close() => End(true);
}

/// <summary>An invitation that the player may follow once.</summary>
public class UIPopupSurvey : UIPopup
{
    public Action? onOk;

    public void OnOk()
    {
        var answer = onOk;
        onOk = null;
        answer?.Invoke();
        Close();
    }
}

/// <summary>A title bar with a close button and a row of counters, of which a popup shows those that it needs.</summary>
public class UIPopupTitle : Component
{
    public Label title = null!;
    public Trigger close = null!;
    public SceneObject[] resources = [];

    public void SetTitle(string text) => title.Text = text;

    public void SetClose(Action callback)
    {
        close.Click = new();
        close.Click.Add(callback);
    }

    public void SetResource(params int[] indices)
    {
        foreach (var (index, counter) in resources.Index()) counter.Active = indices.Contains(index);
    }
}
