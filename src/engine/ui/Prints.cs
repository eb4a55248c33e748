namespace Engine;

/// <summary>A picture on the pages of the atlas. X and Y: whole pixels from where it is put to its top left, y upwards.</summary>
readonly record struct Print(Region Region, int X = 0, int Y = 0);

/// <summary>
/// What of one kind has been drawn on the pages of the atlas. When they start anew, what is shown comes along without being drawn again.
/// </summary>
sealed class Prints<TKey> where TKey : notnull
{
    Dictionary<TKey, Print> _now = [], _before = [];
    int _generation;

    /// <summary>Whether any picture is on the pages.</summary>
    public bool Any
    {
        get
        {
            FollowPages();
            return _now.Count > 0;
        }
    }

    public bool TryGet(TKey key, out Print print)
    {
        FollowPages();
        if (_now.TryGetValue(key, out print)) return true;
        if (!_before.Remove(key, out var before) || !AtlasPages.TryTakeOver(before.Region, out var region)) return false;
        print = before with { Region = region };
        _now.Add(key, print);
        return true;
    }

    /// <summary>The largest of them, as a stand-in for one that is not there yet.</summary>
    public bool TryGetAny(out Print print)
    {
        FollowPages();
        print = default;
        var known = _now.Count > 0 ? _now : _before;
        return known.Count > 0 && TryGet(known.MaxBy(one => one.Value.Region.Width).Key, out print);
    }

    public void Add(TKey key, Print print) => _now[key] = print;

    void FollowPages()
    {
        if (_generation == AtlasPages.Generation) return;
        bool last = _generation == AtlasPages.Generation - 1;
        _generation = AtlasPages.Generation;
        (_now, _before) = (_before, _now);
        _now.Clear();
        if (!last) _before.Clear();
    }
}
