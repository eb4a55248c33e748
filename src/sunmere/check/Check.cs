using Engine;

namespace Sunmere;

/// <summary>Marks <c>static IEnumerable&lt;object&gt; Run()</c>, which lists the faults of one kind of content; it runs blind.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class CheckAttribute(string name) : Attribute
{
    public string Name => name;
}

static class Check
{
    [Word("check", "[KIND ...]", "judges the content: each fault with file and line")]
    static int Run(Arguments arguments)
    {
        var all = Marked<CheckAttribute>.All;
        if (arguments.Names.Find(name => !all.Exists(c => c.Mark.Name == name)) is { } unknown)
            throw new Refusal($"There is no check '{unknown}', only: {string.Join(", ", all.Select(c => c.Mark.Name))}.");
        Session.Open(WindowMode.Blind, arguments);
        SceneFiles.FindsUnsetFields = true;
        var faults = new HashSet<string>();
        int logged = 0;
        foreach (var check in all.Where(c => arguments.Names.Count == 0 || arguments.Names.Contains(c.Mark.Name)))
        {
            World.Reset();
            foreach (var fault in check.Call<IEnumerable<object>>(arguments)) if (faults.Add($"{fault}")) Console.WriteLine(fault);
            logged += Log.Errors;
        }
        int count = faults.Count > 0 ? faults.Count : logged;
        Console.WriteLine(count switch { 0 => "The content is in order.", 1 => "1 fault.", _ => $"{count} faults." });
        return Math.Sign(count);
    }

    [Check("tables")]
    static IEnumerable<object> Tables() => TableChecker.Check();
}
