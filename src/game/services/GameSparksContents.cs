using Engine;

/// <summary>The registry through which the online services are reached. A service that no scene has set answers as for a new player.</summary>
public class GameSparksContents : Component
{
    public GameSparksAuth auth = new();
    public GameSparksMarket market = new();
    public GameSparksAttendance attendance = new();
    public GameSparksPurchase purchase = new();
    public GameSparksRanking ranking = new();
    public GameSparksEvents events = new();
    public GameSparksPromotion promotion = new();
    public GameSparksWorkCenter work_center = new();
    public GameSparksItemBook item_book = new();
    public GameSparksPhotoEvent photo_event = new();
    public GameSparksBuildingShard building_shard = new();
    public GameSparksClans clans = new();
    public GameSparksFriends friends = new();

    static GameSparksContents() => World.Emptied += static () => Instance = new();
    public static GameSparksContents Instance { get; set; } = new();

    protected override void Awake() => Instance = this;
}
