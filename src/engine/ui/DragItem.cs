using System.Numerics;

namespace Engine;

/// <summary>
/// An item that can be picked up and dropped on another widget. While it is carried it hangs over everything else and hides nothing
/// from the pointer; then it returns to its place.
/// </summary>
public class DragItem : Component, ICarrier
{
    SceneObject? _home;
    Vector3 _place;
    int _index;
    Contact? _held;
    float _time;

    public bool Interactable { get; set; } = true;
    /// <summary>Seconds that it must be held before it comes along; until then a drag belongs to the list below.</summary>
    public float Hold { get; set; } = 1;
    /// <summary>Where it hangs while it is carried; the canvas if none is given.</summary>
    public SceneObject? Carrier { get; set; }

    public bool Carried { get; private set; }

    /// <summary>The player carries an item about.</summary>
    public static bool AnyCarried => Pointer.Ui.Contacts.Any(static contact => contact.Carrier is DragItem { Carried: true, Running: true });

    void ICarrier.Touched(Contact contact) => (_held, _time) = (contact, 0);
    bool ICarrier.Wants(Contact contact, Vector2 way)
    {
        _held = null;
        return Interactable && Enabled && Hold <= 0;
    }

    protected internal override void Update()
    {
        if (_held == null || Hold <= 0 || Carried) return;
        if (!_held.Down || _held.Dragged || !Interactable)
        {
            _held = null;
            return;
        }
        _time += Time.Step;
        if (_time >= Hold) _held.Carry(this);
    }

    void ICarrier.DragStart(Contact contact)
    {
        _home = Object.Parent;
        _place = Object.Position;
        _index = Object.SiblingIndex;
        Carried = true;
        if (Get<HitArea>() is { } hitArea) hitArea.Enabled = false;
        Object.SetParent(Carrier ?? Object.TreeRoot?.Object, keepWorld: true);
        Widget.AddDepth(Object, 10000);
        OnDragDropStart();
        Move(contact);
    }

    void ICarrier.Drag(Contact contact) => Move(contact);

    void Move(Contact contact)
    {
        if (Object.Parent?.Get<Widget>() is { } below) OnDragDropMove(contact.In(below) - new Vector2(Object.Position.X, Object.Position.Y));
    }

    void ICarrier.DragEnd(Contact contact)
    {
        Carried = false;
        if (Get<HitArea>() is { } hitArea) hitArea.Enabled = true;
        Widget.AddDepth(Object, -10000);
        OnDragDropRelease(contact.Interrupted ? null : contact.Over);
        OnDragDropEnd();
    }

    /// <summary>It was picked up.</summary>
    protected virtual void OnDragDropStart() { }

    /// <summary>The pointer has moved by this many units; the item follows.</summary>
    protected virtual void OnDragDropMove(Vector2 by) => Object.Position += new Vector3(by, 0);

    /// <summary>It was let go over a widget, or over none. It returns to its place; an item that stays overrides this.</summary>
    protected virtual void OnDragDropRelease(SceneObject? surface)
    {
        if (_home == null) return;
        Object.SetParent(_home, keepWorld: true);
        Object.SiblingIndex = _index;
        TweenPosition.Begin(Object, .25f, _place, Ease.OutBack);
    }

    /// <summary>All is over.</summary>
    protected virtual void OnDragDropEnd() { }
}
