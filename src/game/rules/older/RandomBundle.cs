using Engine;

/// <summary>
/// A stream of random numbers for each named chance, so that drawing one does not disturb another. Draws run from min to max - 1, and a check
/// succeeds when the draw is at most its value.
/// </summary>
public class RandomBundle
{
    static readonly RandomBundle _instance = new();

    readonly MersenneTwister critical = Seeded(), big_fish = Seeded(), sushi_drop = Seeded(), sushi_double = Seeded();
    readonly MersenneTwister material_drop = Seeded(), material_double = Seeded(), token_drop = Seeded(), clover_drop = Seeded();
    readonly MersenneTwister randoms = new((uint)TimeControl.Now);

    public static RandomBundle Instance => _instance;

    public int Get() => (int)(randoms.Next() >> 1);
    public int Get(int min, int max) => Draw(randoms, min, max);
    public bool Check(int value, int min, int max) => value >= Get(min, max);
    public bool CheckCritical(int value, int min, int max) => value >= Draw(critical, min, max);
    public bool CheckBigFish(int value, int min, int max) => value >= Draw(big_fish, min, max);
    public bool CheckSushiDrop(int value, int min, int max) => value >= Draw(sushi_drop, min, max);
    public bool CheckSushiDouble(int value, int min, int max) => value >= Draw(sushi_double, min, max);
    public bool CheckMaterialDouble(int value, int min, int max) => value >= Draw(material_double, min, max);
    public bool CheckTokenDrop(int value, int min, int max) => value >= Draw(token_drop, min, max);
    public bool CheckCloverDrop(int value, int min, int max) => value >= Draw(clover_drop, min, max);
    public int CheckMaterialDrop(int min, int max) => Draw(material_drop, min, max);

    static MersenneTwister Seeded() => new((uint)Dice.Range(0, int.MaxValue));

    static int Draw(MersenneTwister stream, int min, int max)
    {
        ArgumentOutOfRangeException.ThrowIfLessThanOrEqual(max, min);
        return min + Math.Abs((int)stream.Next() % (max - min));
    }
}
