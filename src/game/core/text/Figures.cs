/// <summary>How levels, lengths and numbers read, everywhere alike.</summary>
public static class Figures
{
    public static string Number(long value) => $"{value:N0}";

    public static string Count(long value) => "x" + Number(value);
    public static string Gain(long value) => "+" + Number(value);
    public static string Range(long fewest, long most) => fewest < most ? $"{Number(fewest)}-{Number(most)}" : Number(most);

    /// <summary>"Lv.5", for badges and cards. A sentence says "level 5".</summary>
    public static string Level(int level) => Localization.Format("unit.level", level);
    public static string Levels(int first, int last) => Localization.Format("unit.level", $"{first}-{last}");
    public static string HighestLevel => Localization.Format("unit.level", Localization.Get("218 MAX"));

    public static string UpdatedEvery(int hours) =>
        hours == 1 ? Localization.Get("ranking.hourly") : Localization.Format("66 Updated within {0} hours", hours);

    public static string Metres(float length) => Localization.Format("unit.metres", Number((long)MathF.Ceiling(length)));

    /// <summary>"60/60" also when more has been done than was asked for.</summary>
    public static string Progress(long value, long goal) => $"{Number(Math.Clamp(value, 0, goal))}/{Number(goal)}";
}
