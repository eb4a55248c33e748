using Engine;

namespace TOWN;

/// <summary>
/// A column of symbols behind a window (the template Reel). It sits on the column; the first child is copied for each
/// symbol.
/// </summary>
public class Reel : Component
{
    const float PunchSeconds = .3f, PunchDepth = 10;
    const int PunchVibrato = 10;

    /// <summary>The height of one symbol.</summary>
    public float interval = 160;

    float _speed;
    int _round;

    UIRepeater Cells => Object.GetOrAdd<UIRepeater>();

    /// <summary>The symbol on the pay line, from 0; fractions lie between two.</summary>
    [Runtime]
    public float Position
    {
        get;
        set
        {
            field = value;
            Object.Position = new(0, -interval * value, 0);
        }
    }

    public UIWidgetHelper Cell(int index) => Object.Children[index].GetWidgetHelper();

    public void Show<T>(IEnumerable<T> symbols, Action<UIWidgetHelper, T> fill)
    {
        Object.KillTweens();
        _speed = 0;
        Cells.Show(symbols.Index(), (cell, entry) =>
        {
            cell.Object.Position = new(0, interval * entry.Index, 0);
            fill(cell, entry.Item);
        });
    }

    /// <summary>
    /// Shows a ring of symbols, the first at position 1, with enough around it to turn without a seam.
    /// </summary>
    public void ShowRing<T>(IReadOnlyList<T> ring, Action<UIWidgetHelper, T> fill)
    {
        Show(Enumerable.Range(-1, ring.Count + 3).Select(i => ring[(i + ring.Count) % ring.Count]), fill);
        Position = 1;
    }

    /// <param name="speed">Units of height a second.</param>
    /// <param name="round">After so many symbols from position 1 on, the strip repeats itself.</param>
    public void Turn(float speed, int round)
    {
        Object.KillTweens();
        _speed = speed;
        _round = round;
    }

    public void StopAt(int position)
    {
        _speed = 0;
        Position = position;
        Object.PunchPosition(new(0, -PunchDepth, 0), PunchSeconds, PunchVibrato);
        SoundManager2.Instance.Play("reel_stop");
    }

    protected override void Update()
    {
        if (_speed > 0) Position = 1 + (Position - 1 + _speed * Time.Delta / interval) % _round;
    }
}
