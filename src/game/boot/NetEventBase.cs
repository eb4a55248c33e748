using AzureClient;
using Engine;
using USER;

/// <summary>A step of the start. It is entered again at each new round, with its fields as they were.</summary>
public abstract class NetEventBase : Component
{
    public enum STATE { FAILURE, SUCCESS, CONTINUE, ABORT }

    /// <summary>Where the loading bar stands when the step begins; negative leaves it.</summary>
    public float progress = -1;
    [Runtime] public STATE state = STATE.CONTINUE;
    /// <summary>What the player is told when the step keeps failing; empty when the step has told him itself.</summary>
    [Runtime] public string trouble = "";

    /// <summary>Counts entries, so that a reply from an earlier round is not taken for this one's.</summary>
    int round;

    public STATE State => state;

    /// <summary>A step without anything to do is passed over, and costs no frame.</summary>
    public virtual bool IsNeeded => true;

    protected static GameSparksAuth Auth => GameSparksContents.Instance.auth;

    public virtual void Enter()
    {
        state = STATE.CONTINUE;
        Name += "*";
        if (progress >= 0) UISplashScreen.Instance.Show().SetSlider(progress);
    }

    public virtual void Exit()
    {
        round++;
        Name = Name.TrimEnd('*');
        StopRoutines();
    }

    public virtual STATE DoUpdate() => state;

    protected void Succeed() => state = STATE.SUCCESS;

    /// <summary>All steps begin again, at the player's own wish.</summary>
    protected void BeginAgain() => (state, trouble) = (STATE.FAILURE, "");
    protected void Fail(string textKey) => (state, trouble) = (STATE.FAILURE, Localization.Get(textKey));

    /// <summary>
    /// Does a part of the step. When it throws, the step has failed and is tried again: the player must not be left before a bar that stands still.
    /// </summary>
    internal void Try(Action part)
    {
        try { part(); }
        catch (Exception e)
        {
            Log.Error(e, this);
            Fail("770 Loading failed.");
            // The drive with the player's files may wake later than the machine.
            if (e is IOException or UnauthorizedAccessException) trouble = Localization.Format("boot.no_folder", Storage.Root);
        }
    }

    /// <summary>Goes on with the data of the reply. An error fails the step, unless <paramref name="explained"/> has dealt with it.</summary>
    protected void Ask<T>(T request, Action<AZData> then, Func<LogEventResponse, bool>? explained = null)
        where T : AZTypedRequest<T, LogEventResponse>
    {
        int asked = round;
        request.Send(reply => Try(() =>
        {
            if (asked != round) return;
            if (!reply.HasErrors) then(reply.ScriptData ?? new());
            else if (explained?.Invoke(reply) != true) Fail(SentenceFor(reply.ErrorWord()));
        }), NetworkHelper.Patience);
    }

    static string SentenceFor(string? error) => error switch
    {
        "timeout" => "boot.unreachable",
        AzureConnection.WrongKey => "boot.wrong_key",
        _ => "boot.refused",
    };

    /// <summary>Another game's record counts from here on; ours would overwrite it.</summary>
    protected void Terminate()
    {
        state = STATE.ABORT;
        Archive.Instance.Run = false;
        var save = GameSparksContents.Instance.save;
        save.Enabled = false;
        save.RemoveAllLocalStorage();
        TellAndQuit("451 Notice", Localization.Get("717 You signed in on another..."));
    }

    /// <summary>For what no further round can mend.</summary>
    protected static void TellAndQuit(string title, string text) =>
        Alerts.Show(Localization.Get(title), text, _ => Window.Close(), Localization.Get("boot.quit"));
}
