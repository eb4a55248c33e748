using Engine;

namespace Sunmere;

/// <summary>The lines of a journey that start, wait and look.</summary>
static class ScreenSteps
{
    [Step("start")]
    static void Start() => Session.StartGame();

    [Step("start scene _")]
    static void StartScene(string name) => Session.Load(name);

    [Step("wait _")]
    static void Wait(TimeSpan time) => Journey.Seconds(time.TotalSeconds);

    /// <summary>The clocks jump; what moves in the town does not.</summary>
    [Step("skip _")]
    static void Skip(TimeSpan time)
    {
        Journey.Frame(time.TotalSeconds);
        Journey.Seconds(1.1);
    }

    /// <summary>As on a slow machine. 60 is the usual pace.</summary>
    [Step("make _ pictures a second")]
    internal static void MakePictures(int many)
    {
        double since = 0;
        Journey.FramePlayer = many >= 60 ? null : seconds =>
        {
            since += seconds;
            if (since < 1d / many - Time.Step / 2) return;
            if (since < 1) Window.CatchUp(since);
            else Window.Frame(since);
            since = 0;
        };
    }

    [Step("resize _")]
    static void Resize(string size)
    {
        var (width, height) = Arguments.SizeOf(size);
        Window.Resize(width, height);
        Journey.Seconds(.5);
    }

    /// <summary>The machine sleeps with the game open.</summary>
    [Step("sleep _")]
    static void Sleep(TimeSpan time) => Window.CatchUp(time.TotalSeconds);

    [Step("minimise for _")]
    static void Minimise(TimeSpan time)
    {
        World.Pause(true);
        Journey.Frame(time.TotalSeconds);
        World.Pause(false);
    }

    /// <summary>Another window has the keyboard meanwhile.</summary>
    [Step("look away for _")]
    static void LookAway(TimeSpan time)
    {
        Input.Release();
        World.Focus(false);
        Skip(time);
        World.Focus(true);
    }

    // The wait is there when nothing is drawn, too: a journey takes the same course either way.
    [Step("shot _")]
    public static void Shot(string name)
    {
        Journey.Seconds(.5);
        for (int i = 0; i < 6; i++) Journey.Frame(Time.Step, drawn: true);      // a camera at rest takes some frames to its finest picture
        if (Screen.Visible) Session.SavePicture(Session.Output($"{Journey.Name}/{name}.png"));
    }

    [Step("look")]
    static void Look() => Console.WriteLine(Sight.Describe());

    [Step("expect _")]
    static void Expect(Token what) => Journey.Until(() => Sight.Find(what).Any(), $"{what} is not on the screen");

    [Step("expect no _")]
    static void ExpectNo(Token what) => Journey.Until(() => !Sight.Find(what).Any(), $"{what} is still on the screen");

    [Step("expect _ left of _")]
    static void ExpectApart(Token left, Token right)
    {
        Journey.Until(() => Edges(left).Max() < Edges(right).Min(), $"{left} reaches into {right}");

        static IEnumerable<float> Edges(Token what) =>
            Sight.Find(what).First().WorldCorners.Select(corner => corner.X);
    }

    [Step("expect _ within the window")]
    static void ExpectWithin(Token what) => Journey.Until(
        () => Sight.Find(what).FirstOrDefault() is { } found
            && new Rect(0, 0, Screen.Width, Screen.Height).Grow(1).Contains(found.Canvas!.PixelsOf(found)),
        $"{what} is not wholly on the screen");

    [Step("expect text _ _")]
    static void ExpectText(Token widget, string text) => Journey.Until(
        () => Sight.Find(widget).OfType<Label>().Any(label => Sight.Reads(label, text)),
        () => Sight.Find(widget).OfType<Label>().FirstOrDefault() is { } label
            ? $"{widget} reads \"{Sight.TextOf(label)}\"" : $"{widget} is not on the screen");

    static string TextsIn(Token widget) => Sight.Find(widget).FirstOrDefault() is { } holder
        ? string.Join(" ", holder.Object.GetAllBelow<Label>().Where(label => label.Object.ActiveInTree).Select(Sight.TextOf)) : "";

    [Step("note the texts in _")]
    static void NoteTexts(Token widget)
    {
        Journey.Until(() => TextsIn(widget) != "", $"{widget} is not on the screen");
        Preferences.Set("journey.texts", TextsIn(widget));
    }

    [Step("expect the noted texts in _")]
    static void ExpectNotedTexts(Token widget) =>
        Journey.Until(() => TextsIn(widget) == Preferences.Text("journey.texts"), () => $"{widget} reads \"{TextsIn(widget)}\"");
}
