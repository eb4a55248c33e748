using System.Numerics;

namespace Engine;

/// <summary>
/// Mouse and fingers on one family of widgets. What happens is told to every component of the object that is hit, by message:
/// OnHover(bool), OnPress(bool), OnClick(), OnDragStart(), OnDrag(Vector2 units), OnDragOver(object), OnDragOut(object), OnDragEnd(),
/// OnDrop(object), OnScroll(float).
/// </summary>
public sealed class PointerFamily
{
    /// <summary>Units that a press may stray before it is a drag and no click.</summary>
    public const float DragThreshold = 20;

    readonly Func<Vector2, SceneObject?> _hit;
    readonly List<Contact> _contacts = [new()];

    /// <summary>In this frame.</summary>
    SceneObject? _clicked;

    internal PointerFamily(Func<Vector2, SceneObject?> hit) => _hit = hit;

    /// <summary>While this answers true, nothing is told to the widgets; what they hold is let go.</summary>
    public Func<bool>? Blocked { get; set; }

    public Contact Mouse => _contacts[0];
    public IReadOnlyList<Contact> Contacts => _contacts;

    /// <summary>Whose event is being told at this moment.</summary>
    public Contact? Current { get; private set; }

    /// <summary>Whether a finger (0 is the mouse) is over a widget that takes the pointer.</summary>
    public bool IsOver(int finger) => Find(finger)?.Over != null;
    /// <summary>Whether any of them is. While fingers are used, a mouse that rests points at nothing, wherever it was left.</summary>
    public bool IsOverAny => _contacts.Exists(static c => c.Over != null && (c.Finger != 0 || c.Down || Pointer.Scheme != InputScheme.Touch));

    /// <summary>The frame of the last click.</summary>
    public int ClickFrame { get; private set; } = -1;

    /// <summary>After every click, with the clicked object.</summary>
    public event Action<SceneObject>? Clicked;
    /// <summary>After every press (true) and release, with the object that was pressed.</summary>
    public event Action<SceneObject, bool>? Pressed;

    internal Action<SceneObject?>? Touched;

    Contact? Find(int finger) => _contacts.Find(c => c.Finger == finger);

    internal void Reset()
    {
        _contacts.Clear();
        _contacts.Add(new());
        Clicked = null;
        Pressed = null;
        ClickFrame = -1;
        Current = null;
    }

    /// <summary>Lets a finger that was lifted in the last frame go: until then the town could ask what it was over.</summary>
    internal void Begin()
    {
        _contacts.RemoveAll(static c => c.Ended);
        _clicked = null;
    }

    internal void Take(InputEvent e)
    {
        switch (e.Kind)
        {
            case InputKind.Move: Move(Mouse, e.At); break;
            case InputKind.Down when e.Code == 0: Down(Mouse, e.At); break;
            case InputKind.Up when e.Code == 0: Up(Mouse, e.At, click: true); break;
            case InputKind.Wheel: Wheel(e.Amount, e.Across); break;
            case InputKind.LetGo:
                Release();
                foreach (var contact in _contacts) contact.Ended = contact.Finger != 0;
                break;
            case InputKind.TouchDown:
                _contacts.RemoveAll(c => c.Finger == e.Code);
                _contacts.Add(new() { Finger = e.Code, Position = e.At });
                Down(_contacts[^1], e.At);
                break;
            case InputKind.TouchMove when Find(e.Code) is { } finger: Move(finger, e.At); break;
            case InputKind.TouchUp or InputKind.TouchCancel when Find(e.Code) is { } finger:
                Up(finger, e.At, click: e.Kind == InputKind.TouchUp);
                finger.Ended = true;
                break;
        }
    }

    /// <summary>Widgets may have moved under a pointer that rests.</summary>
    internal void Refresh()
    {
        for (int i = 0; i < _contacts.Count; i++) if (!_contacts[i].Ended) Move(_contacts[i], _contacts[i].Position);
    }

    /// <summary>Presses that are held at or below this path will be no clicks, and what is carried from there goes back.</summary>
    internal void Renew(string path)
    {
        var current = Current;
        foreach (var contact in _contacts.Where(contact => DoubleClick.IsWithin(contact.Path, path)))
        {
            contact.Path = null;
            if (contact.Carrier is DragItem) Up(contact, contact.Position, click: false);
        }
        Current = current;
    }

    /// <summary>Lets go of everything, without a click.</summary>
    internal void Release()
    {
        for (int i = 0; i < _contacts.Count; i++) if (_contacts[i].Down) Up(_contacts[i], _contacts[i].Position, click: false);
    }

    bool Silent => Pointer.IgnoreAll || Blocked?.Invoke() == true;

