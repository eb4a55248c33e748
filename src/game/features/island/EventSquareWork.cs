using Engine;
using USER;

namespace TOWN;

/// <summary>
/// What stands on the event square. Its progress belongs to one run of its event: whoever was away from one to the next settles the old one
/// first.
/// </summary>
public abstract class EventSquareWork : BuildingWork
{
    /// <summary>The run of the progress: the epoch milliseconds of its beginning. 0 until it is known.</summary>
    [Runtime] public long run;

    /// <summary>The stage that comes next; null on the empty square.</summary>
    public abstract EventUpgradableBuildingData? Stage { get; }

    public override bool IsSerialize() => true;

    public override void Load()
    {
        base.Load();
        if (run != 0 || Stage is not { } stage || EventSquare.RunningEvent(stage) is not { } running) return;
        run = running.Run;
        Save(false);
    }

    public override void Save(IData stream) => stream.AddNumber(EventSquare.RunKey, run);
    public override void Load(IData stream) => run = stream.GetLong(EventSquare.RunKey) ?? 0;

    /// <summary>Its event is over: a tap settles it.</summary>
    public override bool HasCompletedWork() => Stage is { } stage && EventSquare.HasEnded(stage, run);

    public override void CompletedWork()
    {
        UIPopupRoot.Instance.Close("message_currency_system");      // nothing is left to pay for
        SceneTown.BuildingLandUnselect();       // a tap on its bubble has selected it
        UIPopupRoot.Instance.Open("town_event_reward");
    }
}
