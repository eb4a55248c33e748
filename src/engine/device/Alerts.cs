namespace Engine;

/// <summary>A question or a message that the player must answer before anything else.</summary>
public sealed class Alert(string title, string text, string[] buttons, Action<int>? answered)
{
    public string Title => title;
    public string Text => text;
    /// <summary>One or two.</summary>
    public IReadOnlyList<string> Buttons => buttons;
    public bool Answered { get; private set; }
    /// <summary>The button that Escape presses, which must do no harm. Enter presses the first.</summary>
    public int Back { get; set; } = buttons.Length - 1;

    /// <summary>Presses a button, counted from 0. Only the first press counts; the answer is heard in the next frame.</summary>
    public void Answer(int button)
    {
        if (Answered || !ReferenceEquals(Alerts.Current, this) || button < 0 || button >= buttons.Length) return;
        Answered = true;
        Alerts.View?.Hide();
        World.Post(() => Alerts.Finish(() => answered?.Invoke(button)));
    }
}

/// <summary>Draws alerts over everything else, and presses their buttons.</summary>
public interface IAlertView
{
    void Show(Alert alert);
    void Hide();
}

/// <summary>Shows alerts one after another. They need no scene and do not hold the frames up.</summary>
public static class Alerts
{
    static readonly Queue<Alert> Waiting = new();
    static Alert? _current;

    /// <summary>Who shows them: a window of ours, unless somebody else does. Even unseen, an alert stands and can be answered by a script.</summary>
    public static IAlertView? View
    {
        get;
        set
        {
            field?.Hide();
            field = value;
            if (Current is { } open) value?.Show(open);
        }
    }

    /// <summary>The alert that waits for its answer.</summary>
    public static Alert? Current => _current is { Answered: false } ? _current : null;

    public static Alert Show(string title, string text, Action<int>? answered, params string[] buttons)
    {
        if (buttons.Length is not (1 or 2)) throw new ArgumentException("An alert has one or two buttons");
        var alert = new Alert(title, text, buttons, answered);
        Waiting.Enqueue(alert);
        ShowNext();
        return alert;
    }

    internal static void Start() => World.On(Phase.Input, HearKeys);

    // What lies below would otherwise open, close or answer a question that nobody can see.
    static void HearKeys()
    {
        if (Current is not { } alert) return;
        bool back = Input.Claim(Key.Escape), enter = Input.Claim(Key.Enter);
        if (back) alert.Answer(alert.Back);
        else if (enter) alert.Answer(0);
    }

    static void ShowNext()
    {
        if (_current != null || !Waiting.TryDequeue(out _current)) return;
        if (View == null) View = AlertWindow.Open();
        else View.Show(_current);
    }

    // The place is free before the answer is heard, for what it may want to ask next.
    internal static void Finish(Action answer)
    {
        _current = null;
        Guard.Run(answer);
        ShowNext();
    }

    internal static void Reset()
    {
        Waiting.Clear();
        (_current, View) = (null, null);
    }
}
