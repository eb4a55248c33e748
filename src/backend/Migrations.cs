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

    /// <summary>Runs those that the database lacks, and gives their number.</summary>
    public static int CatchUp(Store store)
    {
        long version = store.Number("PRAGMA user_version");
        if (version < Named) store.Run($"CREATE TABLE migration (name TEXT PRIMARY KEY); PRAGMA user_version = {Named}");
        if (version == Unnamed) Array.ForEach(OfUnnamed, Note);

        var done = store.All("SELECT name FROM migration", row => row.GetString(0));
        if (version > Named || !done.All(Known.ContainsKey))
            throw new InvalidDataException("The database was written by a newer version of the game.");

        var missing = Known.Keys.Except(done).ToList();
        foreach (var name in missing)
        {
            store.Run(Known[name]);
            Note(name);
        }
        return missing.Count;

        void Note(string name) => store.Run("INSERT INTO migration VALUES (?1)", name);
    }
}
