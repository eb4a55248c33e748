using USER;

// The conditions of the islanders' quests.
public partial class Subject
{
    /// <summary>1 when the player meets the condition as things stand.</summary>
    public static int CheckReference(Subject s) => s.refrence switch
    {
        "user_info" => UserHelper.GetRank() >= s.arg[0] && User.me.info.Exp >= s.arg[1],
        "auto_complete" or "building" => true,
        "ground" => UserHelper.GetLand().IsOpen(s.target),
        _ => false,
    } ? 1 : 0;

    /// <summary>By how much an event advances the condition.</summary>
    public static int CheckBehaviour(Subject s, string tag, int id, int count, int[] args)
    {
        bool enough = s.arg.Zip(args).All(pair => pair.First < 1 || pair.Second >= pair.First);
        return s.behaviour == tag && (s.target < 1 || id == s.target) && enough ? count : 0;
    }
}
