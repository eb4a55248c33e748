using Engine;

namespace CustomUI;

/// <summary>A switch that shows and hides objects; its button calls <see cref="OnClicked"/>.</summary>
public class UIToggle : Component
{
    /// <summary>Which way a click may switch it.</summary>
    [Flags] public enum ACTION { NONE = 0, ENABLED = 2, DISABLED = 4, ALL = int.MaxValue }

    public bool startingValue = true;
    public ACTION action = ACTION.ALL;
    public SceneObject[] targets = [];
    public Callbacks onChange = new();

    bool? toggleValue;

    [Runtime] public bool Value { get => toggleValue ?? false; set => Set(value, notify: true); }

    public void Set(bool value, bool notify)
    {
        if (toggleValue == value) return;
        toggleValue = value;
        foreach (var target in targets) target.Active = value;
        if (notify) onChange.Run();
    }

    public bool IsAllowed(bool value) => action == ACTION.ALL || (action.HasFlag(ACTION.ENABLED) ? !value : action.HasFlag(ACTION.DISABLED) && value);

    public void OnClicked()
    {
        if (IsAllowed(Value)) Value = !Value;
    }

    protected override void Start()
    {
        if (toggleValue == null) Set(startingValue, notify: false);
    }
}
