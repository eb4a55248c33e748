using Engine;

/// <summary>Texts of the interface by number.</summary>
public static class StringTable
{
    public static string toString(int id) => Texts.Has($"{id}") ? Texts.Get($"{id}") : StringUtility.ComplexFormat("Not Find Table String : {0}", id);
    public static string toString(string key) => Texts.Get(key);
}