    void Move(Contact contact, Vector2 at)
    {
        contact.MoveTo(at);
        var before = contact.Over;
        contact.Over = _hit(at);
        Current = contact;
        bool silent = Silent;
        if (contact.Finger == 0) Hover(contact, silent || contact.Down && !ReferenceEquals(contact.Over, contact.Pressed) ? null : contact.Over);
        if (!silent && contact.Pressed is { } pressed)
        {
            if (contact.Dragged && !ReferenceEquals(before, contact.Over))
            {
                Tell(before, "OnDragOut", pressed);
                Tell(contact.Over, "OnDragOver", pressed);
            }
            if (contact.Before != at) Drag(contact);
        }
        Current = null;
    }

    // A button that is held stands out only while the pointer is on it.
    static void Hover(Contact contact, SceneObject? over)
    {
        var before = contact.Hovered;
        if (ReferenceEquals(before, over)) return;
        contact.Hovered = over;
        Tell(before, "OnHover", false);
        Tell(over, "OnHover", true);
    }

    void Drag(Contact contact)
    {
        var pressed = contact.Pressed!;
        if (!contact.Dragged)
        {
            var way = (contact.Position - contact.Start) * (Canvas.Height / (float)Screen.Height);
            if (way.Length() < DragThreshold) return;
            contact.Dragged = true;
            contact.Carrier = Upwards(pressed, c => c.Wants(contact, way));
            Tell(pressed, "OnDragStart");
            contact.Carrier?.DragStart(contact);
        }
        Tell(pressed, "OnDrag", pressed.Get<Widget>() is { } widget ? contact.DeltaIn(widget) : Vector2.Zero);
        if (contact.Carrier is Component { Destroyed: false }) contact.Carrier.Drag(contact);
    }

    void Down(Contact contact, Vector2 at)
    {
        Move(contact, at);
        if (Silent) return;
        Current = contact;
        var pressed = contact.Over;
        contact.Down = true;
        contact.Pressed = pressed;
        contact.Path = pressed?.Path;
        contact.IsEcho = Pointer.IsEcho;
        contact.Start = at;
        contact.Dragged = false;
        contact.Carrier = null;
        if (!contact.IsEcho) Touched?.Invoke(pressed);
        if (pressed != null)
        {
            Upwards(pressed, c => { c.Touched(contact); return false; });
            Press(contact, pressed, true);
        }
        Current = null;
    }

    void Up(Contact contact, Vector2 at, bool click)
    {
        Move(contact, at);
        if (!contact.Down) return;
        Current = contact;
        var (pressed, path, dragged, carrier) = (contact.Pressed, contact.Path, contact.Dragged, contact.Carrier);
        contact.Down = false;
        contact.Interrupted = !click;
        contact.Pressed = null;
        contact.Dragged = false;
        contact.Carrier = null;
        if (pressed != null)
        {
            Press(contact, pressed, false);
            if (dragged)
            {
                if (click && !ReferenceEquals(contact.Over, pressed)) Tell(contact.Over, "OnDrop", pressed);
                if (carrier is Component { Destroyed: false }) carrier.DragEnd(contact);
                Tell(pressed, "OnDragEnd");
            }
            else if (click && !contact.IsEcho && !Silent && ReferenceEquals(pressed, contact.Over) && pressed.Path == path) Click(pressed);
        }
        // The row under the finger may be gone; its list must still hear that it was let go.
        else if (carrier is Component { Destroyed: false }) carrier.DragEnd(contact);
        if (contact.Finger == 0) Hover(contact, Silent ? null : contact.Over);
        Current = null;
    }

    void Press(Contact contact, SceneObject on, bool down)
    {
        if (contact.IsEcho) return;
        Tell(on, "OnPress", down);
        Raise(Pressed, on, down);
    }

    internal void Click(SceneObject on)
    {
        // Two fingers that are lifted together mean one click: a window that closes for it still lies there until the frame ends.
        if (ReferenceEquals(on, _clicked)) return;
        _clicked = on;
        ClickFrame = Time.Frame;
        Tell(on, "OnClick");
        Raise(Clicked, on);
    }

    void Wheel(float steps, float across)
    {
        if (Silent || Mouse.Over is not { } over) return;
        Current = Mouse;
        Tell(over, "OnScroll", steps);
        Upwards(over, c => c.Wheel(steps, across));
        Current = null;
    }

    static void Tell(SceneObject? to, string message, params ReadOnlySpan<object?> what)
    {
        if (to != null) to.Send(message, what);
    }

    static void Raise(Action<SceneObject>? handlers, SceneObject o)
    {
        foreach (var handler in handlers?.GetInvocationList() ?? []) Guard.Run(() => ((Action<SceneObject>)handler)(o));
    }

    static void Raise(Action<SceneObject, bool>? handlers, SceneObject o, bool on)
    {
        foreach (var handler in handlers?.GetInvocationList() ?? []) Guard.Run(() => ((Action<SceneObject, bool>)handler)(o, on));
    }

    static ICarrier? Upwards(SceneObject? at, Func<ICarrier, bool> wants)
    {
        for (; at != null; at = at.Parent)
            for (int i = 0; i < at.Components.Count; i++)
                if (at.Components[i] is ICarrier carrier && at.Components[i].Running && wants(carrier)) return carrier;
        return null;
    }
}
