using Engine;

/// <summary>The client of the clan chat.</summary>
public class FirebaseChat : Component
{
    /// <summary>Nothing is opened before a chat is joined.</summary>
    public void Initialize() { }
}
