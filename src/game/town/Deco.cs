namespace TOWN;

/// <summary>A decoration that stands in a fixed slot instead of on the grid. No map has such slots yet.</summary>
public class Deco : Selectable
{
    public long Index;
}
