using Engine;

namespace Game.Tests;

/// <summary>
/// A content folder for one test, with the few rows that it needs: <c>content.Table("recipes", "ID=30001; Rank=3")</c>. Tables begin with
/// the header that their records declare.
/// </summary>
public sealed class SmallContent : IDisposable
{
    readonly string _before = Resources.Root;
    readonly string _root = Path.Combine(Directory.CreateTempSubdirectory("sunmere").FullName, "content");

    public SmallContent()
    {
        Directory.CreateDirectory(Path.Combine(_root, "tables"));
        Directory.CreateDirectory(Path.Combine(_root, "texts"));
    }

    public string PathOf(string name) => Path.Combine(_root, name);

    public SmallContent Table(string name, params string[] rows)
    {
        var header = GameDatabaseImpl.Header(name);
        var columns = header.Split('\n')[1].Split('\t');
        return File($"tables/{name}.tsv", header + string.Concat(rows.Select(Cells)));

        string Cells(string row)
        {
            var cells = row.Split("; ").Select(cell => cell.Split('=', 2)).ToDictionary(cell => cell[0], cell => cell[1]);
            Assert.All(cells.Keys, column => Assert.Contains(column, columns));
            return string.Join('\t', columns.Select(column => cells.GetValueOrDefault(column, ""))) + "\n";
        }
    }

    public SmallContent Texts(string name, params string[] rows) =>
        File($"texts/{name}.tsv", $"Int32\tString\tString\nID\tEnglish\tKorean\n{string.Join('\n', rows)}\n");

    public SmallContent File(string name, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(PathOf(name))!);
        System.IO.File.WriteAllText(PathOf(name), text);
        return this;
    }

    /// <summary>The tables as the game reads them.</summary>
    public GameDatabaseImpl Read()
    {
        Resources.Use(_root);
        World.Reset();
        return GameDatabase.Instance;
    }

    /// <summary>The same, linked and named.</summary>
    public GameDatabaseImpl Start()
    {
        Read().Initialize();
        return GameDatabase.Instance;
    }

    public void Dispose()
    {
        // Settings that were read here, where there are none, must not reach the next test.
        AzureSettings.SetInstance(null);
        Resources.Use(_before);
        World.Reset();
        Directory.Delete(Path.GetDirectoryName(_root)!, recursive: true);
    }
}
