using System.Numerics;
using Engine;

namespace TOWN;

// What the three screens show.
public partial class StaffDesk
{
    const float OpeningSeconds = .2f;

    static string Portrait(CrewData crew) => "icon_cha_" + crew.resource;
    static string LevelOf(USER.Staff.ITEM hired) => Figures.Level(GameDatabase.FindStaffLevel(hired.exp));

    static void FadeIn(Widget screen)
    {
        screen.Object.Active = true;
        screen.Alpha = 0;
        screen.FadeTo(1, OpeningSeconds);
    }

    /// <summary>The slots that the player owns, and the next one to buy.</summary>
    [Record]
    public class SLOT
    {
        public Widget main = null!;
        public UIRepeater grid = null!, page_grid = null!;
        /// <summary>The arrows and dots for turning pages.</summary>
        public SceneObject page = null!;
        public Label lock_label = null!;
        public int unlock_rank = 11, max_slot_count = 8;
        /// <summary>The slot whose staff member's card is open.</summary>
        [Runtime] public int select_slot = -1;
        [Runtime] public int current_page, max_page;

        public bool IsAbleSlot() => UserHelper.GetRank() >= unlock_rank;
        public void Close() => main.Object.Active = false;

        public void Open()
        {
            select_slot = -1;
            FadeIn(main);
        }

        public void build(int index)
        {
            current_page = index;
            int cells = Math.Min(Mine.slot.Count + 1, SlotRows.Count);
            max_page = (cells - 1) / max_slot_count;
            PageSetting();
            lock_label.Text = Localization.Format("staff.locked", unlock_rank);
            main.Object.GetWidgetHelper().SetActive("wdg_locked", !IsAbleSlot()).SetActive("wdg_board", IsAbleSlot())
                .SetText("txt_at_work", Localization.Format("staff.at_work", Mine.slot.Count(id => id > 0), Mine.slot.Count));
            // Those that open later fill up the last page.
            var rows = SlotRows.OrderBy(row => row.id).Take(IsAbleSlot() ? SlotRows.Count : 0);
            grid.Show(rows.Skip(current_page * max_slot_count).Take(max_slot_count), FillData);
        }

        void PageSetting()
        {
            page.Active = max_page > 0;
            page_grid.Show(Enumerable.Range(0, max_page + 1), (dot, i) => dot.SetActive("img_on", i == current_page));
        }

        static void FillData(UIWidgetHelper cell, StaffSlotData row)
        {
            int index = row.id - 1;
            cell.Name = $"{index}";
            var crew = Owns(index) ? GameDatabase.findCrew(Mine.slot[index]) : null;
            bool isNext = index == Mine.slot.Count;
            cell.SetActive("wdg_next", isNext).SetActive("wdg_later", !Owns(index) && !isNext)
                .SetActive("wdg_empty", Owns(index) && Mine.slot[index] < 1)
                .SetActive("wdg_playing", crew != null);
            if (!Owns(index) && !isNext) cell.SetText("txt_after", Localization.Format("staff.later", index));
            else if (isNext)
                cell.SetActive("img_buy_icon", !IsFree(row.id))
                    .SetAtlasImage("img_buy_icon", AssetHelper.GetResource((int)row.buy.type))
                    .SetText("txt_buy_cost", IsFree(row.id) ? Localization.Get("23 Free") : $"{row.buy.count:N0}");
            else if (crew != null && Mine.Find(crew.id) is { } hired)
            {
                cell.SetAtlasImage("img_portrait", Portrait(crew)).SetText("txt_name", crew.name)
                    .SetText("txt_level", LevelOf(hired)).SetActive("img_rental", hired.rental);
                ShowShift(cell, crew, hired);
            }
        }

        static void ShowShift(UIWidgetHelper cell, CrewData crew, USER.Staff.ITEM hired)
        {
            var length = TimeSpan.FromMinutes(crew.play_time);
            long end = hired.time_stamp + length.Ticks;
            var earned = crew.Pay(hired.level, UserHelper.GetRank());
            cell.SetAtlasImage("img_earned", AssetHelper.GetResource(earned.id)).SetText("txt_earned", Figures.Number(earned.count));
            Turn(isOver: Now >= end);
            if (Now < end) cell.SetCountdown("txt_shift", Deadline.ServerTicks(end, length), () => Turn(isOver: true));

            void Turn(bool isOver) => cell.SetActive("wdg_shift", !isOver).SetActive("wdg_ready", isOver);
        }
    }

    /// <summary>Everybody who can be hired: those at work first, then those who wait.</summary>
    [Record]
    public class SELECT
    {
        const int AtWork = 0, Waiting = 4, ForHire = 5;
        /// <summary>The name stands lower where the level is over it.</summary>
        const float OwnedNameY = -135, OtherNameY = -115;

        public Widget main = null!;
        public ReuseGrid scroll = null!;
        /// <summary>For those who are owned, and for the others.</summary>
        public Color[] stateBackGroundColors = [];
        /// <summary>The slot that is being filled.</summary>
        [Runtime] public int current_slot = -1;

