using System.Numerics;
using Engine;
using UI;

namespace TOWN;

public partial class UIPopupRankup2
{
    /// <summary>What a level brings, on one page: its finest building on a podium, whatever else is new, and the gifts.</summary>
    [Record]
    public class REWARD : PANEL
    {
        const int ProductionCategory = 1, MostCells = 9;
        const string Podium = "podium";
        const float PodiumWidth = 1.45f, PodiumHeight = .3f, Lift = .05f, RoomForPodium = 1.13f;

        /// <param name="Count">Shown when above 0.</param>
        /// <param name="Map">The other map, for what only that one has.</param>
        /// <param name="More">The player may have had some before: so many more.</param>
        readonly record struct Entry(object Name, int Pictured, string Title, int Count = 0, int? Map = null, bool More = false);

        public Label text_rank = null!, text_name = null!, text_about = null!;
        public UIModelView stage = null!;
        /// <summary>Stands on the stage when a level opens no building.</summary>
        public SceneObject medal = null!;
        public SceneObject new_mark = null!, news_root = null!;
        /// <summary>Says that the building on the podium belongs on the other map.</summary>
        public SceneObject map_mark = null!;
        public UIRepeater news = null!, grid = null!;

        /// <summary>The cells of the gifts.</summary>
        [Runtime] public List<SceneObject> list = [];

        /// <summary>What lies in a cell that several share, by the cell's name.</summary>
        public readonly Dictionary<string, string> bundles = [];

        /// <summary>What only the other map has, by the cell's name: that map.</summary>
        public readonly Dictionary<string, int> elsewhere = [];

        int level;
        bool _flown;

        static GameDatabaseImpl Tables => GameDatabase.Instance;

        public string GetBundleName(string key) => BuildingGroups.Title(key);
        public string GetResourceName(string key) => BuildingGroups.Icon(key);

        public void Build(int level)
        {
            this.level = level;
            _flown = false;
            bundles.Clear();
            elsewhere.Clear();
            text_rank.Text = Figures.Level(level);
            var finest = Novelties(level).FirstOrDefault();
            Present(finest);
            var others = Others(finest).ToList();
            foreach (var entry in others) if (entry.Map is { } map) elsewhere[$"{entry.Name}"] = map;
            news_root.Active = others.Count > 0;
            news.Show(others, entry => entry.Name, (cell, entry) => PaintMap(Paint(cell, entry), entry.Map).SetText("txt_title", entry.Title));
            var gifts = UserHelper.GetRankRewards(level).Select(gift => new Entry(gift.id, gift.id, "", gift.count));
            list = grid.Show(gifts, entry => entry.Name, (cell, entry) => Paint(cell, entry));
            list.PopIn();
        }

        static UIWidgetHelper Paint(UIWidgetHelper cell, Entry entry) => cell
            .SetAtlasImage("img_icon", AssetHelper.GetResource(entry.Pictured))
            .SetActive("wdg_count", entry.Count > 0).SetText("txt_count", entry.More ? Figures.Gain(entry.Count) : $"{entry.Count:N0}");

        static UIWidgetHelper PaintMap(UIWidgetHelper mark, int? map) => mark
            .SetActive("wdg_map", map != null).SetAtlasImage("img_map", $"icon_map{map ?? 0}");

        void Present(BuildingData? building)
        {
            medal.Active = building == null;
            new_mark.Active = building != null;
            int? map = building != null ? OtherMapOf(building) : null;
            map_mark.Active = map != null;
            if (map != null) PaintMap(map_mark.GetWidgetHelper(), map).SetText("txt_map", TownMap.NameOf(map.Value));
            text_name.Text = building?.name ?? Localization.Get("level.no_building");
            text_about.Text = building?.Description ?? Localization.Get("level.no_building.about");
            if (building == null)
            {
                stage.Clear();
                return;
            }
            new_mark.GetWidgetHelper().SetText("txt_new", Localization.Get(IsFirst(building, level) ? "common.new" : "472 More workshops"));
            var subject = new SceneObject("novelty");
            Model.Make(building.resource, subject);
            stage.Show(subject);
            // It is no part of what the camera has to fit.
            float width = PodiumWidth * Math.Max(building.x, building.y);
            var podium = Model.Make(Podium, subject).Object;
            podium.Scale = new(width, 1, width);
            podium.Position = new(0, -PodiumHeight, 0);
            subject.Position += Vector3.UnitY * (PodiumHeight + Lift * width);
            subject.SetLayerDeep(Layers.Preview);
            stage.Camera.FieldOfView *= RoomForPodium;
        }

        /// <summary>The buildings that the level opens, the finest first: a workshop is new only once.</summary>
        public static IEnumerable<BuildingData> Novelties(int level) =>
        [
            .. Workshops(level).Where(data => IsFirst(data, level)),
            .. NewIn(Tables.building_services, level),
            .. Workshops(level),
            .. Decorations(level),
        ];

