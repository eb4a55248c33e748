using Engine;

namespace TOWN;

/// <summary>
/// One guest who wants something: an order, an advert watched, or the end of a wait. Arrows lead to the others. A
/// second copy stands inside the guest list, which opens its pages itself.
/// </summary>
public partial class UIPopupGuest : UIPopupBase
{
    public const string PopupName = "town_guest";

    /// <summary>Only the copy inside the guest list has it.</summary>
    public UIPopupGuestList? guest_list;
    /// <summary>The copy inside the guest list has none.</summary>
    public DOT? dot;
    public ADVERTISEMENT advertisement = new();
    public KICK kick = new();
    public REQUEST request = new();
    public UINudge? nudge;
    /// <summary>The order has been served and the popup is closing.</summary>
    [Runtime] public bool IsWaitClose;

    readonly LIST list = new();

    UINudgeHint request_nudge => field ??= new(settings => settings.distinct_service) { main = nudge };

    /// <param name="id">The guest's number; a negative one stands for the first who wants something.</param>
    public void Open(long id)
    {
        IsWaitClose = false;
        list.Init();
        dot?.Build(list);
        Select(id);
        if (Object.Active) Begin();
    }

    public void Select(long id)
    {
        CurrentClose();
        if (list.Find(id) is not { } guest)
        {
            Close();
            return;
        }
        request_nudge.Hide();
        OrderPainter.Portrait(Widgets, SceneTown.map_id, guest.ID);
        if (list.state == LIST.Waiting) ShowWait(SceneTown.map_id, guest.ID);
        else if (list.state == LIST.Ordering) ShowOrder(ActionGuestRequest.Instance.FindByGuest(guest.ID)?.Saved);
        else ShowOffer(ActionGuestAdvertisment.Instance.Find(guest));
        if (Object.Active) OnFocusGuest(guest);
    }

    /// <summary>The guest list shows one of its lines.</summary>
    public void OpenForGuestList(int map, int guest)
    {
        Object.Active = true;
        CurrentClose();
        OrderPainter.Portrait(Widgets, map, guest);
    }

    void OnFocusGuest(NPCGuest guest)
    {
        if (guest == null || guest.model == null)
        {
            Close();
            return;
        }
        SceneTown.Instance.camera.ShowAbovePopup(guest.model.WorldPosition);
    }

    public void OnNext() => Step(isNext: true);
    public void OnPrev() => Step(isNext: false);

    void Step(bool isNext)
    {
        if (advertisement.showing_ads) return;
        if (advertisement.main.Active) OnAdsClose();
        // Also those who wait: a wait may have ended meanwhile.
        list.RefreshAll();
        if (list.Move(isNext) is { } guest) Select(guest.ID);
        else if (list.GetTotal() == 0) Close();
        dot?.Build(list);
    }

    protected override void Update()
    {
        if (kick.main.Active) kick.Refresh();
        if (advertisement.main.Active) advertisement.Refresh();
        dot?.Highlight(list.GetCurrentIndex());
    }

    public void CurrentClose()
    {
        bool letsGo = guest_list == null && (advertisement.main.Active || kick.main.Active);
        advertisement.main.Active = false;
        request.main.Active = false;
        kick.main.Active = false;
        if (letsGo) SceneTown.BuildingLandUnselect();
    }

    public void Close()
    {
        CurrentClose();
        SceneTown.Instance.camera.tween_moving = false;
        End(true);
    }

    public void OnClose()
    {
        if (advertisement.showing_ads) return;
        if (advertisement.main.Active) OnAdsClose();
        Close();
    }

    public override void Esc() => Close();

    /// <summary>
    /// The ring of all who want something: the guest with the advert, those who order, those who wait.
    /// </summary>
    public class LIST
    {
        public const int Offering = 0, Ordering = 1, Waiting = 2;

        /// <summary>The part of the ring that the shown guest is in, and the place in that part.</summary>
        public int state, current_index;

        List<NPCGuest> guest_advertisement = [], guest_request = [], guest_kick = [];

        List<NPCGuest> All => [.. guest_advertisement, .. guest_request, .. guest_kick];

        public int GetTotal() => guest_advertisement.Count + guest_request.Count + guest_kick.Count;

        public int GetCurrentIndex() => current_index
            + (state > Offering ? guest_advertisement.Count : 0)
            + (state > Ordering ? guest_request.Count : 0);

        public void Init()
        {
            state = Offering;
            current_index = 0;
            RefreshAll();
        }

        public void RefreshAll()
        {
            var shown = All.ElementAtOrDefault(GetCurrentIndex());
            var adv = ActionGuestAdvertisment.Instance;
            guest_advertisement = adv.IsLoaded() ? Present(adv.list.Take(1).Select(offer => offer.guest)) : [];
            RequestSetting();
            guest_kick = Present(ActionGuestKick.Instance.list);
            // Whoever has left the ring may have stood before the shown guest.
            if (shown != null) Find(shown.ID);
        }

        /// <summary>True when the number of those who order has changed.</summary>
        public bool RequestSetting()
        {
            int before = guest_request.Count;
            guest_request = Present(ActionGuestRequest.Instance.doing
                .Select(item => SceneTown.Instance.guest.Find(item.guest)));
            return guest_request.Count != before;
        }

        static List<NPCGuest> Present(IEnumerable<NPCGuest?> guests) =>
            [.. guests.Where(guest => guest != null).Cast<NPCGuest>()];

        public NPCGuest? Find(long id)
        {
            foreach (var (part, guests) in new[] { guest_advertisement, guest_request, guest_kick }.Index())
            {
                int place = guests.FindIndex(guest => id < 0 || guest.ID == id);
                if (place < 0) continue;
                state = part;
                current_index = place;
                return guests[place];
            }
            return null;
        }

        /// <summary>
        /// The neighbour of the shown guest. One who is alone has none, but an order or wait is its own next.
        /// </summary>
        public NPCGuest? Move(bool isNext)
        {
            var all = All;
            // A bonus offer is withdrawn as it is left: the ring goes on from where it stood.
            if (state == Offering && guest_advertisement.Count == 0)
                return isNext ? all.FirstOrDefault() : all.LastOrDefault();
            if (all.Count < 2) return isNext && state != Offering ? all.FirstOrDefault() : null;
            return all[(GetCurrentIndex() + (isNext ? 1 : all.Count - 1)) % all.Count];
        }
    }

    /// <summary>A dot for each guest of the ring.</summary>
    [Record]
    public class DOT
    {
        /// <summary>For guests beyond the most orders that a map can have.</summary>
        const int Spare = 6;

        public SceneObject grid = null!, item = null!, button_parent = null!;

        readonly List<SceneObject> list = [];
        int current_active = -1;

        public void Build(LIST guests)
        {
            while (list.Count < GameDatabase.Instance.guest_controls[^1].max + Spare)
                list.Add(Widget.AddChild(grid, item));
            foreach (var (i, dot) in list.Index())
            {
                dot.Active = i < guests.GetTotal();
                Light(i, false);
            }
            current_active = -1;
            button_parent.Active = guests.GetTotal() > 1;
        }

        public void Highlight(int index)
        {
            if (index == current_active) return;
            Light(current_active, false);
            Light(current_active = index, true);
        }

        void Light(int index, bool on)
        {
            if (list.Get(index) is { } dot) dot.GetWidgetHelper().SetActive("img_active", on);
        }
    }
}
