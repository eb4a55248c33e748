public static class DictionaryExtension
{
    /// <summary>Adds the pair unless the key is there already.</summary>
    public static void AddOnce<TKey, T>(this IDictionary<TKey, T> list, TKey key, T value) => list.TryAdd(key, value);
    public static void AddOrOverwrite<TKey, T>(this IDictionary<TKey, T> list, TKey key, T value) => list[key] = value;

    /// <summary>Like <see cref="AddOrOverwrite"/>, but the key counts as new: an observer sees it removed and added.</summary>
    public static void AddOrSet<TKey, T>(this IDictionary<TKey, T> list, TKey key, T value)
    {
        list.Remove(key);
        list.Add(key, value);
    }

    public static T GetValueOrDefault<TKey, T>(this IDictionary<TKey, T> list, TKey key, T @default) =>
        list.TryGetValue(key, out var value) ? value : @default;
}
