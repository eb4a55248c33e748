using Engine;

/// <summary>Preferences of the kinds that the store itself does not have.</summary>
public static class PlayerPrefsEx
{
    public static void SetLong(string key, long value) => Preferences.Set(key, value);
    public static long GetLong(string key, long @default = 0) => Preferences.Long(key, @default);

    public static void SetUInt(string key, uint value) => SetLong(key, value);
    public static uint GetUInt(string key, uint @default = 0) => (uint)GetLong(key, @default);

    public static void SetBool(string key, bool value) => Preferences.Set(key, value ? 1 : 0);
    public static bool GetBool(string key, bool @default = false) => Preferences.Int(key, @default ? 1 : 0) > 0;
}
