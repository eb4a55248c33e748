using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>What game code does with lists and arrays all the time. An absent list or an index outside gives the default, not an error.</summary>
public static class ListExtension
{
    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this IReadOnlyCollection<T>? list) => list == null || list.Count == 0;

    /// <summary>Empties the list and fills it with <paramref name="size"/> new elements.</summary>
    public static void Resize<T>(this List<T> list, int size, Func<T> func)
    {
        list.Clear();
        for (int n = 0; n < size; n++) list.Add(func());
    }

    public static void AddOnce<T>(this List<T> list, T item)
    {
        if (!list.Contains(item)) list.Add(item);
    }

    public static void AddOnceRange<T>(this List<T> list, IReadOnlyList<T> item)
    {
        for (int n = 0; n < item.Count; n++) list.AddOnce(item[n]);
    }

    public static T? FirstOrDefault<T>(this IReadOnlyList<T>? list) => list.Get(0);
    public static T? LastOrDefault<T>(this IReadOnlyList<T>? list) => list.Get((list?.Count ?? 0) - 1);

    /// <summary>The element at the nearest index that the list has; it must have one.</summary>
    public static T GetElementOrLast<T>(this IReadOnlyList<T> list, int index) => list[Math.Clamp(index, 0, list.Count - 1)];

    public static T? Get<T>(this IReadOnlyList<T>? _list, int _index) => _list.TryToGet(_index, out var item) ? item : default;
    public static T Get<T>(this IReadOnlyList<T>? _list, int _index, T _default) => _list.TryToGet(_index, out var item) ? item : _default;

    public static bool TryToGet<T>([NotNullWhen(true)] this IReadOnlyList<T>? _list, int _index, [MaybeNullWhen(false)] out T _item)
    {
        bool has = _list != null && _index >= 0 && _index < _list.Count;
        _item = has ? _list![_index] : default;
        return has;
    }

    public static bool TryToFind<T>(this List<T> _list, Predicate<T> _match, [NotNullWhen(true)] out T? _item) where T : class
    {
        _item = _list.Find(_match);
        return _item != null;
    }

    public static bool Set<T>(this IList<T>? _list, int _index, T _value)
    {
        if (_list == null || _index < 0 || _index >= _list.Count) return false;
        _list[_index] = _value;
        return true;
    }

    public static void Swap<T>(this IList<T> list, int a, int b) => (list[a], list[b]) = (list[b], list[a]);

    public static T? GetRandom<T>(this IReadOnlyList<T>? _list) => _list.GetRandom(0, _list?.Count ?? 0);

    /// <summary>A random element between two indexes, the second excluded.</summary>
    public static T? GetRandom<T>(this IReadOnlyList<T>? _list, int _from, int _to) =>
        _list.IsNullOrEmpty() ? default : _list[Dice.Range(_from, _to)];

    public static void Shuffle<T>(this IList<T> list) => list.Shuffle(list.Count);

    /// <summary>Exchanges each of the first elements, the last of them first, with any one of the whole list.</summary>
    public static void Shuffle<T>(this IList<T> list, int count)
    {
        // The very first, too: left out, it would stay where it is more than every third time, however long the list.
        for (int n = Math.Min(count, list.Count); n >= 1; n--) list.Swap(Dice.Range(0, list.Count), n - 1);
    }

    /// <summary>Sorts a part of the list, both ends included, by its scores, the highest first; the scores move along.</summary>
    public static void Sort<T>(this IList<T> _list, IList<int> _score, int _leftRange, int _rightRange)
    {
        if (_leftRange >= _rightRange) return;
        int pivot = _score[(_leftRange + _rightRange) / 2], b = _leftRange, c = _rightRange;
        while (b <= c)
        {
            while (_score[b] > pivot) b++;
            while (_score[c] < pivot) c--;
            if (b > c) break;
            _score.Swap(b, c);
            _list.Swap(b++, c--);
        }
        _list.Sort(_score, _leftRange, c);
        _list.Sort(_score, b, _rightRange);
    }
}

/// <summary>Searches of lists that may grow while they are walked, such as observable ones: the count is read anew at every step.</summary>
public static class ReactiveCollection
{
    public static bool Exists<T>(this IReadOnlyList<T> list, Predicate<T> match) => list.FindIndex(match) >= 0;

    public static T? Find<T>(this IReadOnlyList<T> list, Predicate<T> match) => list.Get(list.FindIndex(match));

    public static int FindIndex<T>(this IReadOnlyList<T> list, Predicate<T> match)
    {
        for (int n = 0; n < list.Count; n++) if (match(list[n])) return n;
        return -1;
    }

    public static void ForEach<T>(this IReadOnlyList<T> list, Action<T> action)
    {
        for (int n = 0; n < list.Count; n++) action(list[n]);
    }
}
