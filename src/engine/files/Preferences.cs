using System.Globalization;

namespace Engine;

/// <summary>What the game remembers on this device between starts: texts and numbers by key, in a file that only its owner can read.</summary>
public static class Preferences
{
    static Dictionary<string, string>? _values;
    static string _file = System.IO.Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Sunmere", "preferences.txt");

    /// <summary>The file in use. Nothing is written where the name is empty, as in tests.</summary>
    public static string File
    {
        get => _file;
        set => (_file, _values) = (value, null);
    }

    static Dictionary<string, string> Values => _values ??= System.IO.File.Exists(_file)
        ? System.IO.File.ReadLines(_file).Select(line => line.Split('\t', 2)).Where(pair => pair.Length == 2).ToDictionary(pair => pair[0], pair => Uri.UnescapeDataString(pair[1]))
        : [];

    public static bool Has(string key) => Values.ContainsKey(key);
    public static string GetText(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);
    public static int GetInt(string key, int otherwise = 0) => int.TryParse(GetText(key), CultureInfo.InvariantCulture, out int value) ? value : otherwise;
    public static float GetFloat(string key, float otherwise = 0) => float.TryParse(GetText(key), CultureInfo.InvariantCulture, out float value) ? value : otherwise;

    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));
    public static void SetFloat(string key, float value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void SetText(string key, string value)
    {
        if (Values.TryGetValue(key, out var old) && old == value) return;
        Values[key] = value;
        Write();
    }

    public static void Delete(string key)
    {
        if (Values.Remove(key)) Write();
    }

    public static void DeleteAll()
    {
        Values.Clear();
        Write();
    }

    // Into a second file first, so that a crash leaves the old one whole.
    static void Write()
    {
        if (_file == "") return;
        var half = _file + ".new";
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(_file)!);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var writer = new StreamWriter(half, options))
            foreach (var (key, value) in Values) writer.WriteLine($"{key}\t{Uri.EscapeDataString(value)}");
        System.IO.File.Move(half, _file, overwrite: true);
    }
}
