using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the HUD and the shop.</summary>
static class HudSteps
{
    /// <summary>As a gain in the middle of the town: with its flight, unlike "give".</summary>
    [Step("earn _ of _")]
    static void Earn(int count, int id) => GameEvent.Obtain(id, count, new(UITools.Half, 0));

    /// <summary>As a building that has been finished gives it.</summary>
    [Step("earn _ style")]
    static void EarnStyle(int points) => GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_EXP_OBTAIN, 0, points, new(UITools.Half, 0));

    /// <summary>As the story does.</summary>
    [Step("unlock widget _")]
    static void UnlockWidget(int id)
    {
        USER.User.me.widget.Add(id);
        GameEvent.Publish(GameEvent.BEHAVIOUR.CENTER_WIDGET_ACTIVE);
    }

    [Step("expect the town's points to count each building once")]
    static void TownPoints() => Journey.Until(() => UserHelper.GetTownExp() == SceneTown.Instance.GetBuildingScore(),
        () => $"the record has {UserHelper.GetTownExp()}, the buildings give {SceneTown.Instance.GetBuildingScore()}");

    [Step("expect a photo of the player")]
    static void Photo() => Journey.Until(
        () => UserHelper.GetPhoto() != null && TexturePool.Instance.Contains("empty_face"), () => "there is none");

    [Step("expect the counters to show the record")]
    static void Counters() => Journey.Until(() => WrongCounter == null, () => WrongCounter!);

    /// <summary>While gains fly, too.</summary>
    [Step("expect the counters to go on showing the record")]
    static void SteadyCounters()
    {
        for (int look = 0; look < 20; look++)
        {
            if (WrongCounter is { } wrong) throw new Refusal(wrong);
            Journey.Seconds(.2);
        }
    }

    static string? WrongCounter => new[] { KZMType.Gold, KZMType.BlueStone, KZMType.Clover, KZMType.Heart }
        .Where(currency => SceneTownCurrency.Instance.Counter(currency)!.Value != AssetHelper.GetCount((int)currency))
        .Select(currency => $"{currency} shows {SceneTownCurrency.Instance.Counter(currency)!.Value}").FirstOrDefault();

    [Step("expect the first card _")]
    static void FirstCard(string name)
    {
        Journey.Until(() => Wording.Fits(First() ?? "", name), () => $"it is {First()}");

        static string? First() => World.FindAny<UIPopupShopBuildingShop>()!.current_panel.GetDatas().FirstOrDefault()?.Data.name;
    }

    /// <summary>The way that a mission takes into the shop.</summary>
    [Step("be shown _ in the shop")]
    static void ShowInShop(int id) => UIPopupShop.ShowCardOf(GameDatabaseSearch.Building(id) ?? throw new Refusal($"there is no building {id}"));

    /// <summary>Puts one of every building that has a shortcut into the town, off the grid.</summary>
    [Step("raise the feature buildings")]
    static void RaiseFeatures()
    {
        foreach (var shortcut in World.FindAny<UIWidgetQuickButtons>()!.Object.GetAllBelow<QUICK>(inactive: true))
            if (shortcut.id > 0 && SceneTown.Instance.FindBuilding(shortcut.id) == null) SceneTown.Instance.MakeBuilding(-1).Init(shortcut.id, true);
        GameEvent.onPageCenterOpen.OnNext(0);
    }

    /// <summary>Counts what the eye takes for a button of the HUD: as wide as it is high, in sight and within reach.</summary>
    [Step("expect at most _ round buttons")]
    static void RoundButtons(int most)
    {
        const float Roundest = 1.15f;
        var round = Sight.WithinReach.Where(widget => widget.Object.GetInParents<UIPageBase>() != null && widget is Sprite && widget.Get<Button>() != null
            && widget.Canvas!.PixelsOf(widget).Size is var size && size.X / size.Y is > 1 / Roundest and < Roundest).ToList();
        var names = string.Join(' ', round.Select(widget => widget.Name));
        if (round.Count == 0) throw new Refusal("there is no button at all");
        if (round.Count > most) throw new Refusal($"there are {round.Count}: {names}");
        Console.WriteLine($"{round.Count} round buttons: {names}");
    }
}
