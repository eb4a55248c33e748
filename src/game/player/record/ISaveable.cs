namespace USER;

/// <summary>
/// A part of a player's record, kept by the server under its key. What it stores are its fields marked <see cref="SavedAttribute"/>.
/// </summary>
public abstract class ISaveable(string key)
{
    public readonly string key = key;

    /// <summary>The whole part is still to be sent. Changes only ever set this; the change tracker clears it.</summary>
    public bool isChanged;

    /// <summary>The player to whom the server's copy belongs.</summary>
    public string _id = "";

    public string GetKey() => key;

    public virtual void Save(IData stream, IDataCreator creator) => SavedFields.Write(this, stream, creator);
    public virtual void Load(IData stream) => SavedFields.Read(this, stream);

    /// <summary>The part in its stored form.</summary>
    public IData ToData()
    {
        var stream = UserHelper.data_creator.AddInstance();
        Save(stream, UserHelper.data_creator);
        return stream;
    }

    public string Serialize() => ToData().toJSON();

    /// <summary>Takes over a copy made by <see cref="Serialize"/>; an empty text changes nothing.</summary>
    public virtual void Deserialize(string? json)
    {
        if (string.IsNullOrEmpty(json)) return;
        Load(UserHelper.data_creator.AddInstanceFromJSON(json));
        isChanged = false;
    }

    public void Deserialize(ISaveable? src) => Deserialize(src?.Serialize());

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isChanged = true;
    }

    /// <summary>A list that is too short, as one from an older record may be, is filled up with zeros.</summary>
    protected void Change<T>(List<T> list, int index, T value) where T : struct
    {
        while (list.Count <= index) list.Add(default);
        if (list[index].Equals(value)) return;
        list[index] = value;
        isChanged = true;
    }

    protected T Append<T>(List<T> list, T item)
    {
        list.Add(item);
        isChanged = true;
        return item;
    }

    protected void Include<T>(List<T> list, T item)
    {
        if (!list.Contains(item)) Append(list, item);
    }

    protected void Drop<T>(List<T> list, Predicate<T> match)
    {
        list.RemoveAll(match);
        isChanged = true;
    }
}
