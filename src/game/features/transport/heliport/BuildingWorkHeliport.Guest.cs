using Engine;
using USER;

namespace TOWN;

public partial class BuildingWorkHeliport
{
    /// <summary>
    /// The wishes of the coming or staying VIP: something for a welcome, then three lines of three goods.
    /// </summary>
    [Record]
    public class GUEST
    {
        const int Lines = 3, GoodsInLine = 3, WelcomeFlag = 6;

        public enum STATE { WAIT, SUCCESS, FAIL }

        public class RECIPE
        {
            public List<ITEM> list = [];
            public Item reward = new(KZMType.VipCoin, 0);
            /// <summary>When its time begins, in ticks of the server's clock.</summary>
            public long time;
            public STATE state;

            public bool IsFilled => list.TrueForAll(wish => wish.complete);
        }

        /// <summary>The template of the character.</summary>
        public SceneObject model = null!;
        /// <summary>Takes the taps around a guest who stands on the pad.</summary>
        public Collider bounding_box = null!;
        /// <summary>How long the guest waits for one line.</summary>
        public const int WaitHours = 6;
        public int wait_hour = WaitHours;

        /// <summary>Until this moment of the frames' clock the welcome is not asked for again.</summary>
        [Runtime] public double touch_ignore_time;
        /// <summary>Its kind; 0 until it has come.</summary>
        [Runtime] public int id;
        [Runtime] public List<RECIPE> recipes = [];
        /// <summary>0 if it needs no welcome.</summary>
        [Runtime] public int welcome_recipe;
        [Runtime] public NPCOrderWidget? welcom_recipe_widget;

        long Patience => wait_hour * TimeSpan.TicksPerHour;

        public static VipGuestRecipeData? RowOf(int level) =>
            Tables.vip_guest_recipes.FindLast(row => row.rank <= level);

        public long GetEndTime(int index) => recipes[index].time + Patience;
        public int GetCurrentIndex() => recipes.FindIndex(static line => line.time <= Now && line.state == STATE.WAIT);
        public bool HasCompleteLine() => CompleteLines > 0;
        public int CompleteLines => recipes.Count(line => line.state == STATE.SUCCESS);

        /// <summary>This line begins now, and each later one when the time of that before it is over.</summary>
        public void BeginLines(int first)
        {
            for (int i = first; i < recipes.Count; i++) recipes[i].time = Now + (i - first) * Patience;
        }

        public void Draw(int level)
        {
            id = 0;
            var known = OrderDraw.Goods(0, level);
            welcome_recipe = known.FindAll(goods => goods.attribute.Contains(WelcomeFlag)).GetRandom()?.id ?? 0;
            var row = RowOf(level) ?? throw new InvalidDataException($"vip_guest_recipes has no row for level {level}");
            var lines = row.attributes.Zip(row.count, (kinds, count) => DrawLine(known, new(kinds.attribute), count));
            recipes = [.. lines.Take(Lines)];
        }

        /// <param name="unused">Loses the goods that are drawn.</param>
        static RECIPE DrawLine(List<RecipeData> unused, Bits flags, Range count)
        {
            var line = new RECIPE();
            while (line.list.Count < GoodsInLine)
            {
                var goods = unused.FindAll(candidate => candidate.attribute.Overlap(flags)).GetRandom()
                    ?? GameDatabaseSearch.Recipe(Coconut)!;
                int total = OrderDraw.Between(count.min, count.max);
                line.list.Add(new() { id = goods.id, total = total });
                line.reward.count += goods.vip_coin * total;
                unused.Remove(goods);
            }
            return line;
        }

        public void RefreshWelcomRecipe()
        {
            if (welcom_recipe_widget == null || welcome_recipe == 0) return;
            welcom_recipe_widget.Show([new(welcome_recipe, 1)]);
        }

        /// <summary>Shows a wish that can be met now, with a check mark, or else the first open one.</summary>
        public void RefreshRecipeRecipe()
        {
            if (welcom_recipe_widget == null || GetCurrentIndex() is not (>= 0 and var current)) return;
            var open = recipes[current].list.FindAll(wish => !wish.complete);
            if ((open.Find(wish => wish.CanBeFilled) ?? open.FirstOrDefault()) is { } shown)
                welcom_recipe_widget.Show([shown.Whole]);
        }

        public IData Write() => new GameSparksData().AddNumber("id", id)
            .AddDataList("recipe", recipes.ConvertAll(Write)).AddNumber("welcome_recipe", welcome_recipe);

        static IData Write(RECIPE line) => new GameSparksData()
            .AddDataList("list", line.list.ConvertAll(wish => wish.Write(new GameSparksData())))
            .AddNumber("state", (int)line.state).AddNumber("time", line.time)
            .AddData("reward",
                new GameSparksData().AddNumber("id", line.reward.id).AddNumber("count", line.reward.count));

        public void Read(IData record)
        {
            id = record.GetInt("id") ?? 0;
            welcome_recipe = record.GetInt("welcome_recipe") ?? 0;
            recipes = (record.GetDataList("recipe") ?? []).ConvertAll(line => new RECIPE
            {
                list = (line.GetDataList("list") ?? []).ConvertAll(wish => new ITEM().Read(wish)),
                state = (STATE)(line.GetInt("state") ?? 0),
                time = line.GetLong("time") ?? 0,
                reward = new(line.GetData("reward")?.GetInt("id") ?? 0, line.GetData("reward")?.GetInt("count") ?? 0),
            });
        }
    }
}
