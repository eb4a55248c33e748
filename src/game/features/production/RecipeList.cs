using Engine;
using USER;

namespace TOWN;

/// <summary>The row of recipe cards in the popup of a factory or workshop.</summary>
[Record]
public abstract class RecipeList
{
    const float Margin = 6;

    public ScrollView scroll = null!;
    public SceneObject item = null!;
    public float width_interval = 150;
    /// <summary>The recipe that is marked at the next opening; -1 for none.</summary>
    [Runtime] public int shortcuts_id = -1;
    [Runtime] public int SelectIndex = -1;
    /// <summary>The recipes that the player has reached since he last looked.</summary>
    [Runtime] public List<int> unlockable_list = [];
    /// <summary>The cards, in the order of the recipes.</summary>
    [Runtime] public List<SceneObject> list = [];

    readonly List<SceneObject> _made = [];
    List<RecipeData> _recipes = [];

    /// <summary>The card that a shortcut has marked; -1 for none.</summary>
    public int Marked { get; private set; }

    public static bool IsLocked(RecipeData recipe) => User.me.info.Rank < recipe.player_rank;

    public RecipeData RecipeOf(SceneObject card) => _recipes[list.IndexOf(card)];
    public int GetItemIndex(int recipe_id) => _recipes.FindIndex(recipe => recipe.id == recipe_id);
    public void SetNew(SceneObject card) => card.GetWidgetHelper().SetWidgetVisible("img_new", true);

    public void SetShortcuts(SceneObject card, bool active) =>
        card.GetWidgetHelper().SetWidgetVisible("wdg_button_accent", active);

    public void ShowMark(bool shown)
    {
        if (Marked >= 0) SetShortcuts(list[Marked], shown);
    }

    /// <summary>The player has done what the mark asks for.</summary>
    public void Unmark(SceneObject card)
    {
        SetShortcuts(card, false);
        if (Marked == list.IndexOf(card)) Marked = -1;
    }

    public void Build(List<RecipeData> recipes)
    {
        Pointer.Renew(scroll.Object);
        _recipes = recipes;
        SelectIndex = -1;
        Marked = GetItemIndex(shortcuts_id);
        shortcuts_id = -1;
        unlockable_list = [.. recipes.Where(IsNew).Select(recipe => recipe.id)];
        while (_made.Count < recipes.Count) _made.Add(Engine.Widget.AddChild(scroll.Object, item));
        foreach (var (i, card) in _made.Index()) card.Active = i < recipes.Count;
        list = _made[..recipes.Count];
        // A row that does not fill the panel stands in its middle. A list would put it to the left.
        float room = Math.Max(0, scroll.Panel.Width - 2 * Margin - recipes.Count * width_interval);
        if (room > 0) scroll.Bounds = scroll.Panel.Rect;
        else scroll.ForgetBounds();
        float first = Margin + (width_interval - scroll.Panel.Width + room) / 2;
        foreach (var (i, card) in list.Index())
        {
            card.Position = new(first + i * width_interval, 0, 0);
            FillData(card, recipes[i], i);
        }
        scroll.ResetPosition();
        BringIntoView(Marked);
    }

    static bool IsNew(RecipeData recipe) => !IsLocked(recipe) && !User.me.tutorial.HasUnlockRecipe(recipe.id)
        && !TownGlobalSetting.Instance.ignore_recipe_unlock_anim.list.Contains(recipe.id);

    protected virtual void FillData(SceneObject card, RecipeData recipe, int index)
    {
        bool locked = IsLocked(recipe);
        string icon = AssetHelper.GetResource(recipe.id);
        card.GetWidgetHelper().SetAtlasImage("img_icon", icon).SetImageGray("img_icon", locked)
            .SetText("txt_name", recipe.name)
            .SetWidgetVisible("img_lock", locked).SetText("txt_level", recipe.player_rank)
            .SetWidgetVisible("img_new", false)
            .SetActive("wdg_lock_open", false).SetActive("wdg_lock_open", unlockable_list.Contains(recipe.id))
            .SetAtlasImage("img_lock_open_icon", icon).SetText("txt_lock_open_name", recipe.name);
        SetShortcuts(card, index == Marked);
    }

    public void BringIntoView(int index)
    {
        float beyond = 2 * Margin + (index + 1) * width_interval - scroll.Panel.Width - scroll.Panel.ClipOffset.X;
        if (beyond > 0) scroll.MoveRelative(new(-beyond, 0));
    }
}
