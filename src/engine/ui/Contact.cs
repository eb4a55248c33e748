using System.Numerics;

namespace Engine;

/// <summary>
/// Takes drags and the wheel from whatever lies on it: a scroll view, a slider, an item that can be carried about. The nearest one
/// upwards from the pressed object that wants the drag gets all of it.
/// </summary>
public interface ICarrier
{
    /// <summary>Whether it wants a drag that has gone this way, in units, since the press.</summary>
    bool Wants(Contact contact, Vector2 way);
    void DragStart(Contact contact) { }
    void Drag(Contact contact) { }
    void DragEnd(Contact contact) { }

    /// <summary>Something on it was pressed; it may become a drag.</summary>
    void Touched(Contact contact) { }

    /// <summary>The wheel turned over it; false leaves that to the next one upwards.</summary>
    bool Wheel(float steps, float across) => false;
}

/// <summary>The mouse or a finger on one family of widgets: what it is over, what it holds.</summary>
public sealed class Contact
{
    internal ICarrier? Carrier;
    internal bool IsEcho;               // of a click on something else: it may drag, but presses nothing
    internal SceneObject? Hovered;      // what was told so
    internal string? Path;              // of what is pressed: a row that shows something else by the release hears no click

    /// <summary>0 is the mouse.</summary>
    public int Finger { get; internal init; }

    /// <summary>Pixels from the lower left corner of the window.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 Before { get; internal set; }
    public Vector2 Start { get; internal set; }
    /// <summary>The frames that its last movement took: several where drawing is slow.</summary>
    public int Frames { get; private set; } = 1;
    int _moved;

    /// <summary>The object under it.</summary>
    public SceneObject? Over { get; internal set; }

    /// <summary>The object that it was put down on, as long as it is down.</summary>
    public SceneObject? Pressed { get; internal set; }
    public bool Down { get; internal set; }
    public bool Dragged { get; internal set; }
    /// <summary>It was let go because another window took the focus or the like: what it carried is dropped nowhere.</summary>
    public bool Interrupted { get; internal set; }

    /// <summary>Gone after this frame: the finger was lifted.</summary>
    internal bool Ended;

    internal void MoveTo(Vector2 at)
    {
        Before = Position;
        Position = at;
        if (Before == at) return;
        Frames = Math.Clamp(Time.Frame - _moved, 1, Window.MostSteps);
        _moved = Time.Frame;
    }

    /// <summary>Where it is, in a widget's own units.</summary>
    public Vector2 In(Widget widget) => widget.Canvas?.ToLocal(widget, Position) ?? default;
    /// <summary>How far it has moved since the last event, in a widget's own units.</summary>
    public Vector2 DeltaIn(Widget widget) => widget.Canvas is { } canvas ? canvas.ToLocal(widget, Position) - canvas.ToLocal(widget, Before) : default;

    /// <summary>Makes a drag of the press, although nothing has moved far, and gives it to a carrier.</summary>
    public void Carry(ICarrier by)
    {
        (Dragged, Carrier) = (true, by);
        by.DragStart(this);
    }
}
