using System.Runtime.InteropServices;
using Microsoft.Data.Sqlite;
using SQLitePCL;
using static SQLitePCL.raw;

namespace Backend;

/// <summary>
/// The database. Times are epoch milliseconds, JSON columns hold the form of the wire, and whatever belongs to a player goes with him.
/// Statements take their values as ?1, ?2 and so on. One thread at a time.
/// </summary>
public sealed partial class Store : IDisposable
{
    /// <summary>Milliseconds. Once another program has held the database for so long, requests are refused until it lets go.</summary>
    const int Patience = 1000;

    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _prepared = [];
    bool _isHeld;

    Store(string source, SqliteOpenMode mode = SqliteOpenMode.ReadWriteCreate)
    {
        _connection = new(new SqliteConnectionStringBuilder { DataSource = source, Mode = mode, Pooling = false, DefaultTimeout = 5 }.ToString());
        _connection.Open();
        if (sqlite3_db_readonly(_connection.Handle, "main") == 0) return;
        // What SQLite would now lay beside it would stay read-only when the file itself no longer is.
        _connection.Dispose();
        throw new SqliteException($"{source} may not be written to.", SQLITE_READONLY);
    }

    /// <summary>Opens a database and brings it up to date. One that has been used is copied before it is migrated.</summary>
    /// <param name="file">Made when it is missing, readable by its owner only. Null keeps everything in memory.</param>
    public static Store Open(string? file)
    {
        if (file != null && !File.Exists(file)) PrivateFile.Reserve(file);
        var store = new Store(file ?? ":memory:");
        try
        {
            store.Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON");
            // Else a full or missing folder for temporary files would keep everything from being stored.
            store.Run("PRAGMA temp_store = MEMORY");
            // A deleted account must not stay readable in the file's free pages.
            store.Run("PRAGMA secure_delete = ON");
            if (file != null && Migrations.WouldChange(store)) new DatabaseFile(file).KeepCopy(store);
            store.Transact(() => Migrations.CatchUp(store));
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    /// <summary>Opens a file without migrating it. A missing one is not made anew, which would hide from players that theirs is gone.</summary>
    public static Store AsItIs(string file) => new(file, SqliteOpenMode.ReadWrite);

    /// <summary>All of the work is on the disk when this returns, or nothing of it when it throws.</summary>
    public T Transact<T>(Func<T> work)
    {
        Begin();
        try
        {
            var result = work();
            Run("COMMIT");
            return result;
        }
        finally
        {
            // After a full disk SQLite has rolled back by itself.
            if (sqlite3_get_autocommit(_connection.Handle) == 0) Run("ROLLBACK");
        }
    }

    void Begin()
    {
        if (!IsInPlace)
        {
            string file = _connection.DataSource;
            throw KeepApart() && File.Exists(file) ? new($"Another file has come in the place of {file}, and counts from the next start.", SQLITE_READONLY, SQLITE_READONLY_DBMOVED)
                : new SqliteException($"{file} is gone.", SQLITE_CANTOPEN);
        }
        sqlite3_busy_timeout(_connection.Handle, _isHeld ? 0 : Patience);
        int result = sqlite3_exec(_connection.Handle, "BEGIN IMMEDIATE");
        _isHeld = result == SQLITE_BUSY;
        SqliteException.ThrowExceptionForRC(result, _connection.Handle);
    }

    /// <summary>
    /// SQLite would go on writing into a file that no folder holds any more, and mix what is new there with the file that a cloud folder or the
    /// player has put in its place.
    /// </summary>
    public bool IsInPlace
    {
        get
        {
            const int HasMoved = 20;
            if (_connection.DataSource is "" or ":memory:") return true;
            int moved = 0;
            FileControl(_connection.Handle!, 0, HasMoved, ref moved);       // Windows lets nobody move an open file, and leaves that unanswered
            return moved == 0 && File.Exists(_connection.DataSource);
        }
    }

    [LibraryImport("e_sqlite3", EntryPoint = "sqlite3_file_control")]
    private static partial int FileControl(sqlite3 database, nint name, int order, ref int answer);

    /// <summary>How many rows have been changed since it was opened.</summary>
    public long Changes => sqlite3_total_changes(_connection.Handle);

    /// <summary>Whether the fault is not in a statement, but with the disk or another program.</summary>
    public static bool IsBarred(SqliteException e) => e.SqliteErrorCode is SQLITE_BUSY or SQLITE_READONLY or SQLITE_IOERR or SQLITE_CORRUPT
        or SQLITE_FULL or SQLITE_CANTOPEN or SQLITE_NOTADB;

    /// <summary>Whether another file has come in the place of the database.</summary>
    public static bool IsReplaced(Exception e) => e is SqliteException { SqliteExtendedErrorCode: SQLITE_READONLY_DBMOVED };

    /// <summary>Gives the number of rows changed.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values) => Prepare(sql, values).ExecuteNonQuery();

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        using var rows = Prepare(sql, values).ExecuteReader();
        var all = new List<T>();
        while (rows.Read()) all.Add(read(rows));
        return all;
    }

    /// <summary>The default when there is no such row.</summary>
    public T? One<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values) => All(sql, read, values).FirstOrDefault();
    public string? Text(string sql, params ReadOnlySpan<object?> values) => One(sql, row => row.GetString(0), values);
    public long Number(string sql, params ReadOnlySpan<object?> values) => One(sql, row => row.GetInt64(0), values);

    SqliteCommand Prepare(string sql, ReadOnlySpan<object?> values)
    {
        if (!_prepared.TryGetValue(sql, out var command))
        {
            _prepared[sql] = command = new(sql, _connection);
            for (int i = 1; i <= values.Length; i++) command.Parameters.Add(new() { ParameterName = $"?{i}" });
        }
        for (int i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }

    /// <summary>
    /// Puts the newest changes, which lie beside the file, into the file that they belong to: SQLite would take them for another one's. Of a drive
    /// that has been away, where that fails, they stay.
    /// </summary>
    bool KeepApart() => sqlite3_wal_checkpoint_v2(_connection.Handle, "main", SQLITE_CHECKPOINT_TRUNCATE, out _, out _) == SQLITE_OK;

    public void Dispose()
    {
        foreach (var command in _prepared.Values) command.Dispose();
        if (!IsInPlace) KeepApart();
        _connection.Dispose();
    }
}

public static class PrivateFile
{
    /// <summary>
    /// For a database that SQLite is about to make, and that everybody could read. Windows keeps the player's files to him without that, and there
    /// a virus scanner that looks at the empty file would have SQLite take it for one that may not be written.
    /// </summary>
    public static void Reserve(string file)
    {
        if (!OperatingSystem.IsWindows()) Create(file, "");
    }

    /// <summary>Makes a file, and its folder, that only its owner can read.</summary>
    public static void Create(string file, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var writer = new StreamWriter(file, options);
        writer.Write(text);
    }
}
