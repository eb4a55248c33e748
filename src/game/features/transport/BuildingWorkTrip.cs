using USER;

namespace TOWN;

/// <summary>
/// A building from which something leaves and comes back: it is locked until its story has been told.
/// </summary>
public abstract class BuildingWorkTrip : BuildingWork
{
    protected static long Now => SyncTimeControl.Instance.date_time_now;
    protected static GameDatabaseImpl Tables => GameDatabase.Instance;
    protected static int Level => UserHelper.GetRank();

    protected virtual bool IsIntroduced => true;

    protected static bool HasReached(int chapter, int step) =>
        User.me.chapter.Exists(chapter) && User.me.chapter.GetIndex(chapter) >= step;

    public override bool IsSerialize() => true;
    public override bool HasCompletedWork() => Level < building.data!.level || !IsIntroduced;

    public override void CompletedWork()
    {
        int opens = building.data!.level;
        if (Level < opens) UIToast.Message(StringUtility.ComplexFormat(Localization.Get("220 Opens at level {0}."), opens));
        else if (!IsIntroduced) UIToast.Message(Localization.Get("476 Continue the story first."));
    }

    protected void SelectBuilding() => SceneTown.Instance.BuildingSelect(building);
}
