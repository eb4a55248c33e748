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

    /// <summary>On a back end that several machines share; a new machine shows the title's buttons.</summary>
    [Step("start sharing as _")]
    static void StartSharing(string record)
    {
        BackendSteps.Server.HasOneOwner = false;
        AzureSettings.IsShared = true;
        BackendSteps.Server.StartingRecord = record;
        Session.StartGame();
    }

    /// <summary>Types the tag of the island "here" or "there" of the last choice, in small letters.</summary>
    [Step("type the tag of _")]
    static void TypeTag(string card)
    {
        var shown = UIPopupRoot.Instance.Find("town_choice_account")!.Get<TOWN.UIPopupChoiceAccount>()!;
        string tag = (card == "here" ? shown.left : shown.right).Widgets.GetText("txt_tag")!.Text;
        Step.Play($"type \"{tag.ToLowerInvariant()}\"");
    }

    [Step("expect nothing stored of me")]
    static void Forgotten()
    {
        string me = GameSparksHelpers.GetPlayerID();
        Journey.Until(() => !BackendSteps.Server.Mentions(me), "a table still names the player");
        BackendSteps.Server.FinishCopy();
        if (File.ReadAllText(new Backend.DatabaseFile(Hosting.DatabaseFile!).Copy.Path).Contains(me))
            throw new Refusal("the database's copy still names the player");
    }

    [Step("a happy moment")]
    static void Happy() => GameEvent.Publish(GameEvent.BEHAVIOUR.APP_RATE_US_CHECK);

    [Step("reminder _ waits")]
    static void Remind(int id) => NativeManager.Instance.SendLocalPush(id, "A reminder", "", TimeSpan.SecondsPerHour);

    [Step("expect reminders _ of _")]
    static void Reminders(string left, string asked)
    {
        string Waiting() => string.Join(' ',
            asked.Split(' ').Where(id => Notifications.Scheduled.Any(reminder => $"{reminder.Id}" == id)));
        Journey.Until(() => Waiting() == left, () => $"\"{Waiting()}\" wait");
    }

    /// <summary>Where guests are kept away, nobody comes only for the eye either.</summary>
    [Step("expect _ guests allowed of _")]
    static void GuestsAllowed(int allowed, int wanted) =>
        Journey.Until(() => TOWN.GuestHelper.Limited(wanted) == allowed && TOWN.GuestHelper.GetHolidaymakerCount(town_rank: 1) > 0 == (allowed == wanted),
            "another number is");
}
