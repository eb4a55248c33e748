using Engine;

/// <summary>The client of the clan chat.</summary>
public class FirebaseChat : Component
{
    /// <summary>Nothing is opened before a chat is joined.</summary>
    public void Initialize() { }

    /// <summary>What one player has said among the messages that are loaded: nothing, while no chat is joined.</summary>
    public static List<(string Text, long Time)> LinesOf(string player_id) => [];
}
