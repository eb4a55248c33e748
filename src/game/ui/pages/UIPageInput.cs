namespace TOWN;

/// <summary>A page through which the player touches the town.</summary>
public class UIPageInput : UIPageBase
{
    /// <summary>What was under the pointer when the press began.</summary>
    public static Selectable? mouse_clicked_object;
}
