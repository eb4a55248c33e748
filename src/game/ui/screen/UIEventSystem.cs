using Engine;

/// <summary>Decides when the bubbles in the town rest.</summary>
public class UIEventSystem : Component
{
    /// <summary>They rest under the window's own widgets. The story clears this for steps in which a bubble must be tapped through its cover.</summary>
    public static bool IsOverUI = true;

    protected override void Awake()
    {
        IsOverUI = true;
        Pointer.Town.Blocked = static () => IsOverUI && (Pointer.Ui.IsOverAny || Pointer.Ui.ClickFrame == Time.Frame);
    }
}
