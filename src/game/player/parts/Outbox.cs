using AzureClient;

namespace USER;

/// <summary>
/// What the services of the back end have still to be told. It is saved together with the deed that it is about;
/// <see cref="GameSparksOutbox"/> then sends it.
/// </summary>
public class Outbox() : ISaveable("USER_Outbox")
{
    static int _made;

    [Saved] public List<Parcel> list = [];

    /// <summary>A request that is sent until it has been answered.</summary>
    public class Parcel(IData? request) : IElement(request)
    {
        const string Once = "__once";

        /// <summary>It has never left. Whatever is put in now is saved and sent with it.</summary>
        public bool isOpen;
        /// <summary>It does not leave before this, by <see cref="Engine.Time.RealNow"/>.</summary>
        public double due;

        /// <summary>The back end carries out once what comes under one code.</summary>
        public string Code { get => @base.GetString(Once); init => @base.AddString(Once, value); }
        public string EventKey => @base.GetString("eventKey");
    }

    /// <param name="code">For what may be put in again. Else it gets one of its own.</param>
    public Parcel Add(LogEventRequest request, string? code = null) => Append(list, new(new GameSparksData(request.JSONData))
    {
        Code = code ?? $"{SyncTimeControl.Instance.date_time_now}.{_made++}",
        isOpen = true,
    });

    public IEnumerable<Parcel> For(string eventKey) => list.Where(parcel => parcel.EventKey == eventKey);
    public void Remove(string code) => Drop(list, parcel => parcel.Code == code);
}
