using System.Numerics;
using Engine;

public static partial class CommonUtility
{
    /// <summary>
    /// The index of an element that equals the key, else the complement (~) of the index where the key belongs. The list ascends in the
    /// order of the comparer, which is below 0 when the key comes before the element.
    /// </summary>
    public static int BinarySearch<T, TKey>(List<T> arr, TKey key, Func<TKey, T, int> onCompare)
    {
        int low = 0, high = arr.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2, order = onCompare(key, arr[middle]);
            if (order == 0) return middle;
            if (order > 0) low = middle + 1;
            else high = middle - 1;
        }
        return ~low;
    }

    /// <summary>A random element; there must be one.</summary>
    public static T RandomSelect<T>(IReadOnlyList<T> list) => list[Dice.Range(0, list.Count)];

    /// <summary>Whether every element of the first list has an equal one in the second.</summary>
    public static bool CompapreList<T>(IReadOnlyList<T> l, IReadOnlyList<T> r) where T : IComparable<T> =>
        l.All(one => r.Any(other => one.CompareTo(other) == 0));

    public static T[] CreateArray<T>(int count, T @default) => [.. Enumerable.Repeat(@default, count)];
    public static List<Item> GetItemList<T>(IReadOnlyList<T> list, Func<T, Item> func) => [.. list.Select(func)];

    /// <summary>A set of numbers as one word, bit n mod 64 for the number n.</summary>
    public static long Hash(IEnumerable<int> list) => list.Aggregate(0L, (mask, n) => mask | 1L << n);
    public static long Hash(IEnumerable<string> list) => Hash(list.Select(StringUtility.Integer));

    public static void AddEelementValueAt(int[] list, int index, int value)
    {
        if (index >= 0 && index < list.Length) list[index] += value;
    }

    public static bool CheckInRange<T>(T value, T min, T max) where T : INumber<T> => min <= value && value <= max;

    /// <summary>Turns a value that has left min to max by whole rounds back into it: 400 degrees are 40.</summary>
    public static float Round(float min, float max, float value)
    {
        while (value < min) value += max - min;
        while (value > max) value -= max - min;
        return value;
    }

    public static int LastStringCode(string? value) => string.IsNullOrEmpty(value) ? 0 : value[^1];
}

/// <summary>Short tests of numbers and asset ids.</summary>
public static class ParameterExtention
{
    public static T ToPositive<T>(this T num) where T : INumber<T> => num < T.Zero ? -num : num;

    public static bool Is(this int _num, KZMType _type) => IDHelper.TypeIs(_num, _type);
    public static bool IsCurrency(this int id, KZMType currency) => id == (int)currency;
    public static bool IsIDType(this int _num, KZMType _type) => IDHelper.GetType(_num) == (int)_type;
    public static bool Is(this KZMType _type, KZMType _targetType) => _type == _targetType;

    public static List<KeyValuePair<string, T>> Add<T>(this List<KeyValuePair<string, T>> _list, string _id, T _value)
    {
        _list.Add(new(_id, _value));
        return _list;
    }
}
