using System.Collections;
using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>
/// The one way to ask for something that the back end charges or pays. It reckons with the stored record, so the waiting
/// saves go first; the screen is blocked meanwhile, and nothing is booked here until the back end has agreed.
/// </summary>
public static class ServerPayment
{
    const float LongestSave = 10;

    /// <summary>Errors after which the back end is known to have changed nothing.</summary>
    static readonly string[] Refusals = ["malformed", "too_large", "gone", "unknown_request"];

    static ServerPayment() => World.Emptied += static () => IsBusy = false;

    public static bool IsBusy { get; private set; }

    /// <summary>A second question while one is under way is dropped: it is a double click.</summary>
    /// <param name="granted">Runs when the reply has no error and no "return_code" but 0.</param>
    /// <param name="refused">Hears any other "return_code". Without it the player reads that it did not work.</param>
    public static void Ask<T>(
        AZTypedRequest<T, LogEventResponse> request, Action<LogEventResponse> granted, Action<LogEventResponse>? refused = null)
        where T : AZTypedRequest<T, LogEventResponse>
    {
        if (IsBusy) return;
        Block(true);
        GameSparksContents.Instance.save.StartRoutine(SaveThen(() => request.Send(Answered, NetworkHelper.Patience)));

        void Answered(LogEventResponse reply)
        {
            Block(false);
            if (reply.HasErrors) Failed(reply);
            else if (reply.ScriptData.GetIntOrDefault("return_code") == 0) granted(reply);
            else if (refused != null) refused(reply);
            else Apologise();
        }
    }

    /// <summary>Takes over the balance that a reply names, into the record and the counter.</summary>
    /// <param name="flying">As much of it as is still to fly to the counter, and counts when it lands.</param>
    public static void BookCash(LogEventResponse reply, int flying = 0)
    {
        int held = User.me.info.Cash;
        int total = reply.ScriptData.GetIntOrDefault("cash", held + flying);
        User.me.info.Cash = total;
        SceneTownCurrency.Instance.Add((int)KZMType.BlueStone, total - held - flying);
    }

    static IEnumerator SaveThen(Action send)
    {
        var save = GameSparksContents.Instance.save;
        save.SaveNow();
        yield return save.Drain(LongestSave);
        if (save.queue.Count == 0)
        {
            send();
            yield break;
        }
        Block(false);
        Apologise();
    }

    static void Failed(LogEventResponse reply)
    {
        Apologise();
        // It may have been carried out all the same: only the stored record can tell.
        if (!Refusals.Contains(reply.ErrorWord())) NetEventManager.Instance.Restart();
    }

    static void Apologise() => UIToast.Message(Localization.Get("862 This does not work right now."));

    static void Block(bool on)
    {
        IsBusy = on;
        if (on) GameSparksItem.NetBlockOn(0, NetWait.Unnoticed);
        else GameSparksItem.NetBlockOff();
    }
}
