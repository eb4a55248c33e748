using USER;
using static GameEvent.BEHAVIOUR;

public static class MissionHelper
{
    /// <summary>The value of a subject that is measured instead of counted. Only what the player's record says is measured so far.</summary>
    public static int Reference(MissionData.SUBJECT s) => s.behaviour switch
    {
        RANK => UserHelper.GetRank() >= s.target ? 1 : 0,
        STORAGE_UPGRADE => User.me.info.Barn >= s.target ? 1 : 0,
        TOWNRANK_UP => UserHelper.GetTownRank() >= s.target ? 1 : 0,
        GOODS_COUNT or NPC_BUY => AssetHelper.GetCount(s.target),
        _ => 0,
    };
}
