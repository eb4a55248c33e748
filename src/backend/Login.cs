namespace Backend;

/// <summary>A session in use: whose device it is, and which of its requests have been carried out.</summary>
sealed class Login(string device)
{
    const int Window = 64;

    readonly SortedSet<long> _done = [];

    /// <summary>The hash of the installation's secret.</summary>
    public string Device => device;
    /// <summary>That secret, for as long as the process lives in which the session was opened.</summary>
    public string Secret { get; init; } = "";
    /// <summary>Epoch milliseconds of its latest request.</summary>
    public long Seen { get; private set; }
    /// <summary>The number of the newest request that saved the record.</summary>
    public long LastSave { get; set; } = -1;

    /// <summary>Requests may overtake each other a little; one that is far behind counts as done.</summary>
    public bool HasDone(long number) => _done.Contains(number) || _done.Count == Window && number < _done.Min;

    public void Done(long number, long now)
    {
        Seen = now;
        if (_done.Add(number) && _done.Count > Window) _done.Remove(_done.Min);
    }
}
