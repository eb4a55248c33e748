using Engine;
using UI;

namespace TOWN;

public partial class UIPopupRankup2
{
    /// <summary>The pages of what a level brings.</summary>
    [Record]
    public class REWARD : PANEL
    {
        public const int Pages = 6;
        const int Gifts = 0, ProductionCategory = 1, CellsInRow = 4;

        static readonly string[] Titles = ["117 Level reward", "471 New workshops", "472 More workshops", "473 New recipes",
            "474 New service buildings", "475 New decorations"];

        /// <param name="Count">Shown when above 0.</param>
        readonly record struct Entry(object Name, int Pictured, string Title, int Count = 0);

        public Label title = null!, text_rank = null!;
        public UIRepeater grid = null!;

        [Runtime] public List<SceneObject> list = [];

        int level, current_type = -1;

        static GameDatabaseImpl Tables => GameDatabase.Instance;

        public void Begin(int level)
        {
            this.level = level;
            text_rank.Text = Localization.Format("hud.level", level);
        }

        public void SettingTitle(int type) => title.Text = Localization.Get(Titles[type]);
        public string GetBundleName(string key) => BuildingGroups.Title(key);
        public string GetResourceName(string key) => BuildingGroups.Icon(key);

        public void Build(int type)
        {
            SettingTitle(type);
            var entries = EntriesOf(type).ToList();
            grid.Get<Flow>()!.Columns = Math.Clamp(entries.Count, 1, CellsInRow);
            list = grid.Show(entries, entry => entry.Name, (cell, entry) => cell
                .SetAtlasImage("img_icon", AssetHelper.GetResource(entry.Pictured)).SetText("txt_title", entry.Title)
                .SetActive("wdg_count", entry.Count > 0).SetText("txt_count", $"{entry.Count:N0}"));
            list.PopIn();
            current_type = list.Count > 0 ? type : -1;
        }

        /// <summary>A row of the level table as a cell: so many of it, so many more, or new.</summary>
        public void FillData(SceneObject cell, PlayerLevelData row) => cell.GetWidgetHelper()
            .SetAtlasImage("img_icon", AssetHelper.GetResource(row.id))
            .SetText("txt_title", AssetHelper.GetName(row.id))
            .SetActive("wdg_count", true).SetText("txt_count",
                row.add > 0 ? Figures.Gain(row.add) : row.count > 0 ? $"{row.count:N0}" : Localization.Get("common.new"));

        IEnumerable<Entry> EntriesOf(int page) => page switch
        {
            Gifts => UserHelper.GetRankRewards(level)
                .Select(gift => new Entry(gift.id, gift.id, AssetHelper.GetName(gift.id), gift.count)),
            1 => Workshops(data => data.sub_category == 0 && data.level == level),
            2 => Workshops(data => data.sub_category != 0 && AllowsAnother(data.id)),
            3 => Tables.recipes.Where(recipe => recipe.view && recipe.player_rank == level)
                .Select(recipe => new Entry(recipe.id, recipe.id, recipe.name)),
            4 => Groups(Tables.building_services),
            _ => Groups(Tables.building_decos.Where(deco =>
                deco.cost is { } cost && !MissionRewards.IsCash((int)cost.type))),
        };

        bool AllowsAnother(int id) =>
            Tables.product_counts_all.Find(row => row.id == id)?.list.Exists(step => step.rank == level) ?? false;

        static IEnumerable<Entry> Workshops(Func<BuildingData, bool> opened) => Tables.building_products
            .Where(data => data.view && data.category == ProductionCategory && opened(data))
            .Select(data => new Entry(data.id, data.id, data.name));

        IEnumerable<Entry> Groups(IEnumerable<BuildingData> buildings) => buildings
            .Where(data => data.view && data.level == level).GroupBy(BuildingGroups.KeyOf)
            .Select(group => new Entry(group.Key, group.First().id, GetBundleName(group.Key), group.Count()));

        /// <summary>
        /// Leaving the gifts sends them to their counters. The player has had them since the level was reached.
        /// </summary>
        public void NextEvent()
        {
            if (current_type != Gifts) return;
            current_type = -1;
            BaseObjectMovement.Reset();
            var gifts = UserHelper.GetRankRewards(level);
            // The hidden counters give back what the flights will add to them.
            foreach (var gift in gifts) EarnManager.RaiseCounter((KZMType)gift.id, -gift.count);
            foreach (var (gift, cell) in gifts.Zip(list))
            {
                var from = MissionRewards.PlaceOf(cell);
                var kind = (KZMType)IDHelper.GetType(gift.id);
                if (EarnManager.HasEarn(gift.id)) EarnManager.Create((KZMType)gift.id, gift.count, 0, from, Space.Self);
                else BaseObjectMovement.rewardCreate(kind, gift.count, gift.id, from, Space.Self);
            }
        }
    }
}
