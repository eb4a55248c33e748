using System.Diagnostics;
using Engine;

namespace Sunmere;

/// <summary>The lines of a journey about the settings and the account.</summary>
static class OptionSteps
{
    [Step("expect picture _")]
    static void Picture(string wanted) => Journey.Until(() => Effort == wanted, () => $"it is \"{Effort}\"");

    static string Effort => $"{Quality.FrameRate} a second"
        + (Quality.MostRows < int.MaxValue ? $", {Quality.MostRows} rows" : "")
        + (Quality.Shadows ? ", shadows" : "")
        + (Quality.Waves ? ", waves" : "");

    /// <summary>Prints what a drawn frame costs; a blind journey has none.</summary>
    [Step("time the picture")]
    static void TimePicture()
    {
        const int Frames = 20;
        if (!Screen.Visible) return;
        for (int i = 0; i < Frames; i++) Journey.Frame(Time.Step, drawn: true);
        var watch = Stopwatch.StartNew();
        for (int i = 0; i < Frames; i++) Journey.Frame(Time.Step, drawn: true);
        Console.WriteLine($"{Effort}: {watch.Elapsed.TotalMilliseconds / Frames:0.0} ms a frame");
    }

    [Step("reminder _ waits")]
    static void Remind(int id) => NativeManager.Instance.SendLocalPush(id, "A reminder", "", TimeSpan.SecondsPerHour);

    [Step("expect reminders _ of _")]
    static void Reminders(string left, string asked)
    {
        string Waiting() => string.Join(' ',
            asked.Split(' ').Where(id => Notifications.Scheduled.Any(reminder => $"{reminder.Id}" == id)));
        Journey.Until(() => Waiting() == left, () => $"\"{Waiting()}\" wait");
    }

    [Step("expect _ guests allowed of _")]
    static void GuestsAllowed(int allowed, int wanted) =>
        Journey.Until(() => TOWN.GuestHelper.Limited(wanted) == allowed, "another number is");
}
