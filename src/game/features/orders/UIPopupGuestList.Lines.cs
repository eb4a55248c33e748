using System.Numerics;
using Engine;

namespace TOWN;

// The lines of the list and what they show.
public partial class UIPopupGuestList
{
    /// <summary>The lines of one kind, which are used again.</summary>
    [Record]
    public class Type
    {
        public TYPE key;
        public SceneObject @object = null!;

        readonly List<SceneObject> pool = [];

        public SceneObject Instantiate(SceneObject parent)
        {
            if (pool.Find(line => !line.Active) is { } unused) return unused;
            pool.Add(Widget.AddChild(parent, @object));
            return pool[^1];
        }

        public void Clear() => pool.ForEach(line => line.Active = false);
    }

    [Record]
    public class LIST
    {
        const int MostGoods = 6, Rounds = 7;
        const float TweenSeconds = .15f;

        static readonly Vector3 Folded = new(.01f, 1, 1);

        public List<Type> types = [];
        public SceneObject grid = null!, empty = null!;
        public ScrollView scroll = null!;
        [Runtime] public List<DATA> datas = [];
        [Runtime] public int current_map_id;

        long _secondShown;

        static long Now => SyncTimeControl.Instance.date_time_now;

        /// <param name="data">The guest's event; the offer and an empty line have none.</param>
        public sealed record DATA(SceneObject item, TYPE type, USER.Guest.EVENT? data, GuestOrder? order)
        {
            public List<Item>? GetRecipes() => order?.Goods;
            public long WaitLeft => ActionGuestKick.EndOf(data!) - Now;
            public int GetKickCash() => type == TYPE.KICK ? TimeControl.Instance.toCash(WaitLeft) : 0;
        }

        public int GetMapId() => current_map_id;
        public DATA? GetData(SceneObject item) => datas.Find(line => line.item == item);
        public DATA? GetFirstData() => datas.FirstOrDefault();
        public Type? GetType(TYPE kind) => types.Find(type => type.key == kind);

        public void Clear() => types.ForEach(type => type.Clear());
        public void Rebuild() => Build(current_map_id, keep: true);
        public void Refresh() => datas.ForEach(Paint);

        /// <param name="keep">The list stays scrolled as it is, and new orders come last: no line may move away under the pointer.</param>
        public void Build(int map, bool keep)
        {
            Clear();
            current_map_id = map;
            List<int> shown = keep ? [.. datas.Select(line => line.data?.id ?? 0)] : [];
            datas = [];
            var events = GuestOrder.Events(map);
            if (map == SceneTown.map_id && ActionGuestAdvertisment.IsOpen) datas.Add(AddChild(TYPE.ADVERTISEMENT, null));
            var orders = events.Where(saved => GuestOrder.Of(saved, map) != null);
            foreach (var saved in orders.OrderBy(PlaceAmongShown).ThenByDescending(GetRequestSortValue))
                datas.Add(AddChild(TYPE.ORDER, saved));
            foreach (var saved in events.Where(saved => ActionGuestKick.EndOf(saved) >= Now))
                datas.Add(AddChild(TYPE.KICK, saved));
            Refresh();
            empty.Active = datas.Count == 0;
            grid.Get<Flow>()!.LayoutNow();
            if (keep) scroll.RestrictWithinBounds(instant: false);
            else scroll.ResetPosition();
            scroll.UpdateScrollbars();

            int PlaceAmongShown(USER.Guest.EVENT saved) => shown.IndexOf(saved.id) is >= 0 and var place ? place : int.MaxValue;
        }

        int GetRequestSortValue(USER.Guest.EVENT saved) => GuestOrder.Of(saved, current_map_id)!.IsReady ? 1 : 0;

        DATA AddChild(TYPE kind, USER.Guest.EVENT? saved)
        {
            var item = GetType(kind)!.Instantiate(grid);
            item.Name = kind switch { TYPE.ADVERTISEMENT => "0", TYPE.ORDER => "1", TYPE.NONE => "2", _ => "3" };
            item.SiblingIndex = int.MaxValue;
            Show(item);
            item.Active = true;
            return new(item, kind, saved, kind == TYPE.ORDER ? GuestOrder.Of(saved!, current_map_id) : null);
        }

        /// <summary>Puts an empty line in a line's place.</summary>
        public void ChangeEmpty(DATA line) => Replace(line, AddChild(TYPE.NONE, null));

        /// <summary>Puts a guest's wait in a line's place.</summary>
        public void ChangeKick(DATA line, int guest)
        {
            var wait = GuestOrder.Events(current_map_id)
                .Find(saved => saved.id == guest && saved.data.ContainsKey(GuestKey.Kick));
            if (wait != null) Replace(line, AddChild(TYPE.KICK, wait));
        }

