using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Now and then something washes up on a free tile of the player's own town, until enough lies about.</summary>
public class SceneTownTrash : Component
{
    const int Category = 8;

    static TownGlobalSetting.TRASH Settings => TownGlobalSetting.Instance.trash;
    static IEnumerable<BuildingWorkObstacle> Obstacles =>
        SceneTownGroup.Instance.obstacle.GetComponent<ECS.BuildingWorkObstacle>().Select(one => one.work);

    protected override void Start()
    {
        if (!User.current.own) return;
        GameEvent.Receive(GameEvent.BEHAVIOUR.OBSTACLE_REMOVE).Subscribe(_ => ChangeState()).AddTo(this);
        StartRoutine(Litter());
    }

    IEnumerator Litter()
    {
        while (!SceneTown.done || UserHelper.GetRank() < Settings.rank) yield return null;
        while (true)
        {
            ChangeState();
            yield return (float)Settings.check_per_second;
            if (SceneTown.done && !SceneTown.Instance.EditMode && Obstacles.Count() < Settings.count) Spawn();
        }
    }

    static void Spawn()
    {
        var grid = SceneTown.Instance.grid;
        var pieces = GameDatabase.Instance.building_obstacles.FindAll(row => row.category == Category);
        int ground = pieces.Aggregate(0, (kinds, piece) => kinds | piece.area);
        var free = Enumerable.Range(0, grid.cell_col * grid.cell_row)
            .Where(index => grid.IsVacant(ground, 0, Category, 0, grid.GetCellXY(index))).ToList();
        // Floors are spared while there is room beside them. Missions ask for something to clear even where all is paved.
        if (free.FindAll(index => grid.GetBuilding(1, index) == null) is [_, ..] bare) free = bare;
        if (free.Count == 0) return;
        int place = free[Dice.Range(0, free.Count)], turn = Dice.Range(0, 4);
        var fitting = pieces.FindAll(piece =>
            grid.IsVacant(piece.area, 0, Category, 0, grid.GetCellXY(place), new Vector2(Math.Max(piece.x, piece.y))));
        if (fitting.Count == 0) return;
        var data = fitting[Dice.Range(0, fitting.Count)];
        // The record tells pieces of one kind apart by their instance numbers.
        var trash = SceneTown.Instance.MakeBuilding(Archive.Instance.TownAddInstanceID());
        trash.Load(data.id, trash.Index, place, turn);
        trash.Init(data.id, true);
        trash.Save();
        trash.Object.ScaleFrom(new(.2f), .5f).Eased(Ease.OutBack);
    }

    static void ChangeState()
    {
        var atSea = Obstacles.Select(work => ((KZMArea)work.building.data!.area).HasFlag(KZMArea.WATER)).ToList();
        TownState.Instance.SetValue(TownStateID.TRASH_HAS, atSea.Count > 0);
        TownState.Instance.SetValue(TownStateID.TRASH_HAS_ON_SEA, atSea.Contains(true));
        TownState.Instance.SetValue(TownStateID.TRASH_HAS_ON_LAND, atSea.Contains(false));
    }
}
