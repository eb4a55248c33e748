using Engine;

public static partial class StringUtility
{
    /// <summary>"1 234 567"; nothing below 0 is shown.</summary>
    public static string toStringWithComma(long value)
    {
        clear();
        if (value < 1) builder.Append('0');
        else builder.Append($"{value:#,#}").Replace(',', ' ');
        return toString();
    }

    public static string toStringShortKMB(long value) => value switch
    {
        < 100_000 => toStringWithComma(value),
        < 1_000_000 => i + value / 1_000 + "k",
        < 1_000_000_000 => i + value / 1_000_000 + "m",
        _ => i + value / 1_000_000_000 + "b",
    };

    /// <summary>A number of likes with at most one decimal: "1.5K", "2M".</summary>
    public static string toLike(long count)
    {
        if (count < 1_000) return i + count;
        var (unit, sign) = count < 1_000_000 ? (1_000, 'K') : (1_000_000, 'M');
        long tenths = count % unit / (unit / 10);
        return tenths > 0 ? i + count / unit + '.' + tenths + sign : i + count / unit + sign;
    }

    // The signs that stand for currencies in texts.
    public static string toCoin(long value) => Amount('&', value);
    public static string toCash(long value) => Amount('$', value);
    public static string toStamina(long value) => Amount('#', value);
    public static string toStaminaFree() => Complex("# INF");
    public static string toHeart(long value) => Amount('~', value);
    public static string toClover(long value) => Amount('*', value);
    public static string toBadge(long value) => Amount('+', value);
    public static string toEXP(long value) => Amount('@', value);

    static string Amount(char sign, long value) => builder.Clear().Append($"{sign} {value:N0}").ToString();

    public static string toCost(KZMType type, long value) => type switch
    {
        KZMType.BlueStone => toCash(value),
        KZMType.Gold => toCoin(value),
        KZMType.Heart => toHeart(value),
        _ => "",
    };

    /// <summary>What a piece of gear adds: "Health +3, Power +1".</summary>
    public static string toWeapon(int health, int weight, int power)
    {
        (string Key, int Value)[] stats = [("GLOBAL_STAT_HEALTH", health), ("GLOBAL_STAT_WEIGHT", weight), ("GLOBAL_STAT_POWER", power)];
        return Complex(string.Join(", ", stats.Where(stat => stat.Value > 0).Select(stat => $"{Texts.Get(stat.Key)} +{stat.Value}")));
    }
}
