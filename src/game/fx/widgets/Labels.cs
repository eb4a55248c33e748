using System.Numerics;
using Engine;

/// <summary>A number that counts to its new value.</summary>
public class UILabelInterpolation : Component
{
    public float duration = .4f;
    /// <summary>What it shows now.</summary>
    public long value;

    Tweener? _count;

    public void Set(long value, float delay = 0)
    {
        _count?.Kill();
        _count = Tweens.Count(this.value, value, duration, Show).Eased(Ease.OutCubic).Delayed(delay).For(Object);
    }

    void Show(long number) => Get<Label>()!.Text = (value = number).ToString();
}

/// <summary>"3 / 10", the first number blinking in colours that say how full it is.</summary>
public class UILabelFraction : Component
{
    [Record]
    public class RANGE
    {
        public Color[] color = [Color.White];
        /// <summary>The lowest and highest fraction.</summary>
        public Vector2 range;
        /// <summary>Seconds a colour.</summary>
        public float frequency = .25f;
    }

    public RANGE[] ranges = [];
    public Label label = null!;
    public int value, max;
    public string post = "";

    int index;
    float time;
    (Color, int, int, string) _shown;

    public void Set(int value, int max, string post = "") => (this.value, this.max, this.post) = (value, max, post);

    protected override void Update()
    {
        time += Time.Delta;
        if (RangeOf(value < 1 ? 0 : Math.Clamp(value / (float)max, 0, 1)) is not { } now) return;
        if (time >= now.frequency)
        {
            index++;
            time = 0;
        }
        if (index >= now.color.Length) index = 0;
        var shown = (now.color[index], value, max, post);
        if (shown == _shown) return;
        _shown = shown;
        label.Text = $"{now.color[index].toHex()}{value}[-] / {max}{post}";
    }

    RANGE? RangeOf(float fraction)
    {
        foreach (var one in ranges) if (fraction >= one.range.X && fraction <= one.range.Y) return one;
        return null;
    }
}

/// <summary>A ticker: two copies of a text that follow each other to the left without end.</summary>
public class LabelFlow : Component
{
    public float ScrollSpeed = 30, WGap = 5;
    /// <summary>The two copies, side by side below one parent; the first leads.</summary>
    public List<Label> Text = [];
    public Vector3 OriPos;

    float _travelled;

    protected override void OnEnable() => ResetPosition();

    public void ResetPosition() => _travelled = 0;

    public void ChangeText(string text)
    {
        foreach (var copy in Text) copy.Text = text;
        SetMaxSize();
        ResetPosition();
    }

    public void SetMaxSize() => Text.ForEach(copy => copy.MakeNatural());

    // The copies look alike, so stepping back by one of them is the same as sending the leader to the end.
    protected override void Update()
    {
        float pitch = Text[0].Width + WGap;
        _travelled += ScrollSpeed * Time.Delta;
        if (OriPos.X - _travelled <= -OriPos.X - pitch) _travelled -= pitch;
        for (int i = 0; i < Text.Count; i++) Text[i].Object.Position = OriPos + Vector3.UnitX * (i * pitch - _travelled);
    }
}
