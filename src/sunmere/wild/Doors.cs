using System.Numerics;
using AzureClient;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Opens any popup by its name, with arguments such as the game gives it.</summary>
static class Doors
{
    const int Dialogue = 1600021, LastGuide = 12, CaveGuide = 10, Lesson = 10032;

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <summary>What a popup opens for, where a building of the town or nothing at all would not do.</summary>
    static readonly Dictionary<string, Func<Random, object?[]?>> Arguments = new()
    {
        ["event"] = _ => [Dialogue],
        ["event2"] = _ => [Dialogue],
        ["town_build_upgrade_list"] = chance => [chance.Next(3)],
        ["town_building_celebration"] = Building,
        ["town_building_preview"] = Building,
        ["town_content_preview"] = Building,
        ["town_guide"] = chance => [chance.Next(1, LastGuide + 1)],
        ["town_guide_popup"] = _ => [CaveGuide],
        ["town_journal"] = _ => [1],
        ["town_mission"] = Mission,
        ["town_mission_daily"] = Mission,
        ["town_mission_reward"] = FinishedMission,
        ["town_news_item_list_new"] = chance => [chance.Next(2)],
        ["town_next_styleup"] = chance => [chance.Next(2, 10)],
        ["town_product_manage"] = chance => [chance.Next(3)],
        ["town_rankup"] = Level,
        ["town_rankup_first"] = Level,
        ["town_recipe_unlock"] = chance => [Tables.recipes[chance.Next(Tables.recipes.Count)].id],
        ["town_resort_style_reward"] = _ => [Tables.deco_scores[1], Tables.deco_scores[2]],
        ["town_service_upgrade_view"] = Building,
        ["town_storage"] = chance => [chance.Next(3)],
        ["town_story_mission2"] = Mission,
        ["town_tutorial2"] = _ => [Lesson],
    };

    static readonly Dictionary<string, Func<Random, bool>> Ways = new()
    {
        ["capture_event"] = _ => Frame(),
        ["deco_mode"] = _ => Exchange(),
        ["lobby_customize"] = _ => LongPressLobby(),
        ["message_currency_system_with_shard"] = _ =>
            UIPopupMessageCurrencySystem.SetWithShard(Localization.Get("10"), null, Localization.Get("11"), new() { type = KZMType.Gold, count = 5 }, null) != null,
        ["product_reinstall"] = _ => TakeOut(),
        ["relocation"] = Outgrow,
        ["system_message"] = _ => Say(Localization.Get("39")),
        ["town_airport2"] = _ => OpenOlderAirport(),
        ["town_building_shard"] = _ => Combine(),
        ["town_event_facebook"] = _ => Notice(),
        ["town_item_upgrade"] = _ => Reform(),
        ["town_land_open"] = TapSign,
        ["town_movie"] = _ => Play("open town_movie"),
        ["town_package_hot_time"] = _ => OfferMissing(),
        ["town_purchase_complete_mail"] = _ => Reward(),
        ["town_tree"] = _ => OpenTree(),
    };

    /// <summary>What a popup is for, where its type alone would fit another building too.</summary>
    static readonly Dictionary<string, Type> Kinds = new()
    {
        ["store_alchemy"] = typeof(BuildingWorkAlchemy),
        ["store_pot"] = typeof(BuildingWorkMaoPot),
        ["town_alchemy"] = typeof(BuildingWorkAlchemy),
        ["town_alchemy_pot"] = typeof(BuildingWorkMaoPot),
    };

    /// <summary>These are filled before they open, as their samples do it.</summary>
    static readonly string[] Filled =
    [
        "message", "message_currency_system", "message_currency_system_with_adv", "message_system", "store_counter", "town_building_open",
        "town_buy_item_amount", "town_buy_product", "town_enchant", "town_field", "town_npc_order", "town_pass_reward",
        "town_popup_reward", "town_quicktime", "town_server_notice", "town_skill_info", "town_title_bar", "town_working",
    ];