        void Replace(DATA old, DATA line)
        {
            datas[datas.IndexOf(old)] = line;
            line.item.SiblingIndex = old.item.SiblingIndex;
            old.item.Active = false;
        }

        public static void Show(SceneObject item) => Rest(item).Scale = Vector3.One;
        public static void Hide(SceneObject item) => Rest(item).Scale = Folded;
        public static void ShowTween(SceneObject item) => Rest(item).ScaleTo(Vector3.One, TweenSeconds);

        public static void HideTween(SceneObject item) =>
            Rest(item).ScaleTo(Folded, TweenSeconds).OnFinished(() => item.Active = false);

        static SceneObject Rest(SceneObject item)
        {
            var root = item.Find("wdg_root")!;
            root.KillTweens();
            return root;
        }

        /// <summary>Tells on an empty line from which level one more guest orders.</summary>
        public static void LockPaint(SceneObject item, GuestControlData control) =>
            item.GetWidgetHelper().SetText("txt_level", control.rank);

        public void KickUpdate()
        {
            long second = Now / TimeSpan.TicksPerSecond;
            if (datas.Exists(static line => line.type == TYPE.KICK && line.WaitLeft < 0)) Rebuild();
            else if (second != _secondShown)
                datas.FindAll(static line => line.type is TYPE.KICK or TYPE.ADVERTISEMENT).ForEach(Paint);
            _secondShown = second;
        }

        public void AdsRefresh()
        {
            if (datas.Find(line => line.type == TYPE.ADVERTISEMENT) is { } offer) Paint(offer);
        }

        void Paint(DATA line)
        {
            var widgets = line.item.GetWidgetHelper();
            if (line.data != null) OrderPainter.Portrait(widgets, current_map_id, line.data.id);
            if (line.order != null) PaintOrder(widgets, line.order);
            else if (line.type == TYPE.KICK) OrderPainter.Wait(widgets, line.WaitLeft);
            else if (line.type == TYPE.ADVERTISEMENT) AdvPaint(widgets);
        }

        static void PaintOrder(UIWidgetHelper widgets, GuestOrder order)
        {
            var reward = OrderReward.Of(order).WithBonuses(order).WithBuffs();
            widgets.SetAtlasImage("img_icon", order.Service?.resource).SetActive("img_success", order.IsReady)
                .SetActive("img_gold", reward.Gold > 0).SetText("txt_gold", $"{reward.Gold:#,#}")
                .SetActive("img_exp", reward.Exp > 0).SetText("txt_exp", $"{reward.Exp:#,#}")
                .SetActive("wdg_buff_mark_gold", OrderPainter.IsRaised(OrderPainter.Buffs.gold))
                .SetActive("wdg_buff_mark_exp", OrderPainter.IsRaised(OrderPainter.Buffs.exp));
            for (int i = 0; i < MostGoods; i++)
            {
                var good = order.Goods.Get(i);
                widgets.SetActive("wdg_request_", i, good != null);
                if (good != null) OrderPainter.Good(widgets, $"_{i}", good, OrderReward.BonusOf(good.id, order.Map));
            }
            OrderPainter.Beckon(widgets.GetObject("wdg_btn_scale")!.Find("button_yes")!, order.IsReady);
        }

        static void AdvPaint(UIWidgetHelper widgets)
        {
            var adv = GameSparksContents.Instance.purchase.adv;
            var rewards = RewardsOfTheDay;
            int next = Offer?.data_index ?? ActionGuestAdvertisment.WatchedToday;
            bool present = Offer != null, daily = next < rewards.Count;
            long wait = present ? 0 : (adv.cool_time - Now) / TimeSpan.TicksPerSecond;
            var reward = daily ? rewards[next] : adv.GetReward();
            string icon = AssetHelper.GetResource(reward.id);

            for (int i = 0; i < Rounds && daily; i++) OrderPainter.Round(widgets, $"_{i}", rewards[i], i, next);
            widgets.SetActive("wdg_0", daily).SetActive("wdg_1", !daily && present)
                .SetActive("wdg_2", !daily && !present)
                .SetAtlasImage("img_bonus_item", icon).SetText("txt_bonus_count", Figures.Number(reward.count))
                .SetActive("img_reward_view", daily || present)
                .SetAtlasImage("img_reward_icon", icon).SetText("txt_reward_count", Figures.Number(reward.count))
                .SetImageGray("img_button", !present).SetButtonEnable2("img_button", present)
                .SetActive("wdg_disable", !present)
                .SetText("txt_label", wait > 0 ? StringUtility.toTime((int)wait) : Localization.Get("order.ad.watch"));
            OrderPainter.Beckon(widgets.GetObject("img_button")!, present);
        }
    }
}
