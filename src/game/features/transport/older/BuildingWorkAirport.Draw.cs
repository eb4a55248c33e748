using Engine;
using USER;

namespace TOWN;

public partial class BuildingWorkAirport
{
    public void SelectRecipe(int index)
    {
        var slot = container[index];
        if (!SceneTown.owner || !slot.open) return;
        slot.Clear();
        if (OrderDraw.Lesson is { } lesson) Prescribe(slot, lesson);
        else if (OrderDraw.AirportRow is { } row) Draw(slot, row);
        else return;
        slot.state = STATE.REQUEST;
        slot.help = 1;
    }

    static ITEM Box(int id, int total) => new() { id = id, total = total };

    static void Prescribe(CONTAINER slot, TownTutorial.AIRPORT lesson)
    {
        slot.requests.AddRange(lesson.request.Select(item => Box(item.id, item.count)));
        slot.rewards.AddRange(lesson.reward.Take(lesson.request.Count).Select(item => Box(item.id, item.count)));
        slot.delivery = lesson.delivery;
        slot.close = lesson.close;
        User.me.tutorial.Airport++;
    }

    void Draw(CONTAINER slot, AirportData row)
    {
        // In a pattern each number is a good and its boxes. One of them gives way to one box of something recent.
        const int Recent = 0;
        List<int> pattern =
            [Recent, .. Tables.cargos.FindAll(cargo => cargo.player_rank <= Level).GetRandom()!.count.Skip(1)];
        pattern.Shuffle();
        var elsewhere = container.Where(other => other.state == STATE.REQUEST).SelectMany(other => other.requests)
            .ToList();
        int work = 0;
        foreach (int entry in pattern)
        {
            var known = OrderDraw.AirFreight(row, Level, recent: entry == Recent);
            known.RemoveAll(goods => slot.requests.Exists(box => box.id == goods.id));
            var unused = known.Where(goods => !elsewhere.Exists(box => box.id == goods.id));
            if ((OrderDraw.Pick(unused) ?? OrderDraw.Pick(known)) is not { } drawn) break;
            int pieces = OrderDraw.Pieces(OrderDraw.Between(row.status.min, row.status.max), drawn.status);
            int boxes = Math.Max(1, entry);
            slot.requests.AddRange(Enumerable.Range(0, boxes).Select(_ => Box(drawn.id, pieces)));
            work += drawn.make_time * pieces * boxes;
        }
        slot.rewards.AddRange(OrderDraw.Rewards(row, slot.requests.Count).Select(item => Box(item.id, item.count)));
        var settings = TownGlobalSetting.Instance.airport;
        slot.delivery = (int)MathF.Ceiling(settings.recipe_time_const * work);
        slot.close = Dice.Range(settings.reset_min, settings.reset_max);
    }
}
