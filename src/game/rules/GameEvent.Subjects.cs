using R3;

public partial struct GameEvent
{
    /// <summary>The last change of a burst in the barn or in the second store, where the materials lie, once the burst is over.</summary>
    public static readonly Subject<GameEvent> onStorageUpdate = new();
    /// <summary>A buff was bought, won or switched off.</summary>
    public static readonly Subject<BuffData> onBuffUpdate = new();
    /// <summary>A buff has begun or run out; some do with the day.</summary>
    public static Observable<int> onBuffChange =>
        Receive(BEHAVIOUR.BUFF_ACTIVE, BEHAVIOUR.BUFF_DEACTIVE, BEHAVIOUR.BUFF_UPDATE).Select(_ => 0).Merge(DayCount.onTurn);
    /// <summary>Goods or a buff have come or gone, and with them what open windows tell of stock, time and pay.</summary>
    public static Observable<int> onTermsChange => onStorageUpdate.Select(_ => 0).Merge(onBuffChange);

    /// <summary>A town begins to load.</summary>
    public static readonly Subject<int> onLoadTown = new();
    /// <summary>The town exists, still behind the loading screen.</summary>
    public static readonly Subject<int> onLoadComplete = new();
    /// <summary>The town has had a moment to settle and can be played.</summary>
    public static readonly Subject<int> onPostLoadComplete = new();
    /// <summary>Follows <see cref="onPostLoadComplete"/> when the load was a move to the other map.</summary>
    public static readonly Subject<int> onMapMoveComplete = new();
    /// <summary>The loading screen is gone and the popups are closed.</summary>
    public static readonly Subject<int> onLoadFinish = new();

    public static readonly Subject<USER.Option> onOptionApply = new();
    public static readonly Subject<int> onReconnectComplete = new();
    /// <summary>What is shown of the player with this id may have changed.</summary>
    public static readonly Subject<string> onProfileManagerUpdate = new();
    /// <summary>The linked picture of the player with this id has been fetched.</summary>
    public static readonly Subject<string> onProfileDownloadCompleted = new();
    /// <summary>Whether the clan chat has unread lines, and how many.</summary>
    public static readonly Subject<bool> onClanChatBadge = new();
    public static readonly Subject<int> onClanChatBadgeCount = new();
    /// <summary>The HUD page of the player's own town.</summary>
    public static readonly Subject<int> onPageCenterOpen = new(), onPageCenterClose = new();
    public static readonly Subject<EVENT_POPUP> onOpenEventPopup = new();
}
