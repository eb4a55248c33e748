using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

/// <summary>Counts a few kinds of game events since the game began, for the popup of game events.</summary>
public class GameSparksGameEvents : GameSparksItem
{
    public class DUMMY_DATA(GameEvent.BEHAVIOUR behaviour)
    {
        public readonly GameEvent.BEHAVIOUR behaviour = behaviour;
        public int count;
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
