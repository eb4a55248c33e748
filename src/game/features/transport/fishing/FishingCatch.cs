using Engine;
using USER;

namespace TOWN;

/// <summary>What a trip to a fishing ground takes and may bring. Chances are in ten thousand.</summary>
public static class FishingCatch
{
    public const int Certain = 10_000;
    /// <summary>The bait that doubles every catch but the last of its ground.</summary>
    public const int Shrimps = 34005;
    /// <summary>No more bait is taken once certainty has been passed so often.</summary>
    const int MostSaturations = 3;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public static FishingData? Ground(int point) => GameDatabase.Instance.fishing.Find(row => row.index == point);
    public static int Minutes(FishingData ground) => BuffHelper.ReduceTimeInFishing(User.me, ground.time, Now);

    /// <summary>The chance of the catch at this place of the ground's list, with bait and buffs.</summary>
    public static float Chance(FishingData ground, int place, IEnumerable<Item> bait) =>
        BuffHelper.BonusRateFishing(User.me, Now) + ground.items[place].rate
        + bait.Sum(item => Lure(ground, place, item));

    static int Lure(FishingData ground, int place, Item bait) =>
        bait.count * ground.extraRates.Find(rates => rates.id == bait.id)?.list.ElementAtOrDefault(place) ?? 0;

    public static bool IsDoubled(FishingData ground, int place, List<Item> bait) =>
        place < ground.items.Count - 1 && bait.Exists(item => item.id == Shrimps);

    /// <summary>
    /// Goes through the kinds of bait that work here and counts, after each, the catches that bait alone has made
    /// certain.
    /// </summary>
    /// <param name="offered">Every kind on offer, in its order, with the pieces that are chosen.</param>
    public static bool IsSaturated(FishingData ground, IEnumerable<Item> offered)
    {
        int[] lures = new int[ground.items.Count];
        int saturations = 0;
        foreach (var bait in offered.Where(bait => ground.extraRates.Exists(rates => rates.id == bait.id)))
        {
            for (int place = 0; place < lures.Length; place++) lures[place] += Lure(ground, place, bait);
            saturations += lures.Count(lure => lure >= Certain);
        }
        return saturations >= MostSaturations;
    }

    /// <summary>May be empty.</summary>
    public static List<Item> Roll(FishingData ground, List<Item> bait)
    {
        List<Item> caught = [];
        foreach (var (place, item) in ground.items.Index())
        {
            if (Chance(ground, place, bait) < Dice.Range(0, Certain)) continue;
            int factor = IsDoubled(ground, place, bait) ? 2 : 1;
            int count = OrderDraw.Between(item.count * factor, item.count_max * factor);
            caught.Add(new(AssetHelper.SelectID(UserHelper.GetRank(), item.id), count));
        }
        return caught;
    }

    /// <summary>Paints the template CatchGauge; its bar moves to the chance.</summary>
    public static UIWidgetHelper Paint(UIWidgetHelper gauge, int id, float chance, bool fromZero)
    {
        const float Seconds = .5f;
        var bar = gauge.SetAtlasImage("img_icon", AssetHelper.GetResource(id)).Get<Slider>("slider");
        bar.Object.KillTweens();
        if (fromZero) bar.Value = 0;
        Tweens.Sequence(bar.Object).Append(Tweens.Number(bar.Value, Math.Clamp(chance / Certain, 0, 1), Seconds, part =>
        {
            bar.Value = part;
            gauge.SetText("txt_value", $"{part * 100:N0}%");
        }));
        return gauge;
    }
}
