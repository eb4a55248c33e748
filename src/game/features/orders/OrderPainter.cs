using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Fills the templates of layouts/lib/orders.xml. In the guest list, the names inside a slot end in its number.
/// </summary>
public static class OrderPainter
{
    public static readonly Vector3 OverSlot = new(0, 50, 0);

    /// <summary>The buffs that raise what an order pays.</summary>
    public class BUFF_MARK
    {
        public readonly UIBuffMark.CONFIG gold = new() { buff_ids = [73001] };
        public readonly UIBuffMark.CONFIG exp = new() { buff_ids = [73101] };
        public readonly UIBuffMark.CONFIG tip = new() { buff_ids = [73401] };
    }

    public static readonly BUFF_MARK Buffs = new();

    /// <summary>Whether such a buff is at work. The wheel and the day have weaker ones of the same kind.</summary>
    public static bool IsRaised(UIBuffMark.CONFIG mark) => Array.Exists(mark.buff_ids, static id => BuffHelper.Find(id) is { } buff
        && BuffHelper.GetBuffValue(USER.User.me, buff.target, buff.behaviour, SyncTimeControl.Instance.date_time_now) > 0);

    /// <summary>
    /// Shows as many slots as there are goods. Each takes its good's id as its name, by which its handlers know it.
    /// </summary>
    public static void Goods(IReadOnlyList<SceneObject> slots, List<Item> goods, Func<Item, Item?>? bonus = null)
    {
        foreach (var (i, slot) in slots.Index())
        {
            slot.Active = i < goods.Count;
            if (!slot.Active) continue;
            slot.Name = $"{goods[i].id}";
            Good(slot.GetWidgetHelper(), "", goods[i], bonus?.Invoke(goods[i]));
        }
    }

    public static void Good(UIWidgetHelper widgets, string suffix, Item good, Item? bonus)
    {
        int held = AssetHelper.GetCount(good.id);
        widgets.SetAtlasImage("img_icon" + suffix, AssetHelper.GetResource(good.id))
            .SetText("txt_count" + suffix, StringUtility.toPossibleCount3(held, good.count))
            .SetActive("img_complete" + suffix, held >= good.count)
            .SetActive("img_quick" + suffix, held < good.count)
            .SetActive("wdg_bonus" + suffix, bonus != null);
        if (bonus == null) return;
        bool raised = bonus.id.IsCurrency(KZMType.Clover) && IsRaised(Buffs.tip);
        widgets.SetAtlasImage("img_bonus_icon" + suffix, AssetHelper.GetResource(bonus.id))
            .SetText("txt_bonus_count" + suffix, Figures.Number(bonus.count))
            .SetActive("wdg_buff_mark" + suffix, raised);
    }

    /// <summary>Lets a button glow and pulse while it is worth pressing. Else it is grey, and tells what is missing.</summary>
    public static void Beckon(SceneObject button, bool on)
    {
        button.Get<Sprite>()!.Grey = !on;
        var holder = button.Parent!;
        holder.GetWidgetHelper().SetActive("wdg_light", on);
        holder.Get<TweenScale>()!.Enabled = on;
        if (!on) holder.Scale = Vector3.One;
    }

    /// <summary>The picture of a guest of either map.</summary>
    public static void Portrait(UIWidgetHelper widgets, int map, int guest)
    {
        if (GameDatabaseSearch.Guest(UserHelper.GetGuest(map).Find(guest)?.data ?? 0) is { } kind)
            widgets.SetAtlasImage("img_cha", kind.resource);
    }

    /// <summary>One of the day's rewards for watching.</summary>
    public static void Round(UIWidgetHelper widgets, string suffix, Item reward, int round, int current) => widgets
        .SetAtlasImage("img_item" + suffix, AssetHelper.GetResource(reward.id))
        .SetText("txt_round" + suffix, $"#{round + 1}")
        .SetText("txt_count" + suffix, Figures.Number(reward.count))
        .SetActive("wdg_complete" + suffix, round < current)
        .SetActive("wdg_check" + suffix, round == current);

    /// <summary>The rest of a refused guest's wait, and the price of ending it.</summary>
    public static void Wait(UIWidgetHelper widgets, long left) => widgets
        .SetText("txt_time", StringUtility.toTime(left))
        .SetText("txt_cash", TimeControl.Instance.toCash(left))
        .SetSlider("slider_wait", 1 - (float)left / NPCFSMStateKick.Duration);

    /// <summary>The good that a slot of <see cref="Goods"/> shows.</summary>
    public static Item? GoodOf(SceneObject slot, List<Item>? goods) =>
        goods?.Find(good => good.id == StringUtility.GetID(slot.Name));

    public static void TellWhereMade(SceneObject slot)
    {
        if (GameDatabaseSearch.Recipe(StringUtility.GetID(slot.Name)) is not { } recipe) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(recipe.name).AddLine().AddWhereRecipe(recipe.id)
            .End().Show(slot, OverSlot);
    }

    public static void TellName(SceneObject slot, int id) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(id)).End().Show(slot, OverSlot);
}
