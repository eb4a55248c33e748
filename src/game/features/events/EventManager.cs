using Engine;

namespace TOWN;

/// <summary>The calendar of seasonal events. Nothing announces any yet, so it is empty.</summary>
public class EventManager
{
    public List<EVENT> list = [];
    public ANNIVERSARY_PACKAGE anniversary_package = new();
    /// <summary>Epoch milliseconds.</summary>
    public long anniversary_3rd_start;

    static EventManager() => World.Emptied += static () => Instace = new();
    public static EventManager Instace { get; private set; } = new();

    public bool CheckEvent(int id, long now, int rank) =>
        list.Find(one => one.id == id) is { } found && rank >= found.rank && found.begin <= now && now < found.end;

    /// <summary>When an event ends, in UTC; long ago for one that the calendar does not have.</summary>
    public void GetDate(int id, out DateTime date) => date = new(list.Find(one => one.id == id)?.end ?? 0);

    public void SetActive(long now, int rank) { }
    public bool CheckActive(int id) => false;
    public bool HasActiveEvent() => false;
    public List<int> GetImminentEndIds() => [];
    public int GetUpgradableEventId() => -1;

    /// <summary>Runs from a player level up, between two UTC ticks.</summary>
    public class EVENT
    {
        public int id, rank = 1;
        public long begin, end;
    }

    /// <summary>On sale from a player level up, between two epoch milliseconds.</summary>
    public class ANNIVERSARY_PACKAGE
    {
        public int rank = 1;
        public long begin, end;
        public List<int> ids = [];
    }
}
