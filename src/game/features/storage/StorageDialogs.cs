using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A small window over a list of the storage. It is open while its object is active.</summary>
public abstract class UIStorageDialog : Component
{
    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public virtual void Close() => Object.Active = false;
    public void OnClose() => Close();

    /// <summary>Closes the first of them that is open. False when none is.</summary>
    public static bool CloseFirst(params UIStorageDialog[] dialogs)
    {
        if (Array.Find(dialogs, dialog => dialog.Object.Active) is not { } open) return false;
        open.Close();
        return true;
    }

    public static void CloseAll(params UIStorageDialog[] dialogs)
    {
        foreach (var dialog in dialogs) dialog.Close();
    }
}

/// <summary>What can be done with a stored building, beside its card. A button shows when it has an action.</summary>
public class UIPopupShopStorageMenu : UIStorageDialog
{
    const float Margin = 16;

    public Sprite background = null!;

    Action? sell_action, move_action, reform_action, preview_action;

    public UIPopupShopStorageMenu SetSellAction(Action? action) => With(sell_action = action, "btn_sell");
    public UIPopupShopStorageMenu SetMoveAction(Action? action) => With(move_action = action, "btn_move");
    public UIPopupShopStorageMenu SetReformAction(Action? action) => With(reform_action = action, "btn_reform");
    public UIPopupShopStorageMenu SetPreviewAction(Action? action) => With(preview_action = action, "btn_preview");

    UIPopupShopStorageMenu With(Action? action, string button)
    {
        Widgets.SetActive(button, action != null);
        return this;
    }

    /// <summary>Opens under a button, as far as the window has room.</summary>
    public void Open(SceneObject button)
    {
        Object.Active = true;
        background.Get<Flow>()!.LayoutNow();
        var size = new Vector3(background.Width, background.Height, 0);
        var page = new Vector3(Get<Widget>()!.Width, Get<Widget>()!.Height, 0);
        var room = (page - size) / 2 + new Vector3(Margin, Margin, 0);
        var wanted = Object.ToLocal(button.WorldPosition) - new Vector3(0, size.Y / 2 + Margin, 0);
        background.Object.Position = Vector3.Clamp(wanted, -room, room);
    }

    public void PlaySellAction() => Play(sell_action);
    public void PlayMoveAction() => Play(move_action);
    public void PlayReformAction() => Play(reform_action);
    public void PlayPreviewAction() => Play(preview_action);

    void Play(Action? action)
    {
        Close();
        action?.Invoke();
    }
}

/// <summary>Asks how many copies of a building are meant, from 1 up (the template CountDialog).</summary>
public abstract class UIStorageCountDialog : UIStorageDialog
{
    Action<int>? _confirm;

    public int current_count { get; private set; } = 1;
    public int max_count { get; private set; }
    protected BuildingData Building { get; private set; } = null!;

    public void Open(BuildingData data, int most, Action<int> confirm)
    {
        Building = data;
        max_count = most;
        _confirm = confirm;
        Object.Active = true;
        Widgets.SetText("txt_name", data.name).SetAtlasImage("img_icon", data.resource).SetGrade(data.grade)
            .SetText("txt_held", Figures.Count(most));
        Choose(1);
    }

    public override void Close()
    {
        _confirm = null;
        base.Close();
    }

    public void OnCountUp() => Choose(current_count + 1);
    public void OnCountDown() => Choose(current_count - 1);
    public void OnCountMax() => Choose(max_count);
    public void OnCountMin() => Choose(1);

    public void OnConfirm()
    {
        var confirm = _confirm;
        Close();
        confirm?.Invoke(current_count);
    }

    protected virtual void Refresh() => Widgets.SetText("txt_count", Figures.Number(current_count))
        .SetButtonEnable("img_prev", current_count > 1).SetButtonEnable("img_next", current_count < max_count);

    void Choose(int count)
    {
        current_count = Math.Max(1, Math.Min(count, max_count));
        Refresh();
    }
}

