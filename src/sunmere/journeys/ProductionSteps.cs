using TOWN;

namespace Sunmere;

static class ProductionSteps
{
    /// <summary>The machine's clock, while the game runs.</summary>
    [Step("set the clock back _")]
    static void SetClockBack(TimeSpan by) => Journey.ShiftClock(-by);

    [Step("building _ is finished")]
    static void Finished(int id) => GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_COMPLETE, id, 1);

    static BuildingWorkProduct4 Workshop(int id) => SceneTown.Instance.FindBuildingWork<BuildingWorkProduct4>(id)!;

    [Step("light buff _")]
    static void Light(int id)
    {
        BuffHelper.Apply(USER.User.me, id, SyncTimeControl.Instance.date_time_now);
        GameEvent.onBuffUpdate.OnNext(BuffHelper.Find(id)!);
    }

    /// <summary>From the start of each job to its end, head first.</summary>
    [Step("expect jobs of _ seconds in _")]
    static void ExpectJobs(string seconds, int id)
    {
        string Lengths() => string.Join(' ', Workshop(id).list.Select(job => job.time - job.start_time));
        Journey.Until(() => Lengths() == seconds, () => $"they take {Lengths()}");
    }

    [Step("announce level _")]
    static void Announce(int level) => GameEvent.Publish(GameEvent.BEHAVIOUR.RANK_UP, level, 1);

    /// <summary>As a lesson does while it shows the popups.</summary>
    [Step("turn the lesson _")]
    static void Lesson(string state) => Chapter.PopupTutorialSetting(state == "on");

    // No hand is quick enough for this, but two fingers are.
    [Step("collect slot _ twice in one frame")]
    static void CollectTwice(int slot)
    {
        var popup = UIPopupRoot.Instance.Find(UIPopupFactory.Layout)!.Get<UIPopupFactory>()!;
        popup.OnCollect(popup.work.GetItem(slot)!);
        popup.OnCollect(popup.work.GetItem(slot)!);
    }
}