    /// <summary>They are no use to a player: samplers of the interface, and a picture that code takes away again.</summary>
    public static readonly string[] Private = ["clan_marks", "kit_sampler", "town_loading_tip"];

    public static readonly string[] Pages =
    [
        "capture_event", "deco_mode", "lobby_customize", "older_hud", "product_reinstall", "relocation", "side_resort", "side_tabs", "view",
    ];

    static object?[] Building(Random chance) => [Tables.buildings[chance.Next(Tables.buildings.Count)].id];
    static object?[] Level(Random chance) => [chance.Next(2, 36)];
    static object?[]? Mission(Random chance) => USER.User.me.mission.list is [_, ..] held ? [held[chance.Next(held.Count)].id] : null;

    static object?[]? FinishedMission(Random chance)
    {
        if (Mission(chance) is not [int id]) return null;
        foreach (var (index, subject) in GameDatabaseSearch.Mission(id)!.subjects.Index())
            USER.User.me.mission.Value(id, index, Math.Max(subject.count, USER.User.me.mission.GetValue(id, index)));
        return [id];
    }

    /// <summary>It opens only as part of something that the player does in the town.</summary>
    public static bool IsDeed(string popup) => Ways.ContainsKey(popup) || Filled.Contains(popup);

    /// <summary>Whether it could be: some open only for a building that the town lacks.</summary>
    public static bool Open(SceneObject popup, Random chance)
    {
        if (Private.Contains(popup.Name)) return false;
        if (Ways.TryGetValue(popup.Name, out var way)) return way(chance);
        if (Pages.Contains(popup.Name)) UIPageManager.Instance.Open(popup.Name);
        else if (Filled.Contains(popup.Name)) Step.Play($"sample {popup.Name}");
        else if (!Arguments.TryGetValue(popup.Name, out var make)) return OpenFor(popup);
        else if (make(chance) is { } arguments) UIPopupRoot.Instance.Open(popup.Name, arguments);
        else return false;
        return true;
    }

    static bool OpenFor(SceneObject popup)
    {
        popup.Active = true;        // that builds it
        var forWhat = popup.Components.Where(component => component is UIPopupBase).SelectMany(component => component.GetType().GetMethods())
            .Where(method => method.Name == "Open" && method.GetParameters().Length < 2).Select(method => method.GetParameters().FirstOrDefault()?.ParameterType).ToList();
        popup.Active = false;
        if (forWhat.Find(type => type != null && type.IsAssignableTo(typeof(Component))) is { } kind)
        {
            if (InTown(Kinds.GetValueOrDefault(popup.Name, kind)) is not { } building) return false;
            UIPopupRoot.Instance.Open(popup.Name, building);
        }
        else if (forWhat.Contains(null)) UIPopupRoot.Instance.Open(popup.Name);
        else return false;
        return true;
    }

    /// <summary>Of those that stand ready, and that the player's level lets him use.</summary>
    static Component? InTown(Type type) => SceneTown.Instance.build.GetAllBelow<BuildingBase>()
        .Where(building => (building.data == null || building.data.level <= UserHelper.GetRank()) && USER.User.me.construct.Find(building.Index) == null)
        .SelectMany(building => building.Object.GetAllBelow<Component>()).FirstOrDefault(component => component.GetType().IsAssignableTo(type));

    static bool Reform()
    {
        if (Shelf.Normal.Buildings.FirstOrDefault(building => building.next > 0) is not { } stored) return false;
        UIPopupItemUpgrade.Open(Shelf.Normal, stored, () => { });
        return true;
    }

    static bool Say(string text)
    {
        UIPopupRoot.Activate<UIPopupMessage>("system_message")!.Open(text, null, false);
        return true;
    }

    static bool Reward()
    {
        UIPopupReward.Popup("town_purchase_complete_mail").Add((int)KZMType.Gold, 10).Open(false);
        return true;
    }

