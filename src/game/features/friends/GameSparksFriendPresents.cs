/// <summary>Presents between friends. None can be sent yet.</summary>
public class GameSparksFriendPresents : GameSparksItem;
