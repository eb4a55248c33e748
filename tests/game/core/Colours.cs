using Engine;
using static StringUtility;

namespace Game.Tests;

public class Colours
{
    [Fact]
    public void Tags_and_hex_texts()
    {
        static string Tag(float r, float g, float b) => new Color(r, g, b, .3f).toHex();
        static Color Read(string text)
        {
            var color = new Color(.1f, .2f, .3f, .4f);
            color.fromString(text);
            return color;
        }
        Cases.Hold((Tag(1, .5f, 0), "[FF7000]"), (Tag(.2f, .75f, .3f), "[33BF4C]"), (Tag(18 / 255f, 52 / 255f, 171 / 255f), "[1234AB]"));
        Cases.Hold(
            (Read("FF8000"), new(1, 128 / 255f, 0, .4f)), (Read("ff8000"), Read("FF8000")), (Read("xy8000"), new(0, 128 / 255f, 0, .4f)),
            (Read("FF80"), new(.1f, .2f, .3f, .4f)));

        set("lost");
        Tag(1, 1, 1);
        Assert.Equal("[FFFFFF]", toString());
    }

    [Fact]
    public void Texts_take_the_colours_of_the_pool()
    {
        World.Reset();
        var pool = new SceneObject("colours").Add<ColorPool>();
        pool.popup = new() { red = new(1, 0, 0), white = new(1, 1, 1), brown = new(1, 1, 0) };
        pool.script = new() { red = new(1, 0, 0), blue = new(0, 0, 1) };
        pool.count = new() { red = new(1, 0, 1) };
        Cases.Hold(
            (toPossibleCount(3, 10), "[FF0000]3[-][FFFFFF]/10[-]"), (toPossibleCount2(10, 10, true), "[FFFFFF]10 / 10[-]"),
            (toPossibleCount(0, 0), "[FFFFFF]0/0[-]"),
            (toPossibleCount3(3, 10, true), "[FF0000]3[-][FFFF00] / 10[-]"), (toOverCount(11, 10), "[FF0000]11[-][FFFF00]/10[-]"),
            (toOverCount(10, 10), "[FFFF00]10/10[-]"),
            (CommonUtility.GetY(999, 1000), "[FF00FF]1,000[-]"), (CommonUtility.GetY(1000, 1000), "1,000"),
            (CommonUtility.GetXnY(1200, 3000), "[FF00FF]1,200[-] / 3,000"), (CommonUtility.GetXnY(3000, 3000), "3,000 / 3,000"));
        Cases.Hold(
            (ConvertSchema("a#b#c@d$e$"), "a[FF0000]b[-]c\nd[0000FF]e[-]"), (ConvertSchema("#x$y"), "[FF0000]x[-]y"), (ConvertSchema("$x"), "[0000FF]x[-]"),
            (ConvertSchema("#a@b#"), "[FF0000]a\nb[-]"));
    }
}