        /// <summary>As many cells as stand in a row. Decorations share one, and with too much news so do other kinds.</summary>
        IEnumerable<Entry> Others(BuildingData? shown)
        {
            List<(string Title, List<Entry> Cells)> kinds =
            [
                ("471 New workshops", CellsOf(Workshops(level).Where(data => IsFirst(data, level)))),
                ("472 More workshops", CellsOf(Workshops(level).Where(data => !IsFirst(data, level)))),
                ("473 New recipes", [.. Tables.recipes.Where(recipe => recipe.view && recipe.player_rank == level)
                    .Select(recipe => new Entry(recipe.id, recipe.id, recipe.name, Map: OtherMapOf(GameDatabaseSearch.Maker(recipe.id))))]),
                ("474 New service buildings", CellsOf(NewIn(Tables.building_services, level))),
                ("475 New decorations", Together("475 New decorations", CellsOf(Decorations(level)))),
            ];
            while (kinds.Sum(kind => kind.Cells.Count) > MostCells)
            {
                var fewest = kinds.Where(kind => kind.Cells.Count > 1).MinBy(kind => kind.Cells.Count);
                kinds[kinds.IndexOf(fewest)] = (fewest.Title, Together(fewest.Title, fewest.Cells));
            }
            return kinds.SelectMany(kind => kind.Cells);

            List<Entry> CellsOf(IEnumerable<BuildingData> buildings) =>
                [.. buildings.Where(data => data != shown).Select(data =>
                    new Entry(data.id, data.id, data.name, MoreOf(data, level), OtherMapOf(data), More: true))];
        }

        List<Entry> Together(string title, List<Entry> cells)
        {
            if (cells.Count < 2) return cells;
            bundles[title] = string.Join(", ", cells.Select(cell => cell.Map is { } map ? $"{cell.Title} ({TownMap.NameOf(map)})" : cell.Title));
            int? shared = cells.TrueForAll(cell => cell.Map == cells[0].Map) ? cells[0].Map : null;
            return [new(title, cells[0].Pictured, Localization.Get(title), cells.Count, shared)];
        }

        static int? OtherMapOf(BuildingData? building) => building is { EnableCurrentMap: false } ? Maps.Other : null;

        /// <summary>New ones, and those of which the player may now have one more.</summary>
        static IEnumerable<BuildingData> Workshops(int level) => Sold(Tables.building_products, level).Where(data => data.category == ProductionCategory
            && (data.sub_category == 0 ? data.level == level : RiseOf(data.id, level) != null));

        static bool IsFirst(BuildingData building, int level) => MoreOf(building, level) == 0;

        /// <summary>How many more the player may have of a workshop that he could have before; 0 for what is new.</summary>
        static int MoreOf(BuildingData building, int level) =>
            RiseOf(building.id, level) is { } rise && rise.count > rise.offset ? rise.offset : 0;

        static BuildingCountData.ITEM? RiseOf(int id, int level) =>
            Tables.product_counts_all.Find(row => row.id == id)?.list.Find(step => step.rank == level);

        static IEnumerable<BuildingData> Decorations(int level) => NewIn(Tables.building_decos, level)
            .Where(deco => deco.cost is { } cost && !MissionRewards.IsCash((int)cost.type));

        static IEnumerable<BuildingData> NewIn(IEnumerable<BuildingData> buildings, int level) => Sold(buildings, level).Where(data => data.level == level);

        static IEnumerable<BuildingData> Sold(IEnumerable<BuildingData> buildings, int level) =>
            buildings.Where(data => UIWidgetBuilding.ShopOf(data, level) != null);

        /// <summary>A row of the level table as a cell: so many of it, so many more, or new.</summary>
        public void FillData(SceneObject cell, PlayerLevelData row) => cell.GetWidgetHelper()
            .SetAtlasImage("img_icon", AssetHelper.GetResource(row.id))
            .SetText("txt_title", AssetHelper.GetName(row.id))
            .SetActive("wdg_count", true).SetText("txt_count",
                row.add > 0 ? Figures.Gain(row.add) : row.count > 0 ? $"{row.count:N0}" : Localization.Get("common.new"));

        /// <summary>
        /// Leaving the page sends the gifts to their counters. The player has had them since the level was reached.
        /// </summary>
        public void NextEvent()
        {
            if (_flown) return;
            _flown = true;
            // Where another window was open or a town has loaded meanwhile, the counters have them already.
            bool counts = SceneTownCurrency.Instance.Unshown.Remove(level);
            foreach (var (gift, cell) in UserHelper.GetRankRewards(level).Zip(list)) Flights.Send(gift, MissionRewards.PlaceOf(cell), counts);
        }
    }
}
