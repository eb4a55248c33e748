using Engine;

namespace TOWN;

/// <summary>Runs the story. It has no step to play yet.</summary>
public class Chapter : Component
{
    public bool HasNext() => false;
}
