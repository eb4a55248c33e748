using Microsoft.Data.Sqlite;

namespace Backend;

// The copy of the database, which is read beside the requests: nobody waits for it.
public sealed partial class Server
{
    /// <summary>Whoever deletes his account has to leave the copy too, but many together need one new copy only.</summary>
    static readonly TimeSpan RenewalWaits = TimeSpan.FromMinutes(1);

    readonly Lock _copying = new();
    Timer? _renewal;
    /// <summary>The database's count of changes when the copy was made.</summary>
    long _copied = -1;

    /// <summary>Renews the copy of the database. When that fails the old copy stays, and play goes on.</summary>
    public void KeepCopy()
    {
        lock (_copying)
        {
            if (database == null || _store == null) return;
            Interlocked.Exchange(ref _renewal, null)?.Dispose();
            long changes;
            lock (_turn)
            {
                if (!_store.IsInPlace) return;
                changes = _store.Changes;       // half a request counts already, but no reader sees it yet
            }
            if (changes == _copied) return;
            try
            {
                using var reader = Store.AsItIs(database);
                if (new DatabaseFile(database).KeepCopy(reader)) _copied = changes;
                else Report($"{database} seems to be damaged: its copy is not sound, so the older copy stays.");
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException)
            {
                Report($"No copy of the database could be made: {e.Message}");
            }
        }
    }

    // Also while there is none: the first may just be being written.
    void RenewCopySoon()
    {
        if (database != null) _renewal ??= new(_ => KeepCopy(), null, RenewalWaits, Timeout.InfiniteTimeSpan);
    }

    /// <summary>The file that has come may be an older one, or unfinished. Where none has come, the copy is all that is left of the island.</summary>
    void SetAsideReplaced()
    {
        if (database == null || _store is not { IsInPlace: false }) return;
        try { new DatabaseFile(database).SetAside(_store); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException)
        {
            Report($"What {database} held before could not be set aside: {e.Message}");
        }
    }

    /// <summary>What waits to leave the copy does so now.</summary>
    public void FinishCopy()
    {
        if (_renewal != null) KeepCopy();
        lock (_copying) { }     // one that is being made is waited for
    }
}
