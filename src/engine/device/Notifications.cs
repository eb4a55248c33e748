namespace Engine;

public sealed record Notification(int Id, string Title, string Text, DateTime Due);

/// <summary>Reminders for later. They are kept while the game runs, and told when they fall due.</summary>
public static class Notifications
{
    static readonly List<Notification> Pending = [], Told = [];

    /// <summary>What is still to come.</summary>
    public static IReadOnlyList<Notification> Scheduled => Pending;
    /// <summary>What has fallen due since the last <see cref="Clear"/>; the badge counts them.</summary>
    public static IReadOnlyList<Notification> Delivered => Told;

    /// <summary>A reminder has fallen due: whoever can, shows it.</summary>
    public static event Action<Notification>? Due;

    /// <summary>Tells it after some seconds of real time, in place of the one with this id.</summary>
    public static void Schedule(int id, string title, string text, double seconds)
    {
        Cancel(id);
        Pending.Add(new(id, title, text, Time.UtcNow.AddSeconds(seconds)));
    }

    public static void Cancel(int id) => Pending.RemoveAll(n => n.Id == id);

    public static void Clear()
    {
        Pending.Clear();
        Told.Clear();
    }

    internal static void Start() => World.On(Phase.Streams, Step);

    static void Step()
    {
        for (int i = 0; i < Pending.Count; i++)
        {
            var next = Pending[i];
            if (next.Due > Time.UtcNow) continue;
            Pending.RemoveAt(i--);
            Told.Add(next);
            Log.Info($"{next.Title}: {next.Text}");
            Due?.Invoke(next);
        }
    }

    internal static void Reset()
    {
        Clear();
        Due = null;
    }
}
