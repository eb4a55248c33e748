using Engine;

/// <summary>Tells the handler of a row or button which entry was pressed.</summary>
public class Index : Component
{
    public int value;
}
