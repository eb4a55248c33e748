using System.Text;
using Engine;

// Texts with colour tags.
public static partial class StringUtility
{
    static ColorPool.POPUP Popup => ColorPool.Instance.popup;

    /// <summary>"3/10": what there is of what is needed, red while it is too little.</summary>
    public static string toPossibleCount(int count, int total, bool need_interval = false) => Counts(count < total, count, total, need_interval, Popup.white);
    public static string toPossibleCount2(int count, int total, bool need_interval = false) => toPossibleCount(count, total, need_interval);
    public static string toPossibleCount3(int count, int total, bool need_interval = false) => Counts(count < total, count, total, need_interval, Popup.brown);

    /// <summary>The same for a limit, on paper: red once it is exceeded.</summary>
    public static string toOverCount(int count, int total, bool need_interval = false) => Counts(count > total, count, total, need_interval, Popup.brown);

    static string Counts(bool warn, int count, int total, bool spaced, Color color)
    {
        string red = Popup.red.toHex(), rest = color.toHex(), between = spaced ? " / " : "/";
        string has = Figures.Number(count), wanted = Figures.Number(total);
        return warn ? i + red + has + "[-]" + rest + between + wanted + "[-]" : i + rest + has + between + wanted + "[-]";
    }

    /// <summary>Colours the lines of a story: "#red#", "$blue$"; "@" breaks the line.</summary>
    public static string ConvertSchema(string value)
    {
        string red = ColorPool.Instance.script.red.toHex(), blue = ColorPool.Instance.script.blue.toHex();
        var text = new StringBuilder(value.Length + 32);
        bool open = false;
        foreach (char letter in value)
        {
            if (letter == '@') text.Append('\n');
            else if (letter is not ('#' or '$')) text.Append(letter);
            else text.Append((open = !open) ? letter == '#' ? red : blue : "[-]");
        }
        return text.Append(open ? "[-]" : "").ToString();
    }
}

public static partial class CommonUtility
{
    /// <summary>What is needed, red while there is less.</summary>
    public static string GetY(int x, int y) => StringUtility.Complex(Amount(y, x < y));

    /// <summary>"1,200 / 3,000", the first in red while it is less.</summary>
    public static string GetXnY(int x, int y) => StringUtility.Complex(Amount(x, x < y), " / ", Amount(y, false));

    static string Amount(int value, bool red) => red ? $"{ColorPool.Instance.count.red.toHex()}{value:N0}[-]" : $"{value:N0}";
}
