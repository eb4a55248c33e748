using System.Numerics;

namespace Engine.Tests;

/// <summary>A blind window of 1280 x 720 with an empty canvas, so that a unit is a pixel and 0,0 is the middle; and a hand that uses it.</summary>
public sealed class Stage
{
    public readonly List<string> Diary = [];
    public readonly SceneObject Root;

    public Stage()
    {
        World.Reset();
        Screen.Resize(1280, 720);
        Root = new("UI");
        Root.Add<Canvas>();
    }

    public Canvas Canvas => Root.Get<Canvas>()!;

    /// <summary>Writes down what a widget is told.</summary>
    sealed class Ear : Component
    {
        public Stage Stage = null!;
        void Note(string what) => Stage.Diary.Add($"{Name}.{what}");
        void OnHover(bool on) => Note(on ? "over" : "out");
        void OnPress(bool down) => Note(down ? "down" : "up");
        void OnClick() => Note("click");
        void OnDragStart() => Note("drag");
        void OnDragEnd() => Note("end");
        void OnDrop(SceneObject what) => Note($"got-{what.Name}");
        void OnScroll(float steps) => Note($"wheel{steps}");
    }

    /// <summary>A widget that can be hit.</summary>
    public SceneObject Put(string name, float x, float y, int size = 100, SceneObject? parent = null)
    {
        var o = new SceneObject(name, parent ?? Root) { Position = new(x, y, 0) };
        o.Add(new Widget { Width = size, Height = size });
        o.Add<HitArea>();
        o.Add(new Ear { Stage = this });
        return o;
    }

    public void Frames(int count = 1)
    {
        for (int i = 0; i < count; i++) World.Step();
    }

    /// <summary>"down 0,0 | move 30,0 | up | tap 5,5 | wheel -1 | touch 5,5 | lift | key Left | type abc | compose ab | away | wait 10": a frame each.</summary>
    /// <remarks>What a system tells of its input method: "method 나 | method | hands 나", and "ctrl" or "leave" in the middle of that.</remarks>
    public void Play(string script)
    {
        foreach (var line in script.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var (word, rest) = line.Split(' ', 2) is [var w, var r] ? (w, r) : (line, "");
            switch (word)
            {
                case "move": Input.Feed(new(InputKind.Move, At(rest))); break;
                case "down": Input.Feed(new(InputKind.Down, At(rest))); break;
                case "up": Input.Feed(new(InputKind.Up, At(rest))); break;
                case "tap": Play($"down {rest} | up {rest}"); break;
                case "wheel": Input.Feed(new(InputKind.Wheel, Amount: float.Parse(rest))); break;
                case "touch": Input.Feed(new(InputKind.TouchDown, At(rest), 1)); break;
                case "slide": Input.Feed(new(InputKind.TouchMove, At(rest), 1)); break;
                case "lift": Input.Feed(new(InputKind.TouchUp, At(rest), 1)); break;
                case "away": Input.Release(); break;
                case "type": Input.Feed(new(InputKind.Text, Text: rest)); break;
                case "compose": Input.Feed(new(InputKind.Compose, Text: rest)); break;
                case "method": Composing.Show(rest, Now); break;
                case "hands": Composing.Write(rest); break;
                case "ctrl": Composing.Command(Now); break;
                case "leave": Composing.Leave(); break;
                case "key":
                    bool control = rest.Contains('^'), shift = rest.Contains('+');
                    Input.Feed(new(InputKind.KeyDown, Code: (int)Enum.Parse<Key>(rest.Trim('^', '+')), Control: control, Shift: shift));
                    Input.Feed(new(InputKind.KeyUp, Code: (int)Enum.Parse<Key>(rest.Trim('^', '+'))));
                    break;
                case "wait": Frames(int.Parse(rest)); continue;
                default: throw new ArgumentException($"no word '{word}'");
            }
            Frames();
        }
    }

    static ulong Now => (ulong)(Time.Now * 1e9);

    Vector2 _last;
    Vector2 At(string text)
    {
        if (text != "") _last = text.Split(',') is [var x, var y] ? new(float.Parse(x), float.Parse(y)) : throw new ArgumentException(text);
        return _last + new Vector2(640, 360);
    }
}
