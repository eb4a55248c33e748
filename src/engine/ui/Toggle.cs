namespace Engine;

/// <summary>
/// A switch with two looks. Toggles of one group under the same parent switch each other off, and one of them stays on unless
/// <see cref="AllowNone"/> is set. Handlers hear of every change, also of those that code makes.
/// </summary>
public class Toggle : Component
{
    [Authored] bool _value;

    /// <summary>Shown while it is on, and while it is off.</summary>
    public SceneObject? On { get; set; }
    public SceneObject? Off { get; set; }

    /// <summary>0 for a toggle of its own.</summary>
    public int Group { get; set; }
    public bool AllowNone { get; set; }
    public Callbacks Change { get; set; } = new();

    public bool Value { get => _value; set => Set(value, notify: true); }

    public void Set(bool value, bool notify)
    {
        if (_value == value) return;
        _value = value;
        Show();
        if (value && Group != 0 && Object.Parent is { } parent)
            foreach (var other in parent.Children)
                if (other != Object && other.Get<Toggle>() is { _value: true } toggle && toggle.Group == Group) toggle.Set(false, notify);
        // Before it appears, this is only what it starts with.
        if (notify && Object.ActiveInTree) Change.Run();
    }

    void Show()
    {
        if (On != null) On.Active = _value;
        if (Off != null) Off.Active = !_value;
    }

    protected override void Awake() => Show();

    protected virtual void OnClick()
    {
        if (Enabled && (!_value || Group == 0 || AllowNone)) Value = !_value;
    }
}
