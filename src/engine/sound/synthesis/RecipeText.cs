namespace Engine;

public static class RecipeText
{
    /// <summary>Lines without comments; a comment is a # that stands alone ("F#" is a note).</summary>
    public static IEnumerable<(int Number, string Line)> Lines(string text)
    {
        var number = 0;
        foreach (var raw in text.Split('\n'))
        {
            number++;
            var line = raw.TrimEnd();
            for (var i = 0; i < line.Length; i++)
                if (line[i] == '#' && (i == 0 || line[i - 1] == ' ') && (i + 1 == line.Length || line[i + 1] == ' '))
                    line = line[..i].TrimEnd();
            if (line.Length > 0) yield return (number, line);
        }
    }
}
