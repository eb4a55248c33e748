using System.Text.Json.Nodes;
using Engine;

namespace Sunmere;

/// <summary>What can befall the player's machine. "overnight" steps take effect when the game has quit.</summary>
static class MishapSteps
{
    static readonly List<Action> Overnight = [];
    static FileStream? _locked;

    public static void Happen()
    {
        Storage.Steps = null;
        Overnight.ForEach(mishap => mishap());
    }

    [Step("overnight _ is cut in half")]
    static void Cut(string file) => Overnight.Add(() => Storage.Save(file, Load(file).AsSpan(0, Load(file).Length / 2)));

    [Step("overnight _ is deleted")]
    static void Delete(string file) => Overnight.Add(() => Storage.Delete(file));

    /// <summary>The game's files are put away and another machine's take their place. The back end stays.</summary>
    [Step("overnight machine _ gives way to _")]
    static void ChangeMachine(string left, string next) => Overnight.Add(() =>
    {
        MoveFiles(Storage.Root, Storage.PathOf(left));
        MoveFiles(Storage.PathOf(next), Storage.Root);

        static void MoveFiles(string from, string to)
        {
            Directory.CreateDirectory(to);
            foreach (string pattern in (string[])["azure.deviceid", "preferences.json*", "secrets*", "unsent-*"])
                foreach (var file in Directory.CreateDirectory(from).GetFiles(pattern))
                    file.MoveTo(Path.Combine(to, file.Name));
        }
    });

    [Step("overnight _ gains a line")]
    static void Append(string file) => Overnight.Add(() => Storage.Save(file, [.. Load(file), (byte)'\n']));

    [Step("overnight the database runs _")]
    static void Alter(string sql) => Overnight.Add(() => Run(sql));

    [Step("overnight the clock goes back _")]
    static void SetClockBack(TimeSpan by) => Overnight.Add(() => Journey.ShiftClock(-by));

    [Step("overnight _ pass")]
    public static void LetTimePass(TimeSpan time) => Overnight.Add(() => Journey.ShiftClock(time));

    [Step("disk full")]
    static void FillDisk() => Storage.Steps = step =>
    {
        if (step == "create") throw new IOException("No space left on device");
    };

    [Step("disk has room")]
    static void ClearDisk() => Storage.Steps = null;

    [Step("the player's folder vanishes")]
    static void TakeFolder() => Directory.Move(Storage.Root, Storage.Root + ".gone");

    [Step("the player's folder is back")]
    static void ReturnFolder() => Directory.Move(Storage.Root + ".gone", Storage.Root);

    /// <summary>As a cloud folder does with one from another machine.</summary>
    [Step("the island's copy takes its place")]
    static void Replace()
    {
        BackendSteps.Server.KeepCopy();
        File.Move(new Backend.DatabaseFile(Hosting.DatabaseFile!).Copy.Path, Hosting.DatabaseFile!, overwrite: true);
    }

    /// <summary>Another program holds it. That file lies over the content, which other journeys read meanwhile.</summary>
    [Step("a table is locked")]
    static void LockTable()
    {
        string folder = Storage.PathOf("locked"), file = Path.Combine(folder, "tables", "missions.tsv");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        _locked = new(file, FileMode.Create, FileAccess.Write, FileShare.None);
        Resources.Lay(folder);
    }

    [Step("close the window")]
    static void Close() => Window.Close();

    /// <summary>Taps, and ends the process in the frame in which the back end has carried out this request.</summary>
    [Step("kill after _ from tapping _")]
    static void KillAfter(string eventKey, Token what) => KillAfter(eventKey, () => Step.Play($"tap {what}"));

    /// <summary>The same for a request that the game sends by itself.</summary>
    [Step("kill after the next _")]
    static void KillAfter(string eventKey) => KillAfter(eventKey, static () => { });

    static void KillAfter(string eventKey, Action cause)
    {
        BackendSteps.Answered += key =>
        {
            if (key == eventKey) Journey.Kill();
        };
        cause();
        Journey.Until(() => false, $"{eventKey} was not sent");
    }

    [Step("expect file _"), Step("expect file _ with _")]
    static void ExpectFile(string file, string text = "")
    {
        using var reader = new StreamReader(new FileStream(Existing(file), FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        if (!reader.ReadToEnd().Contains(text)) throw new Refusal($"{file} does not say so");
    }

    /// <summary>The island of tests/saves/NAME.sql with the preferences of NAME.json, as earlier versions of the game left them.</summary>
    [Step("start saved _")]
    static void StartSaved(string name)
    {
        if (!File.Exists(Hosting.DatabaseFile))
        {
            string saved = Path.Combine(Session.Project, "tests", "saves", name);
            File.Create(Hosting.DatabaseFile!).Dispose();
            Run(File.ReadAllText(saved + ".sql"));
            foreach (var (note, value) in JsonNode.Parse(File.ReadAllText(saved + ".json"))!.AsObject()) Preferences.Set(note, (string)value!);
            Journey.ShiftClock(TimeSpan.FromDays(1));       // it was played on a journey's first day
        }
        Step.Play("start player level1");
    }

    static string Existing(string file) =>
        File.Exists(Storage.PathOf(file)) ? Storage.PathOf(file) : throw new Refusal($"there is no file {file}");

    static byte[] Load(string file) => File.ReadAllBytes(Existing(file));

    static void Run(string sql)
    {
        using var store = Backend.Store.AsItIs(Hosting.DatabaseFile!);
        store.Run(sql);
    }
}
