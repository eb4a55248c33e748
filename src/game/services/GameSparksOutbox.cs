using AzureClient;
using Engine;
using R3;
using USER;

/// <summary>
/// Sends what waits in the player's <see cref="Outbox"/>, one request at a time. None leaves before the back end has stored the record in which
/// it waits. So whoever is killed has done the whole deed or nothing of it, and whatever has been carried out is known to the next start.
/// </summary>
public class GameSparksOutbox : Component
{
    const float RetryAfter = 5;

    /// <summary>Hears each request that has been carried out, with the reply's "scriptData".</summary>
    public readonly Subject<(Outbox.Parcel Parcel, AZData Reply)> onAnswered = new();

    bool _isSending;

    static Outbox Outbox => User.me.outbox;
    static bool IsStored => !Outbox.isChanged && !GameSparksContents.Instance.save.queue.Exists(static packet => packet.GetString("Key") == Outbox.key);

    protected override void LateUpdate()
    {
        if (_isSending || Outbox.list.Count == 0 || !Archive.Instance.Run || !NetworkHelper.Available() || !IsStored) return;
        // A service that refuses something holds up no other.
        var next = Outbox.list.DistinctBy(static parcel => parcel.EventKey).FirstOrDefault(static parcel => parcel.due <= Time.RealNow);
        if (next != null) Send(next);
    }

    void Send(Outbox.Parcel parcel)
    {
        _isSending = true;
        parcel.isOpen = false;
        new AZRequest(parcel.Base.BaseData) { MaxResponseTimeInMillis = NetworkHelper.Patience }.Send(answer =>
        {
            _isSending = false;
            var reply = new LogEventResponse(answer);
            if (reply.HasErrors && reply.ErrorWord() != "malformed")
            {
                parcel.due = Time.RealNow + RetryAfter;
                return;
            }
            Outbox.Remove(parcel.Code);
            if (reply.HasErrors) Log.Warning($"The back end could make nothing of a request for {parcel.EventKey}.");
            else onAnswered.OnNext((parcel, reply.ScriptData ?? new()));
        });
    }
}
