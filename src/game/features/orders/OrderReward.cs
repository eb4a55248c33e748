using Engine;
using USER;
using static BuildingUpgradeBuff;

namespace TOWN;

/// <summary>What an order pays. Every screen that shows or serves one asks here.</summary>
public readonly record struct OrderReward(int Gold, int Exp, int Bell)
{
    const float TipByLevel = .35f;
    const int FirstTip = 20;

    /// <summary>
    /// The goods' own worth, the player's level on each piece, their makers' upgrades on both, then the building's share.
    /// </summary>
    public static OrderReward Of(User user, IEnumerable<Item> goods, BuildingServiceData? service)
    {
        int level = UserHelper.GetRank(user);
        int gold = 0, exp = 0, bell = 0;
        foreach (var good in goods)
        {
            // Upgrades raise all that a line pays: two percent of what an orange itself teaches would be nothing.
            int coin = good.count * (AssetHelper.GetCoin(good.id) + level), learned = good.count * (AssetHelper.GetEXP(good.id) + level);
            gold += coin + Nearest(user.building_upgrade.GetBonusGoldFloat(good.id) * coin);
            exp += learned + Nearest(user.building_upgrade.GetBonusExpFloat(good.id) * learned);
            bell += good.count * AssetHelper.GetBell(good.id);
        }
        if (service == null) return new(gold, exp, bell);
        var (bonus_gold, bonus_exp) = ((float)service.bonus_gold, (float)service.bonus_exp);
        if (HasRoomService(user, service))
        {
            bonus_gold += user.deco_slots.GetBungalowGoldBuff();
            bonus_exp += user.deco_slots.GetBungalowExpBuff();
        }
        gold += Nearest(bonus_gold * .01f * gold);
        exp += Nearest(bonus_exp * .01f * exp);
        return new(gold, exp, bell);
    }

    /// <summary>What stands in the decoration slots makes the guests of the bungalows generous.</summary>
    static bool HasRoomService(User user, BuildingServiceData service) =>
        user.deco_slots.GetDecoCount() > 0 && BuildingModels.KindOf(service).Get<BuildingWorkServiceBungalow>() != null;

    public static OrderReward Of(GuestOrder order) => Of(User.me, order.Goods, order.Service);

    /// <summary>What a good adds to an order on this map, once however many pieces are wanted.</summary>
    public static Item? BonusOf(int good, int map) =>
        GameDatabaseSearch.Recipe(good)?.GetBonusReward(map) is { } bonus ? new(bonus.id, bonus.count) : null;

    public static IEnumerable<Item> BonusesOf(GuestOrder order) =>
        order.Goods.Select(good => BonusOf(good.id, order.Map)).OfType<Item>();

    /// <summary>With the bonuses that are gold or experience.</summary>
    public OrderReward WithBonuses(GuestOrder order)
    {
        return this with { Gold = Gold + Sum(KZMType.Gold), Exp = Exp + Sum(KZMType.Exp) };

        int Sum(KZMType kind) => BonusesOf(order).Where(bonus => bonus.id == (int)kind).Sum(bonus => bonus.count);
    }

    public OrderReward WithBuffs() => this with { Gold = Buffed(Gold, GOLD_ADD), Exp = Buffed(Exp, EXP_ADD) };

    public static int Buffed(int value, BuildingUpgradeBuff kind)
    {
        long now = SyncTimeControl.Instance.date_time_now;
        return Nearest((1 + BuffHelper.GetBuffRateValue(User.me, BuffHelper.TARGET_GUEST, kind, now)) * value);
    }

    /// <summary>
    /// Draws the tip, 0 for none. The first order ever brings none and the second a large one, so that it is noticed.
    /// </summary>
    /// <param name="servedBefore">How many orders the player has served; null where that does not matter.</param>
    public static int DrawTip(BuildingServiceData? service, int level, int? servedBefore)
    {
        if (service?.order_bonus_reward is not [var chance, var least, var limit, ..]) return 0;
        int roll = Dice.Range(0, 100);
        int tip = Nearest(MathF.Pow(level, TipByLevel)) + Dice.Range(least, limit);
        if (HasRoomService(User.me, service)) tip += User.me.deco_slots.GetBungalowCloverBuff();
        return servedBefore switch
        {
            0 => 0,
            1 => FirstTip,
            _ => roll <= chance ? tip : 0,
        };
    }

    static int Nearest(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);
}
