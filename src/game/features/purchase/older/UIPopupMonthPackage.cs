using Engine;

namespace TOWN;

/// <summary>The month's packages in one row, with a choice of those that begin with gold or with cash.</summary>
public class UIPopupMonthPackage : UIPopup
{
    public enum view_type { ALL, GOLD, CASH }

    public ScrollView root = null!;
    public SORT sort = new();

    List<PurchaseData> datas = [];

    public override void Open()
    {
        sort.Close();
        PopupSetting();
        Begin();
    }

    public void PopupSetting()
    {
        var tables = GameDatabase.Instance;
        datas = [.. tables.gold_packages.Concat(tables.cash_packages)
            .Where(package => sort.type == view_type.ALL || IsGold(package) == (sort.type == view_type.GOLD))
            .Select(package => package.AtLevel(UserHelper.GetRank()))];
        sort.ViewSetting();
        ViewSetting();
        root.ResetPosition();
    }

    static bool IsGold(PurchaseData package) => package.values is [{ id: (int)KZMType.Gold }, ..];

    public void ViewSetting() =>
        Widgets.ShowOffers(datas, OnBuyPackage, GameSparksContents.Instance.purchase.GetPurchasable, Paint);

    static void Paint(UIWidgetHelper card, PurchaseData package)
    {
        var colours = ColorPool.Instance.package;
        card.SetImageColor("img_title_back", IsGold(package) ? colours.yellow : colours.blue)
            .SetImageColor("img_title_back2", IsGold(package) ? colours.yellow2 : colours.blue2)
            .SetText("txt_sell", Localization.Get("371 Sold out this month"));
    }

    public void OnBuyPackage(SceneObject card) =>
        Checkout.Buy(this, datas.OfCard(card), OfferCheck.Monthly, ViewSetting, Checkout.LogPackage);

    public void OnOpenSort() => sort.Open(OnSelectSort);
    public void OnCloseSort() => sort.Close();

    public void OnSelectSort(view_type view)
    {
        sort.Close();
        if (view == sort.type) return;
        sort.type = view;
        PopupSetting();
    }

    public override void OnClose()
    {
        if (!PurchaseManager.instance.IsPurchasing()) Close();
    }

    public override void Esc()
    {
        if (sort.select_main.Active) sort.Close();
        else Close();
    }

    [Record]
    public class SORT
    {
        [Runtime] public view_type type;
        /// <summary>The panel of choices, and the button that shows the chosen one.</summary>
        public SceneObject select_main = null!, view = null!;
        public UIRepeater root = null!;

        public static string GetIcon(view_type view) => view switch
        {
            view_type.GOLD => AssetHelper.GetResource((int)KZMType.Gold),
            view_type.CASH => AssetHelper.GetResource((int)KZMType.BlueStone),
            _ => "icon_all_s",
        };

        public static string GetName(view_type view) =>
            Localization.Get(view switch { view_type.GOLD => "207 Gold", view_type.CASH => "685 Cash", _ => "28 All" });

        static UIWidgetHelper Fill(UIWidgetHelper line, view_type view) =>
            line.SetAtlasImage("img_icon", GetIcon(view)).SetText("txt_desc", GetName(view));

        public void ViewSetting() => Fill(view.GetWidgetHelper(), type);
        public void Close() => select_main.Active = false;

        public void Open(Action<view_type> chosen)
        {
            select_main.Active = true;
            root.Show(Enum.GetValues<view_type>(), (line, choice) =>
                Fill(line, choice).SetActive("img_select", choice == type)
                    .SetListener("btn_view", () => chosen(choice)));
        }
    }
}
