using Engine;

namespace TOWN;

/// <summary>There is something new in a photo contest. Nothing is known of it before the hub has been opened.</summary>
[BadgeLeaf("game_event", "photo_event_0", 0)]
[BadgeLeaf("game_event", "photo_event_1", 1)]
public class PhotoEventBadge(string name, int data_container_id) : Badge(name)
{
    static GameSparksPhotoEvent Contests => Services.photo_event;

    GameSparksPhotoEvent.EVENT_DATA? event_data;
    int main_event_id;

    protected override int Count()
    {
        int value = GetSubNodeValue();
        if (value > 0 || Contests.GetActivedEventForIndex(data_container_id) is not { } contest) return value;
        main_event_id = contest.id;
        event_data = Contests.GetEventData(data_container_id, main_event_id);
        if (event_data == null) return value;
        return Math.Max(Math.Max(GetFirstOpenValue(), GetHasNewPhotoValue()), Math.Max(GetRefreshPhotoValue(), GetHaveRewardValue()));
    }

    public int GetFirstOpenValue() => Preferences.Int(UIGamePhotoEvent.SeenKey(data_container_id), -1) != main_event_id ? 1 : 0;
    public int GetHasNewPhotoValue() => event_data is { hasNew: true } ? 1 : 0;
    public int GetRefreshPhotoValue() => event_data is { load_data: not null } state && UIGamePhotoEvent.IsDue(state) ? 1 : 0;

    /// <summary>An entry would be paid, and the town has what it takes.</summary>
    public int GetHaveRewardValue() => GameSparksPhotoEvent.HasEventJoinReward(event_data, main_event_id)
        && BuildingHelper.GetTownEventScore(main_event_id) >= TownGlobalSetting.Instance.photo_event.min_score_for_join ? 1 : 0;
}
