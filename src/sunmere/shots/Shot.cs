using Engine;

namespace Sunmere;

/// <summary>
/// Marks <c>static bool Draw(Arguments, string file)</c>, which draws one kind of thing into the file, or answers false when the names are
/// not of its kind. An off-screen window is open.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class ShotAttribute : Attribute;

static class Shot
{
    [Word("shot", "NAME ... [FILE.png] [lang=ko] [night]", "draws a popup, model, map, scene or the gallery")]
    static int Run(Arguments arguments)
    {
        var names = arguments.Names;
        string? file = names.Find(name => name.EndsWith(".png"));
        if (file != null) names.Remove(file);
        if (names.Count == 0) throw new Refusal($"Of what? {Words.Typed("shot town_shop")}, {Words.Typed("shot lobby palm_a")}, {Words.Typed("shot gallery")}");
        file ??= Session.Output(string.Concat(names[0].Select(c => char.IsAsciiLetterOrDigit(c) ? c : '_')) + ".png");
        Session.Open(WindowMode.Offscreen, arguments);
        foreach (var shot in Marked<ShotAttribute>.All)
            if (shot.Call<bool>(arguments, file)) return Math.Sign(Log.Errors);
        throw new Refusal($"Nothing that can be drawn is called '{string.Join(' ', names)}'.");
    }
}
