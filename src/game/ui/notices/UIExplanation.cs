using System.Numerics;
using Engine;

/// <summary>
/// On a bubble that a press brings to explain something: it stays while that is held, and after a short click long enough to be read, also slowly.
/// It goes sooner when the pointer leaves what it explains, when something else is pressed, or when a list is pulled away under it.
/// </summary>
public class UIExplanation : Component
{
    const float SlowReader = 2, Strays = 20;

    Contact? _by;
    SceneObject? _of;
    Vector3 _place;
    double _since, _until;

    /// <summary>The press that has brought it goes on.</summary>
    public bool Held { get; private set; }

    // It counts as part of the button that it stands out of, and would take the clicks on what lies under it.
    protected override void Awake() => Object.GetOrAdd<HitArea>().Enabled = false;

    protected override void OnEnable() => Begin(Pointer.Ui.Current ?? Pointer.Ui.Mouse);
    // With its window: it would come back with that.
    protected override void OnDisable() => Object.Active = false;

    void Begin(Contact by)
    {
        (_by, _of) = (by, by.Over);
        if (_of != null) _place = UITools.GetPosition(_of);
        (Held, _since) = (true, Time.Now);
    }

    protected override void LateUpdate()
    {
        if (Held && !Input.AnyHeld) (Held, _until) = (false, _since + SlowReader * Reading.Seconds(Object));
        else if (!Held && Input.AnyHeld && Pointer.Ui.Contacts.FirstOrDefault(IsOnIt) is { } again) Begin(again);
        if (HasMoved || !Held && (Input.AnyHeld || Time.Now >= _until || !IsPointedAt)) Object.Active = false;
    }

    bool HasMoved => _of != null && Vector3.Distance(UITools.GetPosition(_of), _place) > Strays;

    bool IsOnIt(Contact contact) => _of != null && ReferenceEquals(contact.Pressed, _of);

    bool IsPointedAt => _of != null
        && (_by!.Finger == 0 ? ReferenceEquals(Pointer.Hovered, _of) : _of.Get<Widget>() is { } widget && Pointer.Reaches(widget));
}
