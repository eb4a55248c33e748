using Microsoft.Data.Sqlite;

namespace Backend;

public enum Health { Sound, Missing, Damaged, Newer }

/// <summary>A database as a file among others: whether it can be played, and its copy for the day when it cannot.</summary>
public sealed class DatabaseFile(string path)
{
    const int Corrupt = 11, NotADatabase = 26, NoSuchTable = 1;

    /// <summary>SQLite keeps the newest changes of an open database beside it.</summary>
    static readonly string[] Endings = ["", "-wal", "-shm"];

    public string Path => path;
    public DatabaseFile Copy => new(System.IO.Path.ChangeExtension(path, ".copy.db"));

    /// <summary>Reads the whole file. A disk that fails is not the file's fault: that shows at the first request.</summary>
    public (Health Health, string Cause) Examine()
    {
        if (!File.Exists(path) || new FileInfo(path).Length == 0) return (Health.Missing, "");
        try
        {
            using var store = Store.AsItIs(path);
            if (Migrations.AreUnknown(store)) return (Health.Newer, "It was written by a newer version of the game.");
            if (store.Text("PRAGMA quick_check") is { } found and not "ok") return (Health.Damaged, found);
            if (store.Number("SELECT count(*) FROM sqlite_schema") == 0) return (Health.Missing, "");
            var broken = store.Text("""
                SELECT key FROM part WHERE NOT json_valid(data) UNION ALL SELECT kind FROM doc WHERE NOT json_valid(data)
                """);
            return broken == null ? (Health.Sound, "") : (Health.Damaged, $"The part {broken} cannot be read.");
        }
        catch (SqliteException e)
        {
            return (e.SqliteErrorCode is Corrupt or NotADatabase or NoSuchTable ? Health.Damaged : Health.Sound, e.Message);
        }
    }

    /// <summary>The old copy stays until the new one is whole and sound; false if it is not.</summary>
    internal bool KeepCopy(Store store)
    {
        var unfinished = new DatabaseFile(Copy.Path + ".new");
        try
        {
            File.Delete(unfinished.Path);
            PrivateFile.Reserve(unfinished.Path);
            store.Run("VACUUM INTO ?1", unfinished.Path);
            // SQLite leaves that to the system, and the old copy is about to go.
            Patiently(() =>
            {
                using var written = File.OpenHandle(unfinished.Path, access: FileAccess.ReadWrite);
                RandomAccess.FlushToDisk(written);
            });
            if (unfinished.Examine().Health != Health.Sound) return false;
            Patiently(() => File.Move(unfinished.Path, Copy.Path, overwrite: true));
            return true;
        }
        finally { File.Delete(unfinished.Path); }
    }

    // On Windows a virus scanner may hold a new file for a moment. Without patience there would be no copy, and without a copy an island of an
    // older version is not opened. The engine waits in the same way for the game's other files.
    static void Patiently(Action work)
    {
        for (int tries = 0; ; tries++)
        {
            try
            {
                work();
                return;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException && tries < 20) { Thread.Sleep(50); }
        }
    }

    string FreeAside => Enumerable.InfiniteSequence(1, 1)
        .Select(number => System.IO.Path.ChangeExtension(path, $".damaged-{number}.db"))
        .First(name => !Endings.Any(ending => File.Exists(name + ending)));

    /// <summary>Nothing is deleted: somebody may be able to mend it.</summary>
    public void SetAside()
    {
        string aside = FreeAside;
        foreach (var ending in Endings.Where(ending => File.Exists(path + ending)))
            File.Move(path + ending, aside + ending, overwrite: true);
    }

    /// <summary>The same for one that only its open store still holds. The copy alone would be that of the new file as soon as this is played.</summary>
    internal void SetAside(Store replaced)
    {
        if (KeepCopy(replaced) && File.Exists(path)) File.Copy(Copy.Path, FreeAside);
    }

    public void RestoreCopy() => File.Copy(Copy.Path, path);
}
