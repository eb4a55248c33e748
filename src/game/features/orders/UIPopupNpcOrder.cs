using Engine;
using R3;

namespace TOWN;

/// <summary>
/// Somebody asks for goods; what the player gets for them is the caller's affair:
/// <c>popup.Clear().SetDesc(text).AddRecipe(id, 2).CallbackOk(Thank).Open()</c>.
/// </summary>
public class UIPopupNpcOrder : UIPopupOfSelection
{
    public LIST list = new();

    readonly List<Item> recipes = [];
    string desc = "";
    Action? onOk;

    [Record]
    public class LIST
    {
        /// <summary>Its children are the slots of the goods.</summary>
        public SceneObject grid = null!;
        public SceneObject give_button = null!, adv_button = null!;
        public Label script = null!;

        public void Build(List<Item> goods)
        {
            OrderPainter.Goods(grid.Children, goods);
            OrderPainter.Beckon(give_button, AssetHelper.HaveItem(goods));
            SetAdvButton();
        }

        /// <summary>An advert in place of the goods is not on offer.</summary>
        public void SetAdvButton() => adv_button.Active = false;
    }

    protected override void Start() => GameEvent.onStorageUpdate.Where(_ => Running).Subscribe(_ => list.Build(recipes)).AddTo(this);

    public UIPopupNpcOrder Clear()
    {
        recipes.Clear();
        return SetDesc("").CallbackOk(null);
    }

    public UIPopupNpcOrder SetDesc(string value)
    {
        desc = value;
        return this;
    }

    public UIPopupNpcOrder AddRecipe(int id, int count) => AddRecipes([new(id, count)]);

    public UIPopupNpcOrder AddRecipes(IEnumerable<Item> values)
    {
        recipes.AddRange(values);
        return this;
    }

    public UIPopupNpcOrder CallbackOk(Action? ok)
    {
        onOk = ok;
        return this;
    }

    public void Open()
    {
        list.Build(recipes);
        list.script.Text = desc;
        Begin();
    }

    public void OnOrderResponse()
    {
        if (UIPopupBuyProduct.Check(recipes, Give, Open)) Give();
    }

    void Give()
    {
        foreach (var good in recipes) GameEvent.Use(good.id, good.count);
        Answer();
    }

    // Closed first: the caller may well ask for the next goods at once.
    void Answer()
    {
        var ok = onOk;
        onOk = null;
        OnClose();
        ok?.Invoke();
    }

    public void OnAdv() => RewardAdvertisement.ShowExtraReward(Answer, list.SetAdvButton);

    public void OnQuickRecipe(SceneObject item)
    {
        if (OrderPainter.GoodOf(item, recipes) is { } good) UIPopupItemDetail.Show(good, Open);
    }

    public void OnShowRecipeInfo(SceneObject item)
    {
        if (GameDatabaseSearch.Recipe(StringUtility.GetID(item.Name)) is not { } recipe) return;
        UIWidgetToolTip.Instance.Begin().AddTitle(recipe.name, false).AddLine().AddContents(recipe.script)
            .End().Show(item, OrderPainter.OverSlot);
    }
}
