using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The shared dialogs as a player meets them.</summary>
static class DialogSamples
{
    const int Cash = (int)KZMType.BlueStone, Gold = (int)KZMType.Gold;

    /// <summary>Goods of the first workshop that makes several.</summary>
    static List<int> Goods => GameDatabase.Instance.building_products.Select(maker => maker.products).First(products => products.Count >= 3);

    static string Text(string key) => Localization.Get(key);

    [Sample("message_system")]
    static void Question() => UIPopupMessageSystem.Set(Text("698"), "visit", Text("465"), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL);

    [Sample("message_system:cost")]
    static void Notice() => UIPopupMessageSystem.Set(Text("16"), "", Text("17"), 0, cost: new() { type = KZMType.Gold, count = 1200 });

    [Sample("message")]
    static void Message() => UIPopupMessage.Set(Text("39"), okcancel: true);

    [Sample("message_currency_system")]
    static void Price() =>
        UIPopupMessageCurrencySystem.Set(Text("10"), "icon_buycheck_01", Text("11"), new() { type = KZMType.BlueStone, count = 12 }, null);

    [Sample("message_currency_system_with_adv")]
    static void Advert() =>
        UIPopupMessageCurrencySystem.SetWithAdv(Text("12"), "icon_shop", Text("13"), new() { type = KZMType.BlueStone }, null, null);

    [Sample("town_popup_reward")]
    static void Reward() => UIPopupReward.Popup().Add(Gold, 1500).Add(Cash, 5).Add(Goods[0], 3).AddBuffMark(Gold).Open(false);

    [Sample("town_popup_reward:many")]
    static void ManyRewards() =>
        UIPopupReward.Popup().AddList(GameDatabase.Instance.recipes.Take(11).Select(recipe => new Item(recipe.id, 2))).Open(true, true);

    [Sample("town_buy_product")]
    static void Missing()
    {
        AssetHelper.SetCount(Cash, 100);
        AssetHelper.SetCount(Goods[0], 2);
        UIPopupBuyProduct.Check([new(Goods[0], 5), new(Goods[1], 2), new(Goods[2], 1)], () => UIToast.Message(Text("368")));
    }

    [Sample("town_item_detail")]
    static void Detail()
    {
        USER.User.me.info.Rank = 8;
        UIPopupItemDetail.Show(new(Goods[0], 5), null);
    }

    [Sample("town_quicktime")]
    static void SpeedUp()
    {
        AssetHelper.SetCount(Cash, 100);
        var maker = GameDatabaseSearch.Maker(Goods[0])!;
        UIPopupQuickTime.Popup().Open(SyncTimeControl.Instance.AddMinute(135), _ => 12, () => UIToast.Message(Text("101")), maker.name, Text("11"),
            maker.resource);
    }

    [Sample("town_popup_tip")]
    static void Tip() => UIPopupRoot.Instance.Open("town_popup_tip");

    [Sample("Notification")]
    static void Notices()
    {
        UIPanelNotification.Instance.RegisterSuccess(AssetHelper.GetName(Goods[0]));
        UIToast.Message(Text("374"));
        UIGameToast.Instance.Begin();
        UIGameToast.Instance.Add(Gold, -250, UIPosition.Instance.build);
        UIGameToast.Instance.End();
    }

    [Sample("Notification:rank")]
    static void TownRank()
    {
        UIPanelNotification.Instance.RegisterSuccess(AssetHelper.GetName(Goods[0]));
        UIPanelNotification.Instance.RegisterTownRank2(1, GameDatabase.Instance.deco_scores[1].name, 20, 50, 200);
        UIPanelNotification.Instance.RegisterTownRank2(1, "", 50, 120, 200);
    }

    [Sample("Details")]
    static void RewardBubble()
    {
        UIWidgetToggleViewer.Instance.Open(UIPosition.Instance.build, default);
        UIWidgetToggleViewer.Instance.view_simple_reward([new(Gold, 1200), new(Goods[0], 3), new(GameDatabase.Instance.building_shards[0].id, 2)]);
    }

    [Sample("Tooltip")]
    static void Tooltip()
    {
        Input.Feed(new(InputKind.Down));
        UIWidgetToolTip.Instance.Begin().AddTitle(AssetHelper.GetName(Goods[0]), 4, false).AddDescription(Text("tip.text")).AddLine()
            .AddMakeTimeForEpoch(330, factory: false, buff: true).AddProductStorage(12).AddSource(["lemon", "milk"], [1, 4], [2, 1])
            .End().Show(UIPosition.Instance.barn, new(0, 60, 0));
    }

    [Sample("Tooltip:goods")]
    static void GoodsTooltip()
    {
        Input.Feed(new(InputKind.Down));
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(Goods[0]))
            .AddMakeTime(TimeSpan.TicksPerMinute).AddMakeGold(120).AddMakeGem(2).AddMakeCount(4).AddSaleTime(TimeSpan.TicksPerHour).AddSaleGold(300)
            .AddSushiStorage(7).AddGrade(3).AddCount(12).AddRequirePlayerLevel(9).AddRequireCrewLevel(2).End().Show(UIPosition.Instance.barn);
    }

    [Sample("Tooltip:dish")]
    static void DishTooltip()
    {
        Input.Feed(new(InputKind.Down));
        UIWidgetToolTip.Instance.Begin().AddDish(Goods[0]).AddEatingTime(TimeSpan.TicksPerMinute).AddRewardGold(40).AddRewardExp(6)
            .AddDemand(5).AddArea(2, 3).AddStatusValue(Text("tip.about"), 4).End().Show(UIPosition.Instance.barn);
    }
}
