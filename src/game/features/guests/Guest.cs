using Engine;

namespace TOWN;

/// <summary>Brings guests into the town. None arrives yet.</summary>
public class Guest : Component
{
    public NPCGuest? Add(int id, int data, SceneObject? at) => null;
    public void Resume() { }
}
