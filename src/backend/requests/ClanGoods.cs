namespace Backend;

/// <summary>Goods that a player asks his clan for. None can be asked for yet.</summary>
static class ClanGoods
{
    /// <summary>When the caller last asked; 0 for never.</summary>
    public static long LastRequestOf(Call call) => 0;

    /// <summary>The caller's own requests: {ts, id, get, assist, total}.</summary>
    public static IEnumerable<object> RequestsOf(Call call) => [];

    /// <summary>How often he has given since his last reward.</summary>
    public static int AssistCountOf(Call call) => 0;
}
