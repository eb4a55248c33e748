namespace USER;

/// <summary>The player's maps as a whole.</summary>
public class MapState(string key) : ISaveable(key)
{
    public const int VERSION = 3;

    /// <summary>In version 1 the lobby of a further map was open from the start; version 2 left some closed that had been open.</summary>
    [Saved(Missing = 1)] public int version = VERSION;
    [Saved] public int start_map_id;
    [Saved] public List<MAPDATA> map_states = [];
    /// <summary>The instance indexes of the buildings that both maps share.</summary>
    [Saved] public List<long> shares = [];

    public class MAPDATA
    {
        [Saved] public int id;
        /// <summary>Until when a bought map is being prepared, in ticks of the server's clock.</summary>
        [Saved] public long time;
        [Saved] public bool opened;
    }

    /// <summary>Null when the map has a state already.</summary>
    public MAPDATA? AddMapState(int id) => Known(id) == null ? FindMapState(id) : null;

    /// <summary>Adds the state when there is none.</summary>
    public MAPDATA FindMapState(int id) => Known(id) ?? Append(map_states, new() { id = id, opened = id == 0 });
    public void RemoveMapState(int id) => Drop(map_states, state => state.id == id);

    public void Open(int id, bool save)
    {
        if (Known(id) is { } state)
        {
            state.opened = true;
            state.time = 0;
        }
        isChanged |= save;
    }

    public bool IsOpen(int id) => Known(id)?.opened ?? false;
    public int GetOpenCount() => map_states.Count(state => state.opened);

    public void AddShare(long index) => Include(shares, index);
    public bool HasShare(long index) => shares.Contains(index);

    // Asked in every frame, so it makes no closure.
    MAPDATA? Known(int id)
    {
        foreach (var state in map_states)
            if (state.id == id) return state;
        return null;
    }
}
