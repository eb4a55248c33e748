using Engine;
using USER;

namespace TOWN;

/// <summary>
/// A button of the hub. It is offered while its enabling rule holds and its disabling rule does not, and bears the mark of a badge.
/// </summary>
public partial class UIGamEventButton : UIPopupGameEvents.UIItem
{
    public enum ENABLE_TYPE { NONE = 0, TRIGGER = 1, BUILDING = 2, RANK = 3, REMOTE_EVENT = 4, ACTIVATOR = 100 }
    public enum DISABLE_TYPE { NONE = 0, EVENT_END = 1, DEACTIVATOR = 100 }

    const int GroupSize = BadgeAchievementGroup.Size, TriggerBits = 64;

    /// <summary>An achievement whose group names the button; without one it keeps the name of its layout.</summary>
    public int evnet_id_for_name;
    public ENABLE_TYPE enable_type = ENABLE_TYPE.TRIGGER;
    public int trigger, building_id, active_event_group_id, activator_id, activator_rank;
    public DISABLE_TYPE disable_type;
    /// <summary>An achievement of the group whose last reward ends the button, once the others are collected too.</summary>
    public int disable_mission_id;
    public int deactivator_id;
    public string badge_id = "";

    [Runtime] public AchievementData? last_mission;

    static List<AchievementData> Achievements => GameDatabase.Instance.achievements;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public override void Init()
    {
        base.Init();
        bool offered = !IsDeactive() && IsActive();
        if (offered && NamingAchievement is { } named) Widgets.SetText("txt_name", named.title).SetText("txt_name2", named.title);
        Object.Active = offered;
    }

    AchievementData? NamingAchievement => evnet_id_for_name == 0
        ? null : Achievements.Find(row => row.id / GroupSize == evnet_id_for_name / GroupSize);

    public virtual bool IsActive() => enable_type switch
    {
        ENABLE_TYPE.TRIGGER => (User.me.tutorial.trigger & 1L << trigger % TriggerBits) != 0,
        ENABLE_TYPE.BUILDING => Maps.Find(building_id) != null,
        ENABLE_TYPE.RANK => UserHelper.GetRank() >= activator_rank,
        ENABLE_TYPE.REMOTE_EVENT => EventManager.Instace.CheckRemoveEvent(active_event_group_id),
        ENABLE_TYPE.ACTIVATOR => button_activators.Find(rule => rule.GetID() == activator_id)?.IsActive() ?? false,
        _ => true,
    };

    public virtual bool IsDeactive() => disable_type switch
    {
        DISABLE_TYPE.EVENT_END => LastRewardIsTaken(),
        DISABLE_TYPE.DEACTIVATOR =>
            button_deactivators.Find(rule => rule.GetID() == deactivator_id)?.IsDective() ?? false,
        _ => false,
    };

    bool LastRewardIsTaken()
    {
        last_mission ??= Achievements.Where(row => row.id / GroupSize == disable_mission_id / GroupSize).MaxBy(row => row.id);
        return last_mission != null && User.me.achievement.Find(last_mission.id) is { reward: true }
            && EventMissionGroups.IsEmptied(last_mission.id / GroupSize);
    }

    public bool CheckBadge()
    {
        bool marked = badge_id != "" && BadgeBuilder.Check(badge_id);
        Widgets.SetActive("img_accent", marked);
        return marked;
    }
}
