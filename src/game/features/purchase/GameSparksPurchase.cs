/// <summary>What the player has bought and may buy. Nothing is on sale yet.</summary>
public partial class GameSparksPurchase : GameSparksItem
{
    public DISCOUNT_SALE? gold_discount_sale, tip_discount_sale, star_discount_sale;
    public MYSHOP season_my_shop = new();

    public bool CheckOnlyOneAble(int id) => false;
    public bool CheckWeeklyItem(int id) => false;
    public bool GetDailyPurchasable(int id) => false;
    public bool GetHotTimePopupComplete() => false;
    public long GetHotTimePopupOpenCloseTime() => 0;

    public class DISCOUNT_SALE
    {
        public int version, thresold;
        /// <summary>The tick at which it began.</summary>
        public long time;
        /// <summary>The packages bought.</summary>
        public List<int> list = [];
    }

    public class MYSHOP
    {
        /// <summary>Epoch milliseconds before which no advertisement is offered for a new stock.</summary>
        public long shard_adv_cool_time;

        public bool ShardIsTimeout() => false;
    }
}
