using System.Numerics;
using Engine;
using SkiaSharp;

namespace Sunmere;

/// <summary>The lines of a journey that judge the drawn pixels. Where nothing is drawn they only wait.</summary>
static class PictureSteps
{
    enum Shade { Dark, White, Grey, Red, Sand, Yellow, Green, Blue, Purple }

    [Step("see _ at _")]
    static void SeeGround(Shade shade, Vector2 place)
    {
        Journey.Seconds(.2);
        var at = new Vector3(place.X + .5f, 0, place.Y + .5f);
        var pixel = UITools.TownCamera!.ToScreen(at with { Y = MathF.Max(0, Ground.Current!.Map!.HeightAt(at)) });
        See(shade, new(pixel.X, pixel.Y), 6);
    }

    [Step("see _ on _")]
    static void SeeWidget(Shade shade, Token what)
    {
        Journey.Until(() => Sight.Find(what).Any(), $"{what} is not on the screen");
        Journey.Seconds(.6);
        var widget = Sight.Find(what).First();
        See(shade, widget.Canvas!.MiddleOf(widget), (int)(Math.Min(widget.Width, widget.Height) * widget.Canvas.Scale * .4f));
    }

    /// <summary>The town's picture lacks something while the object of that name is on a layer that no camera shows.</summary>
    [Step("see _ drawn")]
    static void SeeDrawn(string name)
    {
        const int Least = 200;
        if (!Screen.Visible) return;
        var drawn = World.FindNamed(name) ?? throw new Refusal("it is not there");
        int layer = drawn.Layer;
        Journey.Until(() => Missing() > Least, "the picture is the same without it");

        // The rest of the picture may still be getting better.
        int Missing()
        {
            var all = SKRectI.Create(Screen.Width, Screen.Height);
            var with = Pixels(all);
            drawn.Layer = Layers.Preview;
            var without = Pixels(all);
            drawn.Layer = layer;
            return with.Zip(without, Pixels(all)).Count(pixel => pixel.First == pixel.Third && pixel.First != pixel.Second);
        }
    }

    [Step("see bloom brighten the town")]
    static void SeeBloom()
    {
        if (!Screen.Visible) return;
        var camera = UITools.TownCamera!;
        var chosen = camera.Effect;
        var all = SKRectI.Create(Screen.Width, Screen.Height);
        long with = Light(all);
        camera.Effect = CameraEffect.None;
        long without = Light(all);
        camera.Effect = chosen;
        if (with <= without * 1.002) throw new Refusal($"the picture is {(with - without) * 100.0 / without:0.0} % brighter than a plain one");
    }

    /// <summary>Judged at the left edge of the window, with the popup and without.</summary>
    [Step("see the town dimmed by _")]
    static void SeeDimmed(Token popup)
    {
        Journey.Until(() => Sight.Find(popup).Any(), $"{popup} is not on the screen");
        Journey.Seconds(.6);
        if (!Screen.Visible) return;
        var (widget, edge) = (Sight.Find(popup).First(), SKRectI.Create(0, Screen.Height / 2, 12, 40));
        long with = Light(edge);
        widget.Alpha = 0;
        long without = Light(edge);
        widget.Alpha = 1;
        if (with > without * .85 || with < without * .2) throw new Refusal($"the town keeps {with * 100 / without} % of its light");
    }

    static long Light(SKRectI patch) => Pixels(patch).Sum(pixel => (long)pixel.Red + pixel.Green + pixel.Blue);

    [Step("turn the town grey")]
    static void TurnGrey() => Camera.Grey = 1;

    static void See(Shade shade, Vector2 middle, int reach)
    {
        if (!Screen.Visible) return;
        var patch = SKRectI.Create((int)middle.X - reach, Screen.Height - (int)middle.Y - reach, 2 * reach, 2 * reach);
        if (!SKRectI.Create(Screen.Width, Screen.Height).Contains(patch)) throw new Refusal("that is not in the picture");
        Shade most = default;
        Journey.Until(() => (most = Pixels(patch).CountBy(ShadeOf).MaxBy(count => count.Value).Key) == shade, () => $"the picture is mostly {most} there");
    }

    static SKColor[] Pixels(SKRectI patch)
    {
        Screen.Draw();
        using var whole = Gpu.Read(Screen.Width, Screen.Height);
        using var part = whole.Subset(patch);
        using var bitmap = SKBitmap.FromImage(part);
        return bitmap.Pixels;
    }

    static Shade ShadeOf(SKColor color)
    {
        color.ToHsv(out float hue, out float saturation, out float value);
        if (value < 35) return Shade.Dark;
        if (saturation < 8) return value > 95 ? Shade.White : Shade.Grey;
        return hue switch
        {
            < 20 or > 330 => Shade.Red,
            < 65 => saturation < 50 ? Shade.Sand : Shade.Yellow,
            < 155 => Shade.Green,
            < 250 => Shade.Blue,
            _ => Shade.Purple,
        };
    }
}
