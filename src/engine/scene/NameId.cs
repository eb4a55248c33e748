namespace Engine;

/// <summary>Numbers that stand for names, the same in every run and on every machine: animators know their states and parameters by them.</summary>
public static class NameId
{
    public static int Of(ReadOnlySpan<char> name)
    {
        uint hash = 2166136261;
        foreach (char letter in name) hash = (hash ^ letter) * 16777619;
        return (int)hash;
    }
}
