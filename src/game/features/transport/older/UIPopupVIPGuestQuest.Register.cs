using System.Numerics;
using Engine;

namespace TOWN;

// The choice of goods, with an amount and a price.
public partial class UIPopupVIPGuestQuest
{
    [Record]
    public class REGISTER
    {
        const int MostPieces = 10, Steps = 10, TutorialGoods = 33018, CropAttribute = 21, CookedAttribute = 22;
        const float StepWidth = 30.9f, MarkerY = -4, OpeningSeconds = .2f;
        static readonly Vector3 Small = new(.8f, .8f, 1);

        public SceneObject main = null!, board = null!, select_price_pivot = null!;
        public ReuseGrid scroll = null!;
        public Sprite icon = null!;
        public Label count = null!, item_name = null!, price = null!;
        public Button count_plus = null!, count_minus = null!, price_plus = null!, price_minus = null!;
        public MinMaxButtons price_minMax = new();
        public bool isTutorial;

        /// <summary>0 while nothing is chosen.</summary>
        [Runtime] public int item_id;
        [Runtime] public int item_count, item_count_min, item_count_max;
        /// <summary>Of one piece.</summary>
        [Runtime] public int item_price, item_price_min, item_price_max;
        /// <summary>What a step adds to the price, and the step at which it stands.</summary>
        [Runtime] public int slice_unit, slice_value;
        [Runtime] public long publish;

        TypedList<Item> Cells => field ??= new(scroll, Fill);

        public void Begin(List<Item> products)
        {
            var held = products.Where(goods => goods.count > 0)
                .OrderByDescending(goods => goods.count)
                .ThenByDescending(goods => AssetHelper.CheckAttribute(goods.id, CropAttribute))
                .ThenByDescending(goods => AssetHelper.CheckAttribute(goods.id, CookedAttribute)).ToList();
            if (isTutorial && held.FindIndex(goods => goods.id == TutorialGoods) is > 0 and var taught)
                (held[0], held[taught]) = (held[taught], held[0]);
            Cells.Show(held);
            if (held.Count > 0) Choose(held[0].id);
            else SelectEmpty();
        }

        public void Choose(int id)
        {
            Select(id);
            SetCount(0);
            ItemSelect();
        }

        /// <summary>Moves the frame to the cell of what is chosen.</summary>
        public void ItemSelect() => Cells.Refresh();

        public void Select(int id)
        {
            Show(true);
            int owned = AssetHelper.GetCount(id);
            item_id = id;
            item_count = isTutorial ? 1 : owned <= MostPieces ? owned : owned / 2;
            item_count_min = 1;
            item_count_max = Math.Min(owned, MostPieces);
            item_price_min = AssetHelper.GetTradeMin(id);
            item_price_max = AssetHelper.GetTradeMax(id);
            item_price = (item_price_min + item_price_max) / 2;
            slice_unit = (item_price_max - item_price_min) / Steps;
            slice_value = Steps / 2;
            item_name.Text = AssetHelper.GetName(id);
            UIAtlasManager.Instance.Set(icon, AssetHelper.GetResource(id));
            publish = 1;
        }

        public void SelectEmpty()
        {
            item_id = 0;
            item_name.Text = "";
            Show(false);
        }

        public void SetCount(int delta)
        {
            item_count = Math.Clamp(item_count + delta, item_count_min, item_count_max);
            count.Text = Figures.Count(item_count);
            count_plus.Interactive = item_count < item_count_max;
            count_minus.Interactive = item_count_min < item_count;
            SetPrice(0);
        }

        public void ResetCount() => SetCount((item_count_min + item_count_max) / 2);
        public void SetPrice(int direction) => SetPriceSlice(Math.Clamp(slice_value + Math.Sign(direction), 0, Steps));

        public void SetPriceSlice(int step)
        {
            slice_value = step;
            item_price = Math.Clamp(item_price_min + step * slice_unit, item_price_min, item_price_max);
            price.Text = $"{item_price * item_count:N0}";
            float dearness = MathUtility.Dive(item_price - item_price_min, item_price_max - item_price_min);
            price.OutlineColor = ColorPool.Instance.new_stand.At(dearness);
            price_plus.Interactive = item_price < item_price_max;
            price_minus.Interactive = item_price_min < item_price;
            price_minMax.ChangeState(item_price, item_price_min, item_price_max);
            select_price_pivot.Position = new((slice_value - Steps / 2) * StepWidth, MarkerY, 0);
        }

        public void ResetPrice()
        {
            item_price = item_price_min;
            SetPrice((item_price_max - item_price_min) / 2);
        }

        /// <summary>Toggles a bit of <see cref="publish"/>. Bit 0 and the two after it exclude each other.</summary>
        public void PublishChange(int index)
        {
            long excluded = index switch { 0 => 0b110, 1 or 2 => 0b001, _ => 0 };
            publish = (publish & ~excluded) ^ 1L << index;
        }

        public void BoardTweening()
        {
            board.Scale = Small;
            board.ScaleTo(1, OpeningSeconds).Eased(Ease.OutBack);
        }

        void Fill(UIWidgetHelper cell, Item goods)
        {
            cell.Name = $"{goods.id}";
            cell.SetAtlasImage("img_icon", AssetHelper.GetResource(goods.id)).SetText("txt_count", Figures.Number(goods.count))
                .SetActive("img_edge", goods.id == item_id);
        }

        void Show(bool chosen)
        {
            icon.Alpha = count.Alpha = price.Alpha = chosen ? 1 : 0;
            count_plus.Interactive = count_minus.Interactive = chosen;
            price_plus.Interactive = price_minus.Interactive = chosen;
            price_minMax.SetActive(grey: !chosen);
        }
    }

    /// <summary>The buttons that jump to the lowest, the middle and the highest price.</summary>
    [Record]
    public class MinMaxButtons
    {
        public Button min = null!, max = null!, mid = null!;

        public void SetActive(bool grey) => min.Interactive = max.Interactive = mid.Interactive = !grey;

        public void ChangeState(int current, int lowest, int highest)
        {
            max.Interactive = current < highest;
            min.Interactive = lowest < current;
            mid.Interactive = current != lowest + (highest - lowest) / 2;
        }
    }
}
