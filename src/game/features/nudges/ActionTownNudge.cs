using System.Collections;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// Now and then it gives a character of the story something to remind the player of, one thing at a time.
/// </summary>
public class ActionTownNudge : ActionBase
{
    public const string CoolTimesKey = "_nudge_cooltimes";

    const int SecondsPerMinute = 60;

    public static ActionTownNudge Instance { get; private set; } = null!;

    /// <summary>A character begins its line.</summary>
    public readonly Subject<int> onNudgeScript = new();
    /// <summary>The line is over, and the way is to be shown.</summary>
    public readonly Subject<NudgeData> onNudgeTutorialBegin = new();
    public readonly Subject<bool> onNudgeTutorialEnd = new();
    /// <summary>Something else needs the town: what is being shown ends at once.</summary>
    public readonly Subject<int> onNudgeStop = new();

    [Runtime] public List<NudgeNpc> npcs = [];
    [Runtime] public bool play = true, load_complete;
    [Runtime] public double check_time;
    /// <summary>For a row's id, the minute of play from which it may be chosen again.</summary>
    public readonly Dictionary<int, long> cool_times = [];
    public readonly List<NudgeData> doing = [];

    readonly List<NudgeData> nudge_buffer = [];
    int CHAPTER_ADVANCE;

    static long MinutesPlayed => User.me.play_time.value;

    protected override void Awake()
    {
        Instance = this;
        CHAPTER_ADVANCE = TownState.Instance.GetHandle(TownStateID.CHAPTER_ADVANCE);
        GameEvent.onPostLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => GatherCharacters()).AddTo(this);
    }

    protected override void Start()
    {
        SceneTownActions.Instance.Register(this);
        if (SceneTown.owner) GameEvent.onLoadComplete.Subscribe(_ => OnLoadComplete()).AddTo(this);
    }

    void OnLoadComplete()
    {
        GatherCharacters();
        Load();
        load_complete = true;
    }

    void GatherCharacters() =>
        npcs = [.. SceneTownNpc.Instance.npcs.Where(npc => npc != null)
            .Select(npc => npc.Get<NudgeNpc>()).OfType<NudgeNpc>()];

    public override void Resume() => play = true;

    public override void Stop()
    {
        play = false;
        doing.Clear();
        onNudgeStop.OnNext(0);
        npcs.ForEach(npc => npc.Stop());
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (!User.me.tutorial.nudge || !load_complete || !play || doing.Count > 0) return;
        if (TownState.Instance.GetValue(CHAPTER_ADVANCE) || check_time > Time.Now) return;
        check_time = Time.Now + GetIntervalTime(UserHelper.GetRank());
        CheckTown();
    }

    public void CheckTown()
    {
        if (doing.Count > 0) return;
        nudge_buffer.Clear();
        nudge_buffer.AddRange(GameDatabase.Instance.nudges.Where(IsDue));
        // Rows of one priority take turns by chance.
        nudge_buffer.Shuffle();
        if (nudge_buffer.MinBy(row => row.priority) is not { } chosen || FindNpc(chosen.npc) is not { } npc) return;
        doing.Add(chosen);
        npc.Active(chosen);
    }

    bool IsDue(NudgeData row) => row.rank.Bound(UserHelper.GetRank()) && row.maps.Contains(SceneTown.map_id)
        && IsNpcFree(row.npc) && MinutesPlayed >= cool_times.GetValueOrDefault(row.id) && HasTownState(row)
        && NudgeTutorial.HasWay(row);

    /// <summary>Seconds between two checks.</summary>
    public static int GetIntervalTime(int player_rank)
    {
        var pauses = GameDatabase.Instance.nudge_times;
        return pauses[Math.Clamp(player_rank - 1, 0, pauses.Count - 1)].time;
    }

    public static IEnumerator CheckIntervalTime()
    {
        yield return (float)GetIntervalTime(UserHelper.GetRank());
    }

    public bool IsNpcFree(int id) =>
        npcs.Find(npc => npc.component.ID == id && npc.component.IsNudge()) is { play: false };

    public NudgeNpc? FindNpc(int id) => npcs.Find(npc => npc.component.ID == id);

    public static bool HasTownState(NudgeData data) =>
        Array.TrueForAll(data.states, static state => TownState.Instance.GetValue(state.handle));

    /// <summary>The same reminder in other words rests as well.</summary>
    public void SetCoolTime(NudgeData data)
    {
        long rested = MinutesPlayed + data.time / SecondsPerMinute;
        cool_times[data.id] = rested;
        foreach (var other in GameDatabase.Instance.nudges.Where(row => IsSameReminder(row, data))) cool_times[other.id] = rested;
        Save();
    }

    static bool IsSameReminder(NudgeData one, NudgeData other) => one.tutorial.SequenceEqual(other.tutorial)
        && one.states.Select(state => state.handle).SequenceEqual(other.states.Select(state => state.handle));

    public void FinishDoing(NudgeData data) => doing.Remove(data);

    public void Save() =>
        Preferences.Set(CoolTimesKey, string.Join(',', cool_times.Select(row => $"[{row.Key},{row.Value}]")));

    /// <summary>Passes over what cannot be read.</summary>
    public void Load()
    {
        string stored = Preferences.Text(CoolTimesKey);
        if (stored == "") return;
        cool_times.Clear();
        foreach (string opened in stored.Split('[').Skip(1))
        {
            if (opened.Split(']') is not [var entry, _, ..] || entry.Split(',') is not [var row, var from, ..])
                continue;
            if (int.TryParse(row, out int id) && long.TryParse(from, out long minute)) cool_times[id] = minute;
        }
    }
}
