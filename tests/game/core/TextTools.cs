using static StringUtility;

namespace Game.Tests;

public class TextTools
{
    [Fact]
    public void Numbers() => Cases.Hold(
        (toStringWithComma(0), "0"), (toStringWithComma(-5), "0"), (toStringWithComma(999), "999"), (toStringWithComma(1234567), "1 234 567"),
        (toStringShortKMB(99999), "99 999"), (toStringShortKMB(100000), "100k"), (toStringShortKMB(999999), "999k"),
        (toStringShortKMB(1000000), "1m"), (toStringShortKMB(999999999), "999m"), (toStringShortKMB(1000000000), "1b"),
        (toLike(999), "999"), (toLike(1099), "1K"), (toLike(1100), "1.1K"), (toLike(999999), "999.9K"), (toLike(1000000), "1M"),
        (toLike(1234567), "1.2M"), (toLike(-1500), "-1500"),
        (toCoin(1234), "& 1,234"), (toHeart(-5), "~ -5"), (toStaminaFree(), "# INF"),
        (toCost(KZMType.Gold, 50), "& 50"), (toCost(KZMType.BlueStone, 50), "$ 50"), (toCost(KZMType.Bell, 5), ""));

    [Fact]
    public void Numbers_in_texts()
    {
        Cases.Hold(
            (toInteger("12", 7), 12), (toInteger("x", 7), 7), (toInteger(null, 7), 7), (GetID(" 12 "), 12), (GetID("12.5"), 0), (GetID("1,000"), 0),
            (GetID(""), 0), (GetID("3000000000"), 0), (GetIndex("btn_12"), 12), (GetIndex("a_b_3"), 3), (GetIndex("12"), 12), (GetIndex("item_007"), 7),
            (GetIndex("slot_"), 0), (GetIndex("name"), 0), (toVersionCode("1.2.3"), 1002003), (toVersionCode("2.10.0"), 2010000),
            (toVersionCode("1.2"), 0), (toVersionCode("1.2.3.4"), 0));
        Assert.Equal(3000000000, GetLongID("3000000000"));
        Assert.Throws<FormatException>(() => toVersionCode("1.x.3"));
    }

    [Fact]
    public void What_can_be_seen_of_a_pasted_text() => Cases.Hold(
        (TextRules.Seen(" \u200b\u3164\u2800\u00ad\ufe0f\ufffc\u0301\u0301"), ""), (TextRules.Seen("\ufeffMi\u200da\u200b\r\n"), "Mia"),
        (TextRules.Seen("One\ntwo\u2028three"), "One two three"), (TextRules.Seen("👩‍👩‍👧 👍🏽 Zoe\u0308"), "👩‍👩‍👧 👍🏽 Zoe\u0308"),
        (TextRules.Seen("שָׁלוֹם مُنى 유나"), "שָׁלוֹם مُنى 유나"));

    [Fact]
    public void The_builder_keeps_the_last_text()
    {
        Assert.Equal("5 / 05", ComplexFormat("{0} / {0:00}", 5));
        Assert.Equal("5 / 05", toString());
        set("a").Append(1);
        Assert.Equal("a1", toString());
        Assert.Equal("x3True", Complex("x", 3, true));
        clear();
        Assert.Equal("", toString());
        Assert.Throws<FormatException>(() => ComplexFormat("{0} {1}", 5));
    }

    [Fact]
    public void A_chain_that_reads_itself_loses_its_beginning()
    {
        // Only the thread that came first shares its buffer.
        bool shared = ReferenceEquals(i, i);
        Assert.Equal(shared ? "150k150k" : "got 150k", i + "got " + toStringShortKMB(150000));
        Assert.Equal("got 5 000, 1.5 x True", i + "got " + toStringShortKMB(5000) + ", " + 1.5f + ' ' + 'x' + " " + true);
        bool alone = false;
        var other = new Thread(() => alone = !ReferenceEquals(i, i));
        other.Start();
        other.Join();
        Assert.True(alone);
    }

    [Fact]
    public void Bracket_lists()
    {
        static string Groups(string text) => string.Join('|', ConvertToStringArray(text));
        Cases.Hold(
            (Groups("x[a]y[b,c]z"), "a|b,c"), (Groups("[a]]"), "a|a"), (Groups("]"), ""), (Groups("[a[b]"), "b"), (Groups("[a][b"), "a"), (Groups("[]"), ""),
            (Serialize<int>(null, n => builder.Append(n)), ""), (Serialize([1, 2, 3], n => builder.Append($"[{n}]")), "[1][2][3]"),
            (Serialize2([1, 2, 3], n => builder.Append(n)), "1,2,3"));
        Assert.Equal([1, 0, 1], new[] { "]", "[abc", "[]" }.Select(text => ConvertToStringArray(text).Count));

        Assert.Equal([(1, 2), (3, 4)], Deserialize("[1,2],[3,4],", f => (GetID(f[0]), GetID(f[1]))));
        Assert.Equal(["b"], Deserialize("[a][b]", f => f[0] == "a" ? null : f[0]));
        Assert.Equal([0, 3, 1], Deserialize("[0][1,,2][]", f => f[0] == "0" ? 0 : f.Length));
        Assert.Empty(Deserialize(null, f => f));

        Assert.Equal([5, -1, 7], ConvertToIntArray("5,-1, 7"));
        Assert.Empty(ConvertToIntArray(""));
        Assert.Throws<FormatException>(() => ConvertToIntArray("1,x"));
        Assert.Throws<FormatException>(() => ConvertToIntArray("1,"));
    }
}
