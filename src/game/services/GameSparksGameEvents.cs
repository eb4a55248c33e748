using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

/// <summary>Counts a few kinds of game events for the popup of game events: those of the day, also over a restart.</summary>
public class GameSparksGameEvents : GameSparksItem
{
    public class DUMMY_DATA(GameEvent.BEHAVIOUR behaviour)
    {
        public readonly GameEvent.BEHAVIOUR behaviour = behaviour;

        readonly string _day = $"event_count_day_{(int)behaviour}", _count = $"event_count_{(int)behaviour}";

        public int count
        {
            get => Preferences.Long(_day) == DayCount.Day ? Preferences.Int(_count) : 0;
            set
            {
                Preferences.Set(_day, DayCount.Day);
                Preferences.Set(_count, value);
            }
        }
    }

    public readonly List<DUMMY_DATA> data_list = [new(MINE_BLOCK_BREAK), new(CRUISE_FILL), new(GOLD_USE)];

    public DUMMY_DATA? FindData(GameEvent.BEHAVIOUR behaviour) => data_list.Find(data => data.behaviour == behaviour);

    protected override void Start()
    {
        base.Start();
        foreach (var data in data_list)
            GameEvent.Receive(data.behaviour)
                .Subscribe(e => data.count = AssetHelper.Sum(data.count, e.count)).AddTo(this);
    }
}
