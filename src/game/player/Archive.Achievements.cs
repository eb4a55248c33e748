namespace USER;

// The player's achievements. The forms ending in Local change without recording.
public partial class Archive
{
    readonly List<int> achievement_dirty = [];

    static Achievement Achievements => User.me.achievement;

    public void AchievementUpdate(int id)
    {
        if (SendsElement(Achievements)) achievement_dirty.AddOnce(id);
    }

    public void AchievementReward(int id, bool value)
    {
        Achievements.Reward(id, value);
        AchievementUpdate(id);
    }

    public void AchievementValue(int id, int value)
    {
        if (Achievements.Find(id) is { } item) AchievementValue(item, value);
    }

    /// <param name="item">One that the player has.</param>
    public void AchievementValue(Achievement.ITEM item, int value)
    {
        Keep(item, value);
        AchievementUpdate(item.id);
    }

    /// <returns>The place of the achievement, negative when the player has none of that id.</returns>
    public int AchievementValueLocal(int id, int value)
    {
        int place = Achievements.data.FindIndex(item => item.id == id);
        if (place >= 0) Keep(Achievements.data[place], value);
        return place;
    }

    // The last grade of a line stops at its target.
    static void Keep(Achievement.ITEM item, int value)
    {
        if (item.GetData() is { type: AchievementData.TYPE_ACHIEVEMENT, subjects: [var goal, ..] }
            && value > goal.count && Achievement.Row(item.id + 1) == null)
            value = goal.count;
        item.value = value;
    }

    public void AchievementAdd(int id)
    {
        AchievementAddLocal(id);
        AchievementUpdate(id);
    }

    public bool AchievementAddLocal(int id)
    {
        if (Achievement.Row(id) is not { } row || Achievements.Find(id) != null) return false;
        Achievements.data.Add(new() { id = id, value = Measured(row), reward = false });
        return true;
    }

    public void AchievementRemove(int id)
    {
        AchievementRemoveLocal(id);
        AchievementUpdate(id);
    }

    public bool AchievementRemoveLocal(int id) => Achievements.data.RemoveAll(item => item.id == id) > 0;

    /// <summary>Moves a finished achievement on to its next grade.</summary>
    public void AchievementNext(int id)
    {
        if (Achievements.Find(id) is not { } item || item.GetData() is not { access_type: not 1 } done || Achievement.Row(id + 1) is not { } next)
            return;
        Achievements.Next(id);
        item.value = done.reset switch { 1 => 0, 2 => Measured(next), _ => item.value };
        AchievementUpdate(next.id);
        AchievementRemove(id);
    }

    public void DoAchievementUpdate()
    {
        if (achievement_dirty.Count == 0) return;
        var operations = achievement_dirty.ConvertAll(AchievementMakePacketData);
        long? hash = achievement_dirty is [var only] ? only : null;
        achievement_dirty.Clear();
        Send(Achievements, Form.KeyedOperation, operations, hash);
    }

    public IData AchievementMakePacket(bool use_list) => Head(Achievements, Form.KeyedOperation, use_list);

    /// <summary>With a copy of the record: the element's own takes another id when it moves on, maybe before the packet is sent.</summary>
    public IData AchievementMakePacketData(int id) => Achievements.Find(id) is { } item
        ? Operation(true, "data", $"{id}").AddData("Value", UserHelper.data_creator.AddInstanceFromBase(item.Base.BaseData))
        : Operation(false, "data", $"{id}");

    static int Measured(AchievementData row) => row.subjects is [var first, ..] ? TOWN.AchievementMeasure.Of(first) : 0;
}
