namespace Common;

/// <summary>The name under which a player's picture is stored: his id, turned by some letters.</summary>
public static class ScreenShot
{
    const int Turn = 5;

    public static string NameOf(string? player) => Rotate(player, Turn);
    public static string OwnerOf(string? name) => Rotate(name, -Turn);

    static string Rotate(string? id, int left)
    {
        if (string.IsNullOrWhiteSpace(id)) return "";
        id = id.Trim().ToLowerInvariant();
        int cut = (left % id.Length + id.Length) % id.Length;
        return id[cut..] + id[..cut];
    }
}
