using Engine;

namespace TOWN;

/// <summary>Keeps an entry or a tab of the shop shut until the story has unlocked a widget.</summary>
[Record]
public class ShopLock
{
    public SceneObject item = null!;
    /// <summary>The widget's id; 0 never locks.</summary>
    public int chapter;
    /// <summary>The level at which the player is told that it opens.</summary>
    public int level;

    public bool IsLocked => chapter > 0 && !USER.User.me.widget.Exists(chapter);

    /// <summary>The story may be behind the player's level.</summary>
    bool WaitsForStory => UserHelper.GetRank() >= level;

    /// <summary>What a tap on it is answered with while it is locked, and what stands beside the lock.</summary>
    public string Reason => WaitsForStory ? Localization.Get("476 Continue the story first.") : Refusal(level);
    public string Label => WaitsForStory ? "" : $"{level}";

    public static string Refusal(int level) => Localization.Format("220 Opens at level {0}.", level).Trim();
}

public static class ShopLocks
{
    public static string LabelOf(this ShopLock[] locks, SceneObject entry) =>
        Array.Find(locks, one => one.item == entry)?.Label ?? "";

    /// <summary>What a tap on a locked entry is answered with; null for an open one.</summary>
    public static string? RefusalOf(this ShopLock[] locks, SceneObject entry) =>
        Array.Find(locks, one => one.item == entry) is { IsLocked: true } shut ? shut.Reason : null;
}
