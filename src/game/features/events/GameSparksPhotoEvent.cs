/// <summary>The photo contests. None is held yet.</summary>
public class GameSparksPhotoEvent : GameSparksItem
{
    public TOWN.EventManager.EVENT? GetActivedEventForIndex(int index) => null;
    public bool HasEventJoinReward(int index, int event_id) => false;
}
