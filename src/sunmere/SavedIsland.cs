using Backend;
using Engine;

namespace Sunmere;

/// <summary>Looks at the file of the game's own back end before the game starts, and asks the player when it is not sound.</summary>
static class SavedIsland
{
    /// <summary>Starts the game now, after the player's answer, or never.</summary>
    public static void Admit(Action start)
    {
        if (Hosting.IsShared || Hosting.DatabaseFile is not { } file)
        {
            Try(start);
            return;
        }
        var database = new DatabaseFile(file);
        var (health, cause) = database.Examine();
        if (cause != "") Log.Warning($"{file}: {cause}");
        if (health == Health.Newer) Ask(Localization.Get("save.newer"));
        else if (health != Health.Sound && database.Copy.Examine().Health == Health.Sound) OfferCopy(database, health, start);
        else if (health == Health.Damaged) OfferNewIsland(database, start);
        else Try(start);
    }

    static void OfferCopy(DatabaseFile database, Health health, Action start)
    {
        var made = TimeZoneInfo.ConvertTimeFromUtc(File.GetLastWriteTimeUtc(database.Copy.Path), Time.Zone);
        string trouble = Localization.Get(health == Health.Missing ? "save.missing" : "save.damaged");
        Ask($"{trouble} {Localization.Format("save.copy", $"{made:yyyy-MM-dd HH:mm}")}", "save.use_copy", () =>
        {
            database.SetAside();
            // They follow the lost record: on the older one they would make a mixture of the two. Should one stay, the next start asks again.
            foreach (var unsent in Directory.GetFiles(Storage.Root, GameSparksSave.UnsentFileOf("*"))) Storage.Delete(Path.GetFileName(unsent));
            database.RestoreCopy();
            start();
        });
    }

    static void OfferNewIsland(DatabaseFile database, Action start) =>
        Ask($"{Localization.Get("save.damaged")} {Localization.Get("save.no_copy")}", "boot.new_island", () =>
        {
            database.SetAside();
            Preferences.Delete(NetEventAuthenticCheck.PlayerId);
            start();
        });

    static void Ask(string text, string? wayOn = null, Action? goOn = null)
    {
        string quit = Localization.Get("boot.quit");
        string[] buttons = wayOn == null ? [quit] : [Localization.Get(wayOn), quit];
        Alerts.Show(Localization.Get("save.title"), UISplashScreen.WithLog(text),
            button => Try(button == 0 && goOn != null ? goOn : Window.Close), buttons);
    }

    /// <summary>One of the player's files may be locked, though the folder is not.</summary>
    static void Try(Action work)
    {
        try { work(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e, "The saved island");
            Ask(Localization.Format("boot.no_folder", Storage.Root));
        }
    }
}
