using System.Globalization;
using System.Text;
using Engine;

/// <summary>
/// Short display texts. They are composed on one shared builder, so that counters and timers allocate nothing but their text:
/// every operation empties <see cref="builder"/> first and leaves its text there. A text composed on it by hand must therefore be
/// taken out with <see cref="toString"/> before another operation is called. For the game's thread only.
/// </summary>
public static partial class StringUtility
{
    public static readonly StringBuilder builder = new(1024);

    public static void clear() => builder.Clear();
    public static string toString() => builder.ToString();
    public static StringBuilder set(string value) => builder.Clear().Append(value);

    static readonly TextChain Shared = new(1024);
    static int _owner;

    /// <summary>
    /// A second buffer, emptied, for chains such as <c>i + "x" + 3</c>. Nothing in the chain may read it again: that would empty it
    /// halfway. It belongs to the thread that reads it first; others get one of their own.
    /// </summary>
    public static TextChain i
    {
        get
        {
            int me = Environment.CurrentManagedThreadId;
            return me == _owner || Interlocked.CompareExchange(ref _owner, me, 0) == 0 ? Shared.Clear() : new(64);
        }
    }

    /// <summary>The texts and numbers one after the other.</summary>
    public static string Complex(params ReadOnlySpan<object?> pieces)
    {
        clear();
        foreach (var piece in pieces) builder.Append($"{piece}");
        return toString();
    }

    public static string ComplexFormat(string format, params ReadOnlySpan<object?> arguments) =>
        builder.Clear().AppendFormat(null, format, arguments).ToString();

    /// <summary>Texts of the design tables write a line break as "@".</summary>
    public static string ReplaceAuto(string value) => value.Replace('@', '\n');

    public static bool Contains(string _value, string _find) => _value.Contains(_find, StringComparison.Ordinal);

    public static T CompareValue<T>(long arg1, long arg2, T grater, T less, T equal) => arg1 > arg2 ? grater : arg1 < arg2 ? less : equal;

    public static string GetDummy(int index) => ComplexFormat("Dummy{0:00}", index);

    /// <summary>The number by which animators know a state or parameter.</summary>
    public static int toHash(string value) => NameId.Of(value);

    public static int toInteger(string? value, int @default) => TryInteger(value, out int number) ? number : @default;
    public static int GetID(string? value) => toInteger(value, 0);
    public static long GetLongID(string? value) => long.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number) ? number : 0;

    /// <summary>The number at the end of an object's name: 12 for "btn_12".</summary>
    public static int GetIndex(string value) => TryInteger(value.AsSpan(value.LastIndexOf('_') + 1), out int number) ? number : 0;

    static bool TryInteger(ReadOnlySpan<char> text, out int number) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);

    /// <summary>"2.10.0" as 2010000, so that versions can be compared; 0 for a text of another shape.</summary>
    public static int toVersionCode(string value) =>
        value.Split('.') is [var major, var minor, var patch] ? Integer(major) * 1_000_000 + Integer(minor) * 1_000 + Integer(patch) : 0;

    internal static int Integer(string text) => int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);

    public static string IconFish(string resource) => Complex("icon_fish_", resource);
    public static string IconSushi(string resource) => IconFish(resource);
    public static string IconFishPoint(string resource, string post_fix = "") => Complex("icon_fish_point_", resource, post_fix);
    public static string IconNpc(string resource, bool mini) => Complex(mini ? "icon_minimap_cha_" : "icon_cha_", resource);
    public static string IconWeapon(string resource) => Complex("icon_item_", resource);
    public static string IconRecipe(string resource) => resource;
}
