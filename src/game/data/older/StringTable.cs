using Engine;

/// <summary>Texts of the interface by number.</summary>
public static class StringTable
{
    public static string toString(int id) => Texts.Has($"{id}") ? Texts.Get($"{id}") : StringUtility.ComplexFormat("Not Find Table String : {0}", id);
    public static string toString(string key) => Texts.Get(key);

    static readonly string[] Jobs = ["OFFICER", "RIDER", "CHEF"], Catches = ["FISH", "JELLY", "CRAB"];
    static readonly string[] Grades = ["ROOKIE", "JUNIOR", "VETERAN", "ELITE", "MASTER"];

    public static string toType(int type) => Named("GLOBAL_JOB_", Jobs, type, "Type");
    public static string toFish(int type) => Named("GLOBAL_TYPE_", Catches, type, "Type");

    /// <summary>"Junior +3" for 203; the short form leaves the grade out.</summary>
    public static string toRare(int rare, bool @short)
    {
        string grade = @short ? "" : Named("GLOBAL_RARE_", Grades, rare > 0 ? rare / 100 : 0, "Rare", rare);
        return rare > 0 && rare % 100 > 0 ? $"{grade} +{rare % 100}".Trim() : grade;
    }

    static string Named(string prefix, string[] names, int number, string what, int? asked = null) =>
        names.ElementAtOrDefault(number - 1) is { } name ? Texts.Get(prefix + name) : $"Not Find {what} : {asked ?? number}";
}
