using System.Collections;
using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>
/// The road of every request that costs something. The back end reckons with the stored record, so the waiting saves go first. What is
/// booked here after its answer is settled by a receipt; when no answer comes, the game starts anew from what the back end has.
/// </summary>
public static class ServerPayment
{
    const float LongestSave = 10;

    /// <summary>Errors after which the back end is known to have changed nothing.</summary>
    static readonly string[] Refusals = ["malformed", "too_large", "denied", "gone", "unknown_request"];

    static ServerPayment() => World.Emptied += static () => IsBusy = false;

    public static bool IsBusy { get; private set; }

    /// <summary>
    /// Asks behind a blocked screen. A second question while one is under way is dropped: it is a double click.
    /// </summary>
    /// <param name="granted">Runs when the reply has no error and no "return_code" but 0.</param>
    /// <param name="refused">Hears any other "return_code". Without it the player reads that it did not work.</param>
    public static void Ask<T>(
        AZTypedRequest<T, LogEventResponse> request, Action<LogEventResponse> granted, Action<LogEventResponse>? refused = null)
        where T : AZTypedRequest<T, LogEventResponse>
    {
        if (IsBusy) return;
        Block(true);
        request.Pays().Send(Answered, NetworkHelper.Patience);

        void Answered(LogEventResponse reply)
        {
            Block(false);
            if (reply.HasErrors) Apologise();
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
        SceneTownCurrency.Instance.Add(KZMType.BlueStone, total - held - flying);
    }

    internal static void Send(AZRequest request, Action<AZObject> granted, Action<AZObject> failed) =>
        GameSparksContents.Instance.save.StartRoutine(SaveThen(() => request.Send(granted, reply =>
        {
            failed(reply);
            // It may have been carried out all the same: only the stored record can tell.
            if (!Refusals.Contains(reply.GetObject("error")?.GetString("error"))) NetEventManager.Instance.Restart();
        }), failed));

    static IEnumerator SaveThen(Action send, Action<AZObject> failed)
    {
        var save = GameSparksContents.Instance.save;
        save.SaveNow();
        yield return save.Drain(LongestSave);
        if (save.queue.Count == 0) send();
        else failed(AzureConnection.TimeoutReply(null));
    }

    static void Apologise() => UIToast.Message(Localization.Get("862 This does not work right now."));

    static void Block(bool on)
    {
        IsBusy = on;
        if (on) GameSparksItem.NetBlockOn(0, NetWait.Unnoticed);
        else GameSparksItem.NetBlockOff();
    }
}
