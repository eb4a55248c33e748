using Engine;

public static class ColorExtension
{
    /// <summary>
    /// The tag that begins a colour in the text of a label; "[-]" ends it. Exact for colours in steps of 1/255; between two steps the digits
    /// are rounded apart, so that 0.5 gives 70.
    /// </summary>
    public static string toHex(this Color color)
    {
        var tag = StringUtility.set("[");
        foreach (float part in (ReadOnlySpan<float>)[color.R, color.G, color.B])
            tag.Append(Digits[(int)(part * 255 * .0625f)]).Append(Digits[(int)MathF.Round(part * 255) % 16]);
        return tag.Append(']').ToString();
    }

    /// <summary>Takes over red, green and blue from a text such as "FF8000"; one of another length changes nothing.</summary>
    public static void fromString(this ref Color color, string value)
    {
        if (value.Length != 6) return;
        var digits = value.Select(letter => Math.Max(0, Digits.IndexOf(char.ToUpperInvariant(letter)))).ToArray();
        color = Color.FromBytes(Byte(0), Byte(2), Byte(4)) with { A = color.A };

        int Byte(int at) => 16 * digits[at] + digits[at + 1];
    }

    const string Digits = "0123456789ABCDEF";
}
