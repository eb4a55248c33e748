using Engine;

/// <summary>The HUD's way into the building shop.</summary>
public class UIWidgetBuilding : Component
{
    /// <summary>The stored buildings that are marked as new.</summary>
    public static readonly List<int> AccentStorages = [];
}
