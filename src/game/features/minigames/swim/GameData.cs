using System.Numerics;
using Engine;

namespace MiniGame.SideScrolling;

public enum State { NONE, READY, START, PLAY }
public enum OBJECT_VALUE_TYPE
{
    NONE, SCORE, OXYGEN, SAVE, FIGHT_TIME, OBTAIN_ITEM_COUNT, OBTAIN_OXYGEN_COUNT, FIGHT_COUNT,
}

/// <summary>One effect of touching something.</summary>
[Record]
public class ObjectValue
{
    public OBJECT_VALUE_TYPE type;
    public float value;
}

[Record]
public class ObjectInfo
{
    public SPAWN_OBJECT id;
    public List<ObjectValue> values = [];
}

/// <summary>The state of one run of the swim. Lengths are metres, times seconds.</summary>
public class GameData
{
    public Vector2 speed;
    public float oxygen, oxygen_max, distance;
    public float delta_time, play_time, fight_time, ignore_hit_time, oxygen_consum_reject_time;
    public bool is_clicked, is_fight, pause, end, is_started;
    public int point, save_guest_count;
    public readonly Dictionary<OBJECT_VALUE_TYPE, float> event_sum = [];
    public readonly Dictionary<SPAWN_OBJECT, int> object_collistion_count = [];
    public readonly List<MISSION> missions = [];

    public bool AllowOxygenConsum => oxygen_consum_reject_time <= 0;

    public void Reset()
    {
        speed = default;
        delta_time = fight_time = oxygen = oxygen_consum_reject_time = distance = ignore_hit_time = play_time = 0;
        is_clicked = is_fight = pause = end = is_started = false;
        point = save_guest_count = 0;
        event_sum.Clear();
        object_collistion_count.Clear();
        missions.Clear();
    }
}

/// <summary>Judges the missions of a run.</summary>
public static class SideScrollingMission
{
    /// <param name="last">The run is over: only now can it be said that something has stayed below its goal.</param>
    public static void Update(GameData data, bool last)
    {
        foreach (var mission in data.missions)
        {
            if (mission.isCompleted) continue;
            int value = Measure(data, mission);
            mission.isChanged = value != mission.score;
            mission.score = value;
            mission.isCompleted = mission.@operator switch
            {
                MISSION_OPERATOR.EQUAL => value == mission.goal,
                MISSION_OPERATOR.GREATER_THAN => value > mission.goal,
                MISSION_OPERATOR.GREATER_THAN_OR_EQUAL => value >= mission.goal,
                MISSION_OPERATOR.LESS_THAN_OR_EQUAL => last && value <= mission.goal,
                MISSION_OPERATOR.LESS_THAN => last && value < mission.goal,
                _ => false,
            };
        }
    }

    static int Measure(GameData data, MISSION mission) => mission.behavior switch
    {
        MISSION_BEHAVIOR.REACH_DISTANCE => (int)MathF.Round(data.distance),
        MISSION_BEHAVIOR.GET_SCORE => data.point,
        MISSION_BEHAVIOR.COLLISION_COUNT => data.object_collistion_count.GetValueOrDefault(mission.target),
        MISSION_BEHAVIOR.SURVIVE_TIME => (int)MathF.Round(data.play_time),
        _ => 0,
    };
}
