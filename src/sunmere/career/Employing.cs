using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Staff for the resort: hired as soon as there is cash for somebody, and relieved of what each shift has earned.</summary>
static class Employing
{
    const int Level = 11, PlaceToPurse = 2;

    static USER.Staff Mine => USER.User.me.staff;

    static StaffSlotData? NextPlace => GameDatabase.Instance.staff_slot.Find(row => row.id == Mine.slot.Count + 1);

    static bool CanPay(CostData price) => AssetHelper.GetCount((int)price.type) >= price.count;

    /// <summary>Whoever earns most in an hour, of those that he can pay.</summary>
    static CrewData? Applicant => GameDatabase.Instance.crews.Where(crew => Mine.Find(crew.id) == null && CanPay(crew.buy))
        .MaxBy(crew => crew.reward[0].count / (float)crew.play_time);

    public static bool Earnings()
    {
        bool earned = false;
        foreach (var member in SceneTownStaff.Instance.list.ToList())
            if (member.agent.Get<NPCStaff>() is { reward.Value: true, widget: { } coin }) earned |= Try.Tap(coin);
        return earned;
    }

    public static bool Hire()
    {
        if (UserHelper.GetRank() < Level || Applicant is not { } crew || SceneTown.Instance.FindBuilding(BuildingIds.StaffHouse) is not { } house) return false;
        bool hasPlace = Mine.slot.Contains(0);
        // A further place must not cost all that he has.
        if (!hasPlace && !(NextPlace is { } place && CanPay(new(place.buy.type, place.buy.count * PlaceToPurse)))) return false;
        return Try.Tap(house) && (hasPlace || Try.Tap("wdg_add")) && Try.Tap("wdg_empty")
            && Find($"town_staff/{crew.id}") && Try.Tap("btn_hire");
    }

    /// <summary>The list has no cards for those out of sight. The last of them are those who earn most.</summary>
    static bool Find(string card)
    {
        if (Try.Tap(card)) return true;
        Hand.Move(Screen.Size / 2);
        Journey.Hurry(1, () =>
        {
            Step.Play("wheel -20");
            Journey.Seconds(1);
        });
        return Try.Tap(card);
    }
}
