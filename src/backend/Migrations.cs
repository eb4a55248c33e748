using System.Reflection;

namespace Backend;

/// <summary>
/// Marks a constant as SQL that runs once on each database. It stands beside the requests that use its tables. A change is
/// a new constant with the family's next step: those that have shipped never change.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class MigrationAttribute(string family, int step) : Attribute
{
    public string Name { get; } = $"{family} {step:000}";
}

/// <summary>A database notes by name what has run on it, so that families can gain steps in any order.</summary>
static class Migrations
{
    const BindingFlags Constants = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>SQLite's user_version: before names were noted, and since.</summary>
    const int Unnamed = 1, Named = 2;

    static readonly string[] OfUnnamed = ["accounts 001", "mail 001", "messages 001", "records 001"];

    static readonly SortedDictionary<string, string> Known = new((
        from type in typeof(Migrations).Assembly.GetTypes()
        from constant in type.GetFields(Constants)
        from mark in constant.GetCustomAttributes<MigrationAttribute>()
        select (mark.Name, (string)constant.GetRawConstantValue()!)).ToDictionary(), StringComparer.Ordinal);

    /// <summary>Whether a newer version of the game has written this database.</summary>
    public static bool AreUnknown(Store store) => VersionOf(store) > Named || !Done(store).All(Known.ContainsKey);

    /// <summary>Whether this database has been used, and lacks some.</summary>
    public static bool WouldChange(Store store) =>
        VersionOf(store) == Unnamed || VersionOf(store) == Named && Known.Keys.Except(Done(store)).Any();

    /// <summary>Runs those that the database lacks, and gives their number.</summary>
    public static int CatchUp(Store store)
    {
        if (AreUnknown(store)) throw new InvalidDataException("The database was written by a newer version of the game.");
        var done = Done(store);
        var missing = Known.Keys.Except(done).ToList();
        if (VersionOf(store) < Named) store.Run($"CREATE TABLE migration (name TEXT PRIMARY KEY); PRAGMA user_version = {Named}");
        foreach (var name in missing) store.Run(Known[name]);
        foreach (var name in Known.Keys) store.Run("INSERT OR IGNORE INTO migration VALUES (?1)", name);
        return missing.Count;
    }

    static long VersionOf(Store store) => store.Number("PRAGMA user_version");

    static List<string> Done(Store store) => VersionOf(store) switch
    {
        Unnamed => [.. OfUnnamed],
        Named => store.All("SELECT name FROM migration", row => row.GetString(0)),
        _ => [],
    };
}
