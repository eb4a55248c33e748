namespace TOWN;

/// <summary>What the town asks of the story.</summary>
public class Chapter : Engine.Component
{
    /// <summary>The stage that runs.</summary>
    public static int tutorial_id;
    /// <summary>While either is set, nothing in the town answers a tap.</summary>
    public static bool IsBlocking, IsWidgetLock;

    public bool HasNext() => false;
}
