/// <summary>Reads what the digits of an asset id say.</summary>
public static class IDHelper
{
    public static int GetType(int id) => id % 1_000_000 / 10_000;
    public static bool TypeIs(int id, KZMType type) => GetType(id) == (int)type;
}
