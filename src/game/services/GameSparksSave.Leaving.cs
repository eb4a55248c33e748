using System.Collections;
using System.Text;
using Engine;
using USER;

// What happens to the queue when the player leaves. What the back end has not taken by then waits in a file for the next start.
public partial class GameSparksSave
{
    const float LongestFarewell = 2;

    /// <summary>The file exists, and must follow the queue: an old copy would undo newer changes.</summary>
    bool kept;

    /// <summary>The back end has everything; only the minutes played go on until the window has closed.</summary>
    bool _hasLeft;

    /// <summary>Changes wait that neither the back end nor the disk has taken.</summary>
    public bool IsLosing { get; private set; }

    static string UnsentFile => UnsentFileOf(GameSparksHelpers.GetPlayerID());

    /// <summary>With another back end this machine is another player.</summary>
    public static string UnsentFileOf(string player) => $"unsent-{player}.json";

    /// <summary>Queues everything that has changed, to go out at once and in one batch.</summary>
    public void SaveNow()
    {
        // The minutes played and the town's hour never ask to be saved themselves.
        User.me.play_time.isChanged |= TOWN.SceneTown.done && !_hasLeft;
        Gather();
        Archive.Instance.Flush();
    }

    /// <summary>The same after the popups have gone: one that shows a reward hands it over then.</summary>
    public void SaveAndLeave()
    {
        if (UIPopupRoot.Instance != null) UIPopupRoot.Instance.Close();
        SaveNow();
    }

    /// <summary>Ends when the queue is empty or has no room there, or after so many seconds. It brings up what the last run could not send, too.</summary>
    public IEnumerator Drain(float seconds)
    {
        Restore();
        IsTooLarge = false;
        for (double until = Time.RealNow + seconds; queue.Count > 0 && !IsTooLarge && Time.RealNow < until;)
        {
            flush = true;
            yield return null;
        }
    }

    bool MayClose()
    {
        if (!Enabled) return true;
        SaveNow();
        Keep();
        // A player who is going to be asked may stay, and must then find the screen as it was.
        bool mayStay = IsLosing;
        if (!mayStay) SaveAndLeave();
        if (queue.Count == 0) return true;
        Keep();
        StartRoutine(Farewell(mayStay));
        return false;
    }

    IEnumerator Farewell(bool popupsRemain)
    {
        if (!IsTroubled) yield return Drain(LongestFarewell);
        Keep();
        if (IsLosing) AskBeforeLosing();
        else if (popupsRemain)
        {
            SaveAndLeave();
            yield return Farewell(popupsRemain: false);
        }
        else
        {
            _hasLeft = queue.Count == 0;
            Window.Close();
        }
    }

    void AskBeforeLosing()
    {
        Window.Closing = WaitForAnswer;
        Alerts.Show(Localization.Get("save.title"), UISplashScreen.WithLog(Localization.Get("save.quit_unsaved")), Answered,
            Localization.Get("save.stay"), Localization.Get("save.quit_anyway")).Back = 0;

        void Answered(int button)
        {
            Window.Closing = button == 0 ? MayClose : null;
            if (button != 0) Window.Close();
        }
    }

    // While the question stands, another click on the window's X is no answer to it.
    bool WaitForAnswer()
    {
        Window.Closing = WaitForAnswer;
        return false;
    }

    protected override void OnPause(bool paused)
    {
        if (paused) SaveNow();
    }

    protected override void OnQuit()
    {
        if (!Enabled) return;
        SaveNow();
        Keep();
    }

    protected override void OnDestroy()
    {
        if (Window.Closing == MayClose || Window.Closing == WaitForAnswer) Window.Closing = null;
    }

    void Keep()
    {
        try
        {
            var packets = new GameSparksData().AddDataList("list", queue);
            if (queue.Count > 0) Storage.Save(UnsentFile, Encoding.UTF8.GetBytes(packets.toJSON()));
            else if (kept) Storage.Delete(UnsentFile);
            kept = queue.Count > 0;
            IsLosing = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{UnsentFile} cannot be written: {e.Message}");
            IsLosing = queue.Count > 0;
        }
    }

    /// <summary>False while the disk does not let the file be read: without it, its changes would be lost.</summary>
    public bool Restore()
    {
        try
        {
            if (kept || Storage.Load(UnsentFile) is not { } file) return true;
            queue.InsertRange(0, new GameSparksData(Encoding.UTF8.GetString(file)).GetDataList("list") ?? []);
        }
        catch (FormatException e) { Log.Error(e, UnsentFile); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e, UnsentFile);
            return false;
        }
        kept = true;
        Keep();
        return true;
    }
}