    static bool Combine()
    {
        var shard = Tables.building_shards.Find(one => one.count > 0)!;
        AssetHelper.AddCount(shard.id, shard.count);
        UIPopupRoot.Activate<UIPopupBuildingShard>("town_building_shard")!.SetData(shard).SetCompleteAction(null).Open();
        return true;
    }

    /// <summary>Of a parcel that is for sale.</summary>
    static bool TapSign(Random chance)
    {
        var parcels = World.FindAll<Land>().Where(land => land.IsUnlock(check_material: false)).ToList();
        if (parcels.Count == 0 || UIPopupRoot.Instance.IsOpen()) return false;
        var at = parcels[chance.Next(parcels.Count)].Object.WorldPosition;
        TownSteps.LookAt(new(at.X, at.Z));
        Hand.Tap(SceneTown.Instance.camera.Value.ToScreen(at).AsVector2());
        return true;
    }

    static bool Play(string line)
    {
        Step.Play(line);
        return true;
    }

    static bool Frame()
    {
        UIPageManager.Instance.Open("capture_event", new UIPageCaptureEvent.CAPTURE_DATA(1, 1, "wild", ""));
        return true;
    }

    static bool Exchange()
    {
        if (SceneTown.Instance.FindDecoIndex(1) is not { } slot || UserHelper.GetRank() < slot.rank) return false;
        slot.OpenPopup();
        return true;
    }

    static bool LongPressLobby()
    {
        if (SceneTown.Instance.FindBuildingWorkResort() is not { } lobby || UIPopupRoot.Instance.IsOpen()) return false;
        lobby.LongPress();
        return true;
    }

    /// <summary>Of the work center. While nothing is in there, a workshop goes in.</summary>
    static bool TakeOut()
    {
        var center = GameSparksContents.Instance.work_center;
        if (center.List.Count == 0)
        {
            if (center.Has_empty_slot && InTown(typeof(BuildingWorkProduct4)) is BuildingWork workshop) center.AddWork(workshop.building, null);
            return false;
        }
        GameSparksWorkCenter.OpenPopup(UIPopupProductManager.WorkshopTab);
        Journey.Seconds(.5);
        if (Sight.Reach(new("btn_reinstall", false)) == null) return false;
        Step.Play("tap btn_reinstall");
        return true;
    }

    static bool Outgrow(Random chance)
    {
        var all = SceneTown.Instance.build.GetAllBelow<BuildingWorkServiceBuilding>().Where(work => work.Next != null && work.building is Building).ToList();
        if (all.Count == 0 || UIPopupRoot.Instance.IsOpen()) return false;
        var grown = all[chance.Next(all.Count)];
        UIPageRelocation.Begin((Building)grown.building, grown.Next!.id, () => { });
        return true;
    }

    static bool Notice()
    {
        NetEventFirebaseRemoteConfig.facebook_notice = new AZRequestData().AddNumber("timestamp", 1).AddString("url", "https://example.org")
            .AddObject("image", new AZRequestData().AddString("default", "none.png"));
        UIPopupRoot.Instance.Open("town_event_facebook");
        return true;
    }

    static bool OfferMissing()
    {
        ActionHotTimeSale.RegisterEventData(Tables.materials[0].id);
        Journey.Seconds(.5);
        UIPopupRoot.Instance.Open("town_package_hot_time");
        return true;
    }

    static bool OpenTree()
    {
        if (InTown(typeof(BuildingWorkTree)) is not BuildingWorkTree tree) return false;
        tree.CompletedWork();       // it would not open for a full one
        UIPopupRoot.Instance.Open("town_tree", tree);
        return true;
    }

    /// <summary>The tables only have the airport that followed it, which plays the older one until the game is next started.</summary>
    static bool OpenOlderAirport()
    {
        if (InTown(typeof(BuildingWorkAirport)) == null)
        {
            if (InTown(typeof(BuildingWorkAirport2)) is not BuildingWork airport) return false;
            Step.Play($"let {airport.building.ID} be built as airport_ground");
        }
        UIPopupRoot.Instance.Open("town_airport2", InTown(typeof(BuildingWorkAirport)));
        return true;
    }
}
