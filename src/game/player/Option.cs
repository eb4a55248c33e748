namespace USER;

/// <summary>How the player wants the game to look, sound and report on this machine.</summary>
public partial class Option
{
    public static Option Instance { get; } = new();

    /// <summary>1 is the normal power mode, 0 the saving one.</summary>
    public int graphic_level { get; set; } = 1;
}
