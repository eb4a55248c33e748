using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Hiring, renting and placing the staff: what the buttons of its three screens do.</summary>
public partial class StaffDesk : Component
{
    const long RentalTicks = 6 * TimeSpan.TicksPerHour;

    public SLOT slot_page = new();
    public SELECT select = new();
    public INFO info = new();
    /// <summary>What it says when all slots are owned, and when the next has no row.</summary>
    public string no_more_text = "", bad_row_text = "";
    /// <summary>What the game's log calls a hire.</summary>
    public string buy_event = "";

    /// <summary>The popup in whose name payments are logged.</summary>
    Component host = null!;

    static long Now => SyncTimeControl.Instance.date_time_now;
    static Staff Mine => User.me.staff;
    static List<StaffSlotData> SlotRows => GameDatabase.Instance.staff_slot;

    CrewData? Shown => GameDatabase.findCrew(info.select_id);

    public void Open(Component popup)
    {
        host = popup;
        info.Close();
        select.Close();
        slot_page.Open();
        slot_page.build(0);
    }

    public void Close()
    {
        slot_page.Close();
        select.Close();
        info.Close();
    }

    public void OnSlotPageNext() => slot_page.build(Math.Min(slot_page.current_page + 1, slot_page.max_page));
    public void OnSlotPagePrev() => slot_page.build(Math.Max(slot_page.current_page - 1, 0));

    /// <param name="face">What was clicked; its parent is the slot's cell.</param>
    public void OnSelect(SceneObject face)
    {
        int index = StringUtility.GetID(face.Parent!.Name);
        if (!slot_page.IsAbleSlot() || !Owns(index)) return;
        if (Mine.slot[index] < 1)
        {
            ShowList(index);
            return;
        }
        slot_page.select_slot = index;
        info.Open();
        info.Build(Mine.slot[index], isInList: false);
    }

    /// <summary>Leads to somebody whose earnings wait in the town.</summary>
    /// <param name="sign">What was clicked, on the card in the slot's cell.</param>
    public void OnReady(SceneObject sign)
    {
        int id = Mine.slot[StringUtility.GetID(sign.Parent!.Parent!.Name)];
        Object.GetInParents<UIPopupOfSelection>()!.OnClose();
        SceneTown.Instance.Focus(SceneTownStaff.Instance.Find(id));
    }

    public void OnAddSlot()
    {
        int owned = Mine.slot.Count;
        if (owned >= SlotRows.Count) Say(no_more_text);
        else if (SlotRows.Find(row => row.id == owned + 1) is not { } next) Say(bad_row_text);
        else if (IsFree(next.id) || Pay(next.buy, nameof(OnAddSlot), next.id))
        {
            Mine.AddSlot();
            slot_page.build(slot_page.current_page);
        }
    }

    public void OnStaffInfo(SceneObject cell)
    {
        info.Open();
        info.Build(StringUtility.GetID(cell.Name), isInList: true);
    }

    public void OnInfoBack()
    {
        if (!info.main.Active) return;
        slot_page.select_slot = -1;
        info.Close();
    }

    public void OnSelectBack() => ShowSlots();
    public void OnChange() => ShowList(slot_page.select_slot);

    public void OnBuy()
    {
        if (Shown is not { } crew || IsHired(crew)) return;
        if (!IsFree(crew.id) && !Pay(crew.buy, buy_event, crew.id)) return;
        Take(crew, rented: false);
        GameEvent.Publish(STAFF_BUY, crew.id, 1);
        Welcome(crew);
    }

    public void OnRental()
    {
        if (Shown is not { } crew || IsHired(crew)) return;
        var price = crew.rental[0];
        if (!CanAfford(price))
        {
            Say("847 Not enough tips.");
            return;
        }
        Take(crew, rented: true).remain_time = RentalTicks;
        GameEvent.Use(price);
        GameEvent.Publish(STAFF_RENTAL, crew.id, 1);
        Welcome(crew);
    }

    public void OnEquip()
    {
        if (Shown is not { } crew) return;
        int index = select.current_slot;
        if (Mine.Find(crew.id) is not { } hired) Say("staff.not_yours");
        else if (!Owns(index)) Say("staff.bad_slot");
        else if (Mine.GetSlotIndex(crew.id) >= 0) Say("staff.in_use");
        else if (hired.Expired) Say("staff.expired");
        else
        {
            if (Mine.slot[index] > 0) Vacate(index);
            Mine.SetSlot(index, crew.id);
            hired.time_stamp = Now;
            SceneTownStaff.Instance.Add(crew.id);
            ShowSlots();
        }
    }

    public void OnRelease()
    {
        int index = slot_page.select_slot;
        if (!Owns(index)) Say("staff.bad_slot");
        else if (Mine.slot[index] < 1) Say("staff.nobody");
        else
        {
            Vacate(index);
            info.Close();
            slot_page.build(slot_page.current_page);
        }
    }

    static bool Owns(int index) => index >= 0 && index < Mine.slot.Count;
    static bool IsFree(int id) => SceneTown.free_object == id;
    static bool CanAfford(CostData price) => AssetHelper.GetCount((int)price.type) >= price.count;
    static void Say(string key) => UIToast.Message(Localization.Get(key));

    /// <summary>Says so if it is. Somebody whose rent is used up can be hired again.</summary>
    static bool IsHired(CrewData crew)
    {
        bool hired = Mine.Find(crew.id) is { Expired: false };
        if (hired) Say("352 Already hired.");
        return hired;
    }

    static Staff.ITEM Take(CrewData crew, bool rented)
    {
        if (Mine.Find(crew.id) == null) Mine.Add(crew.id);
        Mine.SetRental(crew.id, rented);
        Mine.isChanged = true;
        return Mine.Find(crew.id)!;
    }

    static void Vacate(int index)
    {
        int id = Mine.slot[index];
        SceneTownStaff.Instance.Collect(id);
        // With its rent used up it has left by itself.
        if (Mine.slot[index] != id) return;
        Mine.EndShift(Mine.Find(id)!, Now, next: 0);
        Mine.SetSlot(index, 0);
        GameEvent.Publish(STAFF_WORK_END, id);
    }

    bool Pay(CostData price, string purpose, int id)
    {
        // The first check tells of a shortage, but lets pass whatever is not a currency.
        if (!AssetHelper.CheckCurrency(price) || !CanAfford(price)) return false;
        if (price.type == KZMType.BlueStone) Cash.Spend(price.count, purpose, id, host);
        else GameEvent.Use(price);
        return true;
    }

    /// <summary>A newcomer starts at once if the chosen slot is empty.</summary>
    void Welcome(CrewData crew)
    {
        if (Owns(select.current_slot) && Mine.slot[select.current_slot] < 1) OnEquip();
        else
        {
            info.Build(crew.id, isInList: true);
            select.Build();
        }
    }

    void ShowSlots()
    {
        select.Close();
        info.Close();
        slot_page.Open();
        slot_page.build(slot_page.current_page);
    }

    void ShowList(int index)
    {
        slot_page.Close();
        info.Close();
        select.Open();
        select.current_slot = index;
        select.Build();
    }
}
