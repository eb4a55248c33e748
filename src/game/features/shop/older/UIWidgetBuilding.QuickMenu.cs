using System.Collections;
using Engine;

namespace TOWN;

// What the build button had in its first form: a menu of categories, and a mark with two looks.
public partial class UIWidgetBuilding
{
    public const int MyShopLevel = 26;
    const float PunchSize = .5f, PunchSeconds = .2f, ButtonInterval = .05f;

    public SceneObject build_menu = null!;
    /// <summary>Each is named by its category.</summary>
    public SceneObject[] category_buttons = [];
    public Label count_label = null!, accent_label = null!;

    /// <summary>The levels at which the player has been to the shop.</summary>
    readonly List<int> check_build_list = [];

    public void OnClick() => check_build_list.AddOnce(UserHelper.GetRank());

    /// <summary>A level that brings no building counts as seen.</summary>
    void UpdateBuilding(int level)
    {
        if (UserHelper.GetRank() == level && !IsNewBuilding(level)) check_build_list.AddOnce(level);
    }

    static bool IsNewBuilding(int level) =>
        GameDatabase.Instance.playerLevels.Exists(row => row.level == level && row.building > 0);

    public static int GetBuildCount(int id) => Math.Max(0,
        BuildingHelper.GetBuildTotal(UserHelper.GetRank(), UserHelper.GetTownRank(), id)
        - SceneTown.Instance.GetBuildingCount(id));

    public void OnCategoryOpen()
    {
        OnCategoryClose();
        build_menu.Active = true;
        CategoryCountSetting();
        StartRoutine(_CategoryOpen());
    }

    IEnumerator _CategoryOpen()
    {
        foreach (var button in category_buttons) button.Active = false;
        foreach (var button in category_buttons)
        {
            button.Active = true;
            button.CompleteTweens();
            button.PunchScale(new(PunchSize, PunchSize, 0), PunchSeconds, elasticity: -1);
            yield return ButtonInterval;
        }
    }

    public void CategoryCountSetting()
    {
        foreach (var button in category_buttons)
        {
            int id = StringUtility.GetID(button.Name), count = id == StoreTab.DecoCategory ? 0 : GetBuildCount(id);
            button.GetWidgetHelper().SetActive("img_mark", count > 0).SetText("txt_count", Figures.Number(count));
        }
    }

    public void OnCategorySelect(SceneObject button)
    {
        if (!SceneTown.done) return;
        int category = StringUtility.GetID(button.Name);
        UIPopupRoot.Instance.Open("town_build")?.Get<UIPopupBuild>()?.OnCategoryShortcuts(category);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_OPEN, category, 1);
        OnCategoryClose();
    }

    public void OnCategoryClose()
    {
        StopRoutines();
        build_menu.Active = false;
    }

    /// <summary>The mark beats while there are new buildings, and stands still as a counter otherwise.</summary>
    public void WidgetBadgeAccentSetting()
    {
        bool accent = AccentBuildList.Count > 0;
        badge.Get<Sprite>()!.Image = accent ? "news" : "news3";
        count_label.Object.Active = !accent;
        accent_label.Object.Active = accent;
        badge.Get<TweenScale>()!.Enabled = accent;
        if (!accent) badge.Scale = System.Numerics.Vector3.One;
    }

    public void SetBadgeActive(bool active) => badge.Active |= active;

    /// <summary>Whether the personal shop has a new day's offers.</summary>
    public static bool CheckMyshop() =>
        UserHelper.GetRank() >= MyShopLevel && GameSparksContents.Instance.purchase.my_shop.IsTimeout();
}
