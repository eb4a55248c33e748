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

    public static string Refusal(int level) => Localization.Format("220 Opens at level {0}.", level).Trim();
}

public static class ShopLocks
{
    public static int LevelOf(this ShopLock[] locks, SceneObject entry) =>
        Array.Find(locks, one => one.item == entry)?.level ?? 0;

    /// <summary>What a tap on a locked entry is answered with; null for an open one.</summary>
    public static string? RefusalOf(this ShopLock[] locks, SceneObject entry) =>
        Array.Find(locks, one => one.item == entry) is { IsLocked: true } shut ? ShopLock.Refusal(shut.level) : null;
}
