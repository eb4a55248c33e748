using System.Globalization;

namespace Engine;

/// <summary>Note names, MIDI numbers and frequencies.</summary>
public static class Pitch
{
    static readonly int[] Letters = [9, 11, 0, 2, 4, 5, 7]; // a to g
    public static readonly int[] Major = [0, 2, 4, 5, 7, 9, 11];

    public static double Frequency(double midi) => 440 * Math.Pow(2, (midi - 69) / 12);

    /// <summary>Reads a letter with accidentals ("C", "F#", "Bb"); returns the pitch class.</summary>
    public static int ReadClass(string text, ref int i)
    {
        var letter = char.ToLowerInvariant(text[i]) - 'a';
        if (letter is < 0 or > 6) throw new FormatException($"No note: {text}");
        var pitch = Letters[letter];
        i++;
        for (; i < text.Length && text[i] is '#' or 'b'; i++) pitch += text[i] == '#' ? 1 : -1;
        return (pitch + 12) % 12;
    }

    /// <summary>Reads "E5" as a MIDI number.</summary>
    public static int Midi(string text)
    {
        var i = 0;
        var c = ReadClass(text, ref i);
        return c + 12 * (int.Parse(text.AsSpan(i), CultureInfo.InvariantCulture) + 1);
    }

    /// <summary>Reads "E5" or a plain number of hertz.</summary>
    public static double Hertz(string text) =>
        char.IsLetter(text[0]) ? Frequency(Midi(text)) : Number(text);

    public static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}
