using System.Numerics;
using Engine;
using TOWN;
using USER;

/// <summary>The mine's tools and finds that the player holds, and their sale for half their worth.</summary>
public class UIPopupMineStorage : Component
{
    [Record]
    public class SELL
    {
        const float GrowSeconds = .1f;
        static readonly Vector3 Shut = new(.01f, .01f, 1);

        public SceneObject main = null!;
        public int id, amount;

        Action? _sold;

        int Held => AssetHelper.GetCount(id);

        public int GetCost() => AssetHelper.GetSalePrice(id) * amount;

        public void Open(int id, Action? ok)
        {
            this.id = id;
            _sold ??= ok;
            main.Active = true;
            main.KillTweens();
            main.Scale = Shut;
            main.ScaleTo(1, GrowSeconds);
            main.Get<Engine.Widget>()!.Alpha = 0;
            main.Get<Engine.Widget>()!.FadeTo(1, GrowSeconds);
            main.GetWidgetHelper().SetText("txt_name", AssetHelper.GetName(id))
                .SetAtlasImage("img_icon", AssetHelper.GetResource(id));
            amount = Math.Max(Held / 2, 1);
            Count(0);
        }

        public void Count(int delta)
        {
            amount = Math.Clamp(amount + delta, 1, Math.Max(1, Held));
            main.GetWidgetHelper().SetText("txt_amount", Figures.Count(amount)).SetPrice("btn_sell", KZMType.Gold, GetCost())
                .Get<Button>("btn_plus").Interactive = amount < Held;
        }

        public void Ok()
        {
            if (Held < amount) return;
            AssetHelper.SetCount(id, Held - amount);
            GameEvent.Publish(GameEvent.BEHAVIOUR.GOLD_OBTAIN, 0, GetCost(),
                UIPosition.Instance.GetLocalPosition(main));
            _sold?.Invoke();
        }

        public void Close()
        {
            id = 0;
            main.Active = false;
        }
    }

    public SceneObject main = null!;
    public ReuseGrid list = null!;
    public SELL sell = new();
    public Vector3 tooltipOffset;

    TypedList<Item> Entries => field ??= new(list, FillData);

    static IEnumerable<Item> Held => User.me.barn2.data
        .Where(asset => asset.count > 0
            && GameDatabaseSearch.Material(asset.id) is { type: ItemData.TYPE.MINE, view: true })
        .Select(asset => new Item(asset.id, asset.count));

    public bool IsOpen() => main.Active;
    public void Close() => main.Active = false;

    public void Open()
    {
        sell.Close();
        main.Active = true;
        Entries.Show(Held);
    }

    static void FillData(UIWidgetHelper entry, Item asset)
    {
        entry.Name = $"{asset.id}";
        entry.SetAtlasImage("img_icon", AssetHelper.GetResource(asset.id)).SetText("txt_count", Figures.Number(asset.count));
    }

    public void OnSelect(SceneObject entry)
    {
        int id = Entries.ItemOf(entry).id;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(id)).AddLine()
            .AddContents(AssetHelper.GetInformation(id)).End().Show(entry, tooltipOffset);
    }

    public void OnSelectAny() => sell.Close();
    public void OnCount(int delta) => sell.Count(delta);

    public void OnOffer(SceneObject entry) => sell.Open(Entries.ItemOf(entry).id, () =>
    {
        Entries.Update(Held);
        Object.GetInParents<UIPopupMine>()!.ShowItems();
    });

    public void OnSell()
    {
        sell.Ok();
        sell.Close();
    }
}
