using System.Text.Json;

namespace Engine;

/// <summary>
/// Small values that the game keeps by name on this machine. What is set reaches the disk within a second; <see cref="Flush"/>, a pause and
/// the end of the game wait for that.
/// </summary>
public static class Preferences
{
    static readonly Notebook Notes = new("preferences.json");
    static double _written;

    /// <summary>The value of this name; the fallback when there is none or it is of another kind.</summary>
    public static string Text(string name, string fallback = "") => Notes[name] as string ?? fallback;
    public static int Int(string name, int fallback = 0) => Notes[name] is double n && n == (int)n ? (int)n : fallback;
    public static float Float(string name, float fallback = 0) => Notes[name] is double n ? (float)n : fallback;
    /// <summary>64-bit numbers are kept as text, so that none loses its last digits.</summary>
    public static long Long(string name, long fallback = 0) => long.TryParse(Text(name), out long n) ? n : fallback;

    public static void Set(string name, string value) => Notes[name] = value;
    public static void Set(string name, int value) => Notes[name] = (double)value;
    public static void Set(string name, float value) => Notes[name] = (double)value;
    public static void Set(string name, long value) => Notes[name] = value.ToString();

    public static bool Has(string name) => Notes[name] != null;
    public static void Delete(string name) => Notes[name] = null;
    public static void DeleteAll(Predicate<string>? except = null) => Notes.Clear(except ?? (static _ => false));
    public static void Rename(Func<string, string> rename) => Notes.Rename(rename);
    public static void Flush() => Notes.Flush();

    /// <inheritdoc cref="Notebook.Load"/>
    public static void Load() => Notes.Load();

    internal static void Start() => World.On(Phase.Cleanup, static () =>
    {
        if (Time.RealNow - _written < 1) return;
        _written = Time.RealNow;
        Notes.Write();
    });

    internal static void Reset()
    {
        Notes.Forget();
        _written = 0;
    }
}

/// <summary>Texts and numbers by name in one file of the <see cref="Storage"/>.</summary>
sealed class Notebook(string file, Func<byte[], byte[]>? seal = null, Func<byte[], byte[]?>? open = null)
{
    Dictionary<string, object>? _values;
    volatile bool _changed;
    Task _writing = Task.CompletedTask;

    Dictionary<string, object> Values => _values ??= ReadIfFree();

    /// <summary>A string, a double, or null for nothing.</summary>
    public object? this[string name]
    {
        get => Values.GetValueOrDefault(name);
        set
        {
            if (Equals(Values.GetValueOrDefault(name), value)) return;
            if (value == null) Values.Remove(name);
            else Values[name] = value;
            _changed = true;
        }
    }

    public void Clear(Predicate<string> except)
    {
        foreach (string name in Values.Keys.Where(name => !except(name)).ToList()) this[name] = null;
    }

    public void Rename(Func<string, string> rename)
    {
        var old = Values;
        _values = [];
        foreach (var (name, value) in old) _values[rename(name)] = value;
        _changed = true;
    }

    /// <summary>Writes what has changed, and waits for it.</summary>
    public void Flush()
    {
        Write();
        _writing.Wait();
    }

    /// <summary>Writes what has changed in the background, one content after the other.</summary>
    public void Write()
    {
        if (_changed) WriteChanged();
    }

    // Apart from the question above, since its closure is made on entry.
    void WriteChanged()
    {
        _changed = false;
        using var text = new MemoryStream();
        using (var json = new Utf8JsonWriter(text, new() { Indented = true }))
        {
            json.WriteStartObject();
            foreach (var (name, value) in Values)
            {
                if (value is string s) json.WriteString(name, s);
                else if (double.IsFinite((double)value)) json.WriteNumber(name, (double)value);
            }
            json.WriteEndObject();
        }
        var data = text.ToArray();
        _writing = _writing.ContinueWith(_ => Save(data), TaskScheduler.Default);
    }

    void Save(byte[] text)
    {
        try { Storage.Save(file, seal == null ? text : seal(text)); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e, file);
            _changed = true;
        }
    }

    /// <summary>Reads the file now. Whoever goes on without one that another program holds would soon write over it.</summary>
    /// <exception cref="IOException">It is still held.</exception>
    /// <exception cref="UnauthorizedAccessException">It is another user's.</exception>
    public void Load() => _values = Read();

    Dictionary<string, object> ReadIfFree()
    {
        try { return Read(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e, file);
            return [];
        }
    }

    Dictionary<string, object> Read()
    {
        var values = new Dictionary<string, object>();
        try
        {
            if (Storage.Load(file) is not { } data || (open == null ? data : open(data)) is not { } text) return values;
            using var json = JsonDocument.Parse(text);
            foreach (var entry in json.RootElement.EnumerateObject())
                values[entry.Name] = entry.Value.ValueKind == JsonValueKind.Number ? entry.Value.GetDouble() : entry.Value.GetString() ?? "";
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException) { Log.Error(e, file); }
        return values;
    }

    /// <summary>Writes what has changed and reads anew at the next question.</summary>
    public void Forget()
    {
        Flush();
        _values = null;
    }
}
