using System.Globalization;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Small values that the game remembers on this machine: the language, how loud it is, who is logged in. Changes reach the disk within a
/// second, and when the game is left.
/// </summary>
public static class Preferences
{
    const string File = "preferences.json";

    static Dictionary<string, string>? _values;
    static bool _changed;
    static double _saved;

    static Dictionary<string, string> Values => _values ??= Read();

    static Dictionary<string, string> Read()
    {
        if (Storage.Read(File) is not { } text) return [];
        try { return JsonSerializer.Deserialize<Dictionary<string, string>>(text) ?? []; }
        catch (JsonException e)
        {
            Log.Error($"{File} is damaged and starts anew: {e.Message}");
            return [];
        }
    }

    public static bool Has(string name) => Values.ContainsKey(name);

    public static string GetText(string name, string otherwise = "") => Values.GetValueOrDefault(name, otherwise);
    public static int GetInt(string name, int otherwise = 0) => int.TryParse(GetText(name), CultureInfo.InvariantCulture, out int value) ? value : otherwise;
    public static float GetFloat(string name, float otherwise = 0) => float.TryParse(GetText(name), CultureInfo.InvariantCulture, out float value) ? value : otherwise;

    public static void SetInt(string name, int value) => SetText(name, value.ToString(CultureInfo.InvariantCulture));
    public static void SetFloat(string name, float value) => SetText(name, value.ToString(CultureInfo.InvariantCulture));
    public static void SetText(string name, string value)
    {
        Values[name] = value;
        _changed = true;
    }

    public static void Delete(string name) => _changed |= Values.Remove(name);
    public static void DeleteAll()
    {
        Values.Clear();
        _changed = true;
    }

    public static void Save()
    {
        if (!_changed) return;
        (_changed, _saved) = (false, Time.RealNow);
        Storage.Write(File, JsonSerializer.SerializeToUtf8Bytes(Values));
    }

    internal static void Start() => World.On(Phase.Cleanup, static () => { if (_changed && Time.RealNow - _saved >= 1) Save(); });

    /// <summary>As if the program had been left and started again.</summary>
    internal static void Reset()
    {
        Save();
        (_values, _changed, _saved) = (null, false, 0);
    }
}
