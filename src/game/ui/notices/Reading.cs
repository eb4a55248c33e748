using Engine;

/// <summary>How long a text has to stand that goes by itself.</summary>
public static class Reading
{
    /// <summary>Seconds until somebody has noticed that there is something to read.</summary>
    const float Notice = 1;

    /// <summary>Seconds for a letter. A Korean syllable holds several.</summary>
    const float Letter = .06f, Syllable = .12f;
    const char FirstSyllable = '\u3000';

    public static float Seconds(string text)
    {
        float seconds = Notice;
        foreach (char letter in text) seconds += letter < FirstSyllable ? Letter : Syllable;
        return seconds;
    }

    /// <summary>For all that is written on something.</summary>
    public static float Seconds(SceneObject shown) => Seconds(string.Concat(shown.GetAllBelow<Label>().Select(label => label.Text)));
}
