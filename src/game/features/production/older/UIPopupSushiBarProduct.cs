using Engine;

/// <summary>Tells a receiver, by the messages named here, of the objects with one tag that touch its sphere.</summary>
public class UIPopupSushiBarProduct : Component
{
    const int MostContacts = 16;

    public string tag = "Sushi";
    public float radius = .5f;
    /// <summary>A message's argument is this object and the one that touches.</summary>
    public SceneObject parameter = null!;
    public SceneObject receive = null!;
    public string enter = "", stay = "", exit = "";

    readonly Collider[] _found = new Collider[MostContacts];
    List<SceneObject> _touching = [];

    protected override void FixedUpdate()
    {
        int count = Physics.Touching(Object.WorldPosition, radius, _found);
        var before = _touching;
        _touching = [.. _found.Take(count).Select(other => other.Object)
            .Where(other => other != Object && other.Tag == tag)];
        foreach (var other in _touching) Relay(before.Contains(other) ? stay : enter, other);
        foreach (var other in before.Except(_touching)) Relay(exit, other);
    }

    void Relay(string message, SceneObject other)
    {
        if (message != "") receive.Send(message, (object)new[] { parameter, other });
    }
}