/// <summary>How many copies to sell, and for how much.</summary>
public class UIPopupShopStorageSell : UIStorageCountDialog
{
    /// <summary>
    /// Offers to sell up to so many copies from a shelf, or tells the player why they cannot be sold.
    /// </summary>
    /// <param name="sold">Hears how many were.</param>
    public void Open(Shelf shelf, BuildingData data, int most, Action<int> sold)
    {
        if (!shelf.CheckSell(data)) return;
        Open(data, most, count =>
        {
            if (shelf.Sell(data, count, Object)) sold(count);
        });
    }

    protected override void Refresh()
    {
        base.Refresh();
        Widgets.SetAtlasImage("img_cost", AssetHelper.GetResource((int)Building.sell.type))
            .SetText("txt_cost", $"{Building.sell.count * current_count:N0}");
    }
}

/// <summary>How many copies to reform.</summary>
public class UIPopupShopStorageReformSelect : UIStorageCountDialog;

/// <summary>The tab of the special storage into which all copies of a building go.</summary>
public class UIPopupShopStorageMove : UIStorageDialog
{
    public UIPagedTabs tabs = null!;

    List<Shelf> list = [];
    Action? move_action;

    /// <param name="moved">Hears where they went.</param>
    public void Open(Shelf source, int id, Action<Shelf> moved)
    {
        move_action = () => OnMoveBuild(id, source, moved);
        list = Shelf.Special.FindAll(shelf => shelf != source);
        Object.Active = true;
        Widgets.SetText("txt_moved",
            Localization.Format("stored.move_what", AssetHelper.GetName(id), source.Count(id)));
        tabs.Show(list, UIPopupShopStorageSpecial.PaintTab, tabs.Select);
        tabs.Select(0);
    }

    public override void Close()
    {
        move_action = null;
        base.Close();
    }

    public void OnMove()
    {
        move_action?.Invoke();
        USER.Archive.Instance.Flush();
    }

    void OnMoveBuild(int id, Shelf source, Action<Shelf> moved)
    {
        if (tabs.current >= list.Count || !source.MoveAll(id, list[tabs.current])) return;
        Close();
        moved(list[tabs.current]);
    }
}

/// <summary>The pictures of the special storage's tabs. What is picked counts only once it is confirmed.</summary>
public class UIPopupShopStorageSpecialTabSetting : UIStorageDialog
{
    public UIPagedTabs tabs = null!;
    public UIRepeater icon_list = null!;

    readonly Dictionary<Shelf, int> change_datas = [];
    List<Shelf> list = [];
    Action? _confirmed;

    static USER.BuildingStorage Saved => USER.User.me.building_storage;

    public void Open(int index, Action confirmed)
    {
        _confirmed = confirmed;
        change_datas.Clear();
        list = Shelf.Special;
        Object.Active = true;
        tabs.Show(list, Paint, OnTabSettingSelect);
        OnTabSettingSelect(index);
    }

    public void OnTabSettingSelect(int index)
    {
        tabs.Select(index);
        icon_list.Show(GameDatabase.Instance.special_storage_icons, (cell, icon) =>
        {
            cell.Object.Name = $"{icon.id}";
            cell.SetAtlasImage("img_icon", icon.resource).SetActive("img_select", icon.id == IconOf(list[index]));
        });
    }

    public void OnTabIconChange(SceneObject icon)
    {
        change_datas[list[tabs.current]] = StringUtility.GetID(icon.Name);
        OnTabSettingSelect(tabs.current);
    }

    public void OnTabIconChangeConfirm()
    {
        foreach (var (shelf, icon) in change_datas)
            if (Saved.GetIcon(shelf.Key) != icon) Saved.ChangeIcon(shelf.Key, icon);
        Close();
        _confirmed?.Invoke();
    }

    int IconOf(Shelf shelf) => change_datas.GetValueOrDefault(shelf, Saved.GetIcon(shelf.Key));

    void Paint(UIWidgetHelper cell, Shelf shelf)
    {
        cell.Object.Name = shelf.Key;
        cell.SetAtlasImage("img_icon", Shelf.IconOf(IconOf(shelf)) ?? UIPopupShopStorageSpecial.PlainIcon);
    }
}