        TypedList<CrewData> Rows => field ??= new(scroll, FillData)
        {
            Order = all => all.OrderBy(GetSortValue).ThenBy(crew => crew.id),
        };

        public void Open()
        {
            current_slot = -1;
            FadeIn(main);
        }

        public void Close()
        {
            current_slot = -1;
            main.Object.Active = false;
        }

        public void Build() => Rows.Show(GameDatabase.Instance.crews);

        static int GetSortValue(CrewData crew) =>
            Mine.GetSlotIndex(crew.id) >= 0 ? AtWork : Mine.Find(crew.id) != null ? Waiting : ForHire;

        void FillData(UIWidgetHelper cell, CrewData crew)
        {
            cell.Name = $"{crew.id}";
            var hired = Mine.Find(crew.id);
            bool owned = hired != null;
            string state = GetSortValue(crew) switch
            {
                AtWork => "staff.working",
                Waiting => "staff.owned",
                _ => "staff.not_owned",
            };
            cell.SetImageColor("img_state", stateBackGroundColors[owned ? 0 : 1])
                .SetText("txt_state", Localization.Get(state))
                .SetAtlasImage("img_portrait", Portrait(crew)).SetText("txt_name", crew.name)
                .SetActive("img_cha_back", owned).SetActive("img_cha_off", !owned).SetActive("txt_level", owned)
                .SetActive("img_rental", hired is { rental: true })
                .SetActive("txt_rental_end", hired is { Expired: true })
                .SetActive("txt_time", hired is { rental: true, Expired: false });
            cell.GetObject("txt_name")!.Position = Vector3.UnitY * (owned ? OwnedNameY : OtherNameY);
            if (hired == null) return;
            cell.SetText("txt_level", LevelOf(hired))
                .SetText("txt_time", StringUtility.toTime(Math.Max(0, hired.remain_time)));
        }
    }

    /// <summary>The card of one staff member, with what can be done with it.</summary>
    [Record]
    public class INFO
    {
        const int BonusPlaces = 3;
        static readonly Vector3 Small = new(.8f, .8f, 1);

        public SceneObject main = null!, board = null!;
        [Runtime] public int select_id;

        UIWidgetHelper Card => board.GetWidgetHelper();

        public void Open()
        {
            select_id = 0;
            main.Active = true;
            board.Scale = Small;
            board.ScaleTo(1, OpeningSeconds).Eased(Ease.OutBack);
        }

        public void Close()
        {
            select_id = 0;
            main.Active = false;
        }

        public void Build(int id, bool isInList)
        {
            select_id = id;
            if (GameDatabase.findCrew(id) is not { } crew) return;
            var hired = Mine.Find(id);
            bool forHire = hired == null || isInList && hired.Expired, atWork = Mine.GetSlotIndex(id) >= 0;
            Card.SetAtlasImage("img_portrait", Portrait(crew)).SetText("txt_name", crew.name)
                .SetText("txt_time", StringUtility.toTime(crew.play_time * TimeSpan.TicksPerMinute))
                .SetActive("wdg_buy", forHire)
                .SetActive("wdg_select", !forHire && !atWork)
                .SetActive("wdg_slot", !forHire && atWork && !isInList);
            ShowExperience(hired);
            ShowPrices(crew);
            ShowEarnings(crew);
        }

        void ShowExperience(USER.Staff.ITEM? hired)
        {
            Card.SetActive("wdg_exp", hired is { rental: false });
            if (hired is not { rental: false }) return;
            var levels = GameDatabase.Instance.staff_exp;
            int level = GameDatabase.FindStaffLevel(hired.exp);
            Card.SetText("txt_level", Figures.Level(level));
            if (level == levels.Count)
            {
                Card.SetText("txt_exp", Localization.Get("218 MAX")).SetImageFill("img_exp_fill", 1);
                return;
            }
            int low = levels[level - 1].exp, high = levels[level].exp;
            Card.SetText("txt_exp", $"{hired.exp}/{high}")
                .SetImageFill("img_exp_fill", MathUtility.Dive(hired.exp - low, high - low));
        }

        void ShowPrices(CrewData crew) => Card
            .SetActive("wdg_pay", !IsFree(crew.id)).SetActive("wdg_free", IsFree(crew.id))
            .SetAtlasImage("img_buy", AssetHelper.GetResource((int)crew.buy.type))
            .SetText("txt_buy_currency", Figures.Number(crew.buy.count))
            .SetAtlasImage("img_rental", AssetHelper.GetResource((int)crew.rental[0].type))
            .SetText("txt_rental_currency", Figures.Number(crew.rental[0].count));

        void ShowEarnings(CrewData crew)
        {
            Card.SetAtlasImage("img_reward", AssetHelper.GetResource(crew.reward[0].id));
            for (int i = 0; i < crew.reward.Count; i++)
                Card.SetPlusText($"txt_reward_{i}", crew.Pay(i + 1, UserHelper.GetRank()).count);
            for (int i = 0; i < BonusPlaces; i++)
            {
                Card.SetActive("img_bonus_", i, i < crew.bonus.Count);
                if (crew.bonus.Get(i) is { } bonus)
                    Card.SetItemImage("img_bonus_", i, bonus.id);
            }
        }
    }
}
