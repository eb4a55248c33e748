using Engine;

/// <summary>Turns and zooms a building's preview. So far there are only its speeds.</summary>
public class UIPick : Component
{
    public record Config(float rotate_speed_horizontal = 1, float rotate_speed_vertical = 2, float zoom_speed = .01f);

    public static Config global_config = new();
}
