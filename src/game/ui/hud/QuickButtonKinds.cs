using Engine;

namespace TOWN;

/// <summary>A button of the strip. It is there while its building stands, does what a tap on that would, and marks finished work.</summary>
public class QUICK : Component
{
    /// <summary>What it is known by in the stored order.</summary>
    public int key;
    /// <summary>Its building.</summary>
    public int id;
    public SceneObject focus = null!, notice = null!;

    protected BuildingBase? building;

    /// <summary>Whether it has a place in this town.</summary>
    public virtual bool Find()
    {
        building = SceneTown.Instance.FindBuilding(id);
        if (building == null || building.data == null || building.construct != null) return false;
        if (building.goWork is BuildingWorkFeature && UserHelper.GetRank() < building.data.level) return false;
        Label(building.data);
        return true;
    }

    protected void Label(BuildingData data) => Object.GetWidgetHelper().SetAtlasImage("img_icon", data.resource).SetText("txt_label", data.name);

    public virtual bool NeedsPlayer() => building != null && building.HasCompletedWork();

    /// <summary>Twice a second, for marks that time alone changes.</summary>
    public virtual void Watch() => notice.Active = NeedsPlayer();

    public virtual void Act()
    {
        if (building == null) return;
        SceneTown.Instance.Focus(building);
        if (building.HasCompletedWork()) building.CompletedWork();
        else SceneTown.Instance.BuildingSelect(building);
    }

    public void SetTweenActive(bool on)
    {
        var wobble = Get<TweenRotation>()!;
        wobble.Enabled = on;
        if (on) (wobble.Duration, wobble.Factor) = (Dice.Range(.2f, .3f), Dice.Range(0, 1f));
        else Object.Angles = default;
    }
}

/// <summary>The way to the list of upgrades, marked while one can be made that the player has not looked at.</summary>
public class GUEST_ORDER : QUICK
{
    const string Popup = "town_build_upgrade_list";

    public int level = 7;

    public override bool Find() => UserHelper.GetRank() >= level && UIFeatureButton.Exists(Popup);
    public override void Watch() { }
    public override void Act() => UIPopupBuildingUpgrade.OpenAtNews();
    public override bool NeedsPlayer() => SceneTown.Instance != null && UIPopupBuildingUpgrade.HasNotice();
}

/// <summary>The board stands in one town, and lists the orders of both: it can be read from either.</summary>
public class GUEST_LIST : QUICK
{
    public override bool Find()
    {
        if (base.Find()) return true;
        if (Maps.Find(id) is not { IsBuilt: true, Data: var board } || UserHelper.GetRank() < board.level) return false;
        Label(board);
        return true;
    }

    public override void Act()
    {
        if (building != null) base.Act();
        else UIPopupGuestList.OpenAtNews();
    }

    public override bool NeedsPlayer() => BadgeBuilder.Check("quick_guest_list");
}

/// <summary>Marked while a reward waits, a box can be filled, or the plane is loaded.</summary>
public class AIRPORT : QUICK
{
    const int FullLoad = 3;

    public override bool NeedsPlayer() => building != null && building.goWork is BuildingWorkAirport2 work && work.state switch
    {
        BuildingWorkAirport2.STATE.REWARD or BuildingWorkAirport2.STATE.BONUS_REWARD => true,
        BuildingWorkAirport2.STATE.READY => Array.Exists(work.boxs, CanBeFilled) || work.boxs.Take(FullLoad).Count(IsFilled) == FullLoad,
        _ => false,
    };

    static bool IsFilled(BuildingWorkAirport2.BOX box) => box.open && box.recipe.count >= box.recipe.total;
    static bool CanBeFilled(BuildingWorkAirport2.BOX box) => box.open && !IsFilled(box) && AssetHelper.GetCount(box.recipe.id) >= box.recipe.total;
}

/// <summary>Marked while a boat is back.</summary>
public class FISHING : QUICK
{
    public override bool NeedsPlayer() =>
        building != null && building.goWork is BuildingWorkFishing port && port.HasCompletedBoat();
}

/// <summary>Shows the VIP in place of the helicopter while one is staying.</summary>
public class HELIPORT : QUICK
{
    const int FirstVipState = 11, LastVipState = 14;

    public SceneObject icon_heli = null!, icon_vip = null!;

    public override void Watch()
    {
        base.Watch();
        icon_vip.Active = building != null
            && USER.User.me.work.Get(building.Index)?.GetInt("state") is >= FirstVipState and <= LastVipState;
        icon_heli.Active = !icon_vip.Active;
    }

    public override void Act()
    {
        if (building == null) return;
        if (building.goWork is BuildingWorkHeliport port && port.vip_guest != null) port.npc_selected = true;
        SceneTown.Instance.Focus(building);
        SceneTown.Instance.BuildingSelect(building);
    }
}

/// <summary>A button with a small bar over it in place of a mark.</summary>
public abstract class QuickGauge : QUICK
{
    protected Slider gauge = null!;
    protected Label label = null!;

    public override bool Find()
    {
        gauge = Object.FindDeep("wdg_live")!.Get<Slider>()!;
        label = gauge.Object.Find("txt_value")!.Get<Label>()!;
        return base.Find();
    }

    public override bool NeedsPlayer() => false;
}

/// <summary>Shows the mine's fuel.</summary>
public class MINE : QuickGauge
{
    (int Fuel, int Most) _shown;

    public override void Watch()
    {
        if (building == null || building.goWork is not BuildingWorkMine mine || _shown == (mine.Fuel, mine.maxFuel)) return;
        _shown = (mine.Fuel, mine.maxFuel);
        gauge.Object.Active = true;
        gauge.Value = Math.Min(1, mine.Fuel / (float)mine.maxFuel);
        label.Text = $"{mine.Fuel}/{mine.maxFuel}";
    }
}

/// <summary>Counts down to the ship's departure; in the last hour it hops, in another colour.</summary>
public class CRUISE : QuickGauge
{
    /// <summary>Of the gauge and of its label.</summary>
    public Color[] normal_colors = [], Imminent_colors = [];
    public Tween tween = null!;

    public override void Watch()
    {
        long stay = GameDatabase.Instance.json_data.cruise.fill_time * TimeSpan.TicksPerMinute;
        long left = building != null && building.goWork is BuildingWorkCruise { state: BuildingWorkCruise.STATE.WAIT, time: > 0 } cruise
            ? cruise.time + stay - SyncTimeControl.Instance.date_time_now : 0;
        gauge.Object.Active = left > 0;
        if (left <= 0) return;
        gauge.Value = left / (float)stay;
        label.Text = StringUtility.toUtcTimeWatch(left / TimeSpan.TicksPerSecond);
        bool imminent = left < TimeSpan.TicksPerHour;
        var colors = imminent ? Imminent_colors : normal_colors;
        gauge.Bar!.Color = colors[0];
        label.Color = colors[1];
        if (tween.Enabled && !imminent) tween.Factor = 0;
        tween.Enabled = imminent;
    }
}
