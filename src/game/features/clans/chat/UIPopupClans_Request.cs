using Engine;
using R3;

namespace TOWN;

/// <summary>The player picks the goods that he asks his clan for.</summary>
public class UIPopupClans_Request : UIPopup
{
    public const string Layout = "town_club_request";

    /// <summary>The thousands of the ids of each tab; the first lists all.</summary>
    static readonly int[] Categories = [-1, 33, 30, 31, 32, 34, 40];

    public ReuseGrid grid = null!;
    public UITabs tabs = null!;
    /// <summary>What stands at the side before and after goods are chosen.</summary>
    public SceneObject obj_empty = null!, obj_info = null!;

    int item_id;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    TypedList<RecipeData> Rows => field ??= new(grid, Fill);

    protected override void Awake() => tabs.onSelect = SelectTab;

    // A clan mate may send goods while the player chooses.
    protected override void Start() => GameEvent.onStorageUpdate.Where(_ => Running).Subscribe(_ => Rows.Refresh()).AddTo(this);

    public override void Open()
    {
        Begin();
        SelectTab(Math.Max(0, tabs.Current));
    }

    public void SelectTab(int _index)
    {
        item_id = 0;
        ShowChoice();
        // What the player has least of, he may need most.
        Rows.Show(GameDatabase.Instance.recipes.Where(row => IsOffered(row) && HasCategoryItem(_index, row.id))
            .OrderBy(row => AssetHelper.GetCount(row.id)).ThenBy(row => AssetHelper.GetRank(row.id)).ThenBy(row => row.id));
    }

    static bool IsOffered(RecipeData row) => row.view && row.club_request > 0 && row.player_rank <= UserHelper.GetRank()
        && !row.id.IsIDType(KZMType.Material);

    public static int GetCompareID(int _index) => Categories.ElementAtOrDefault(_index) is > 0 and var category ? category : -1;

    public static bool HasCategoryItem(int _index, int _id) =>
        _index == 0 || IDHelper.GetShelf(_id) == GetCompareID(_index);

    void Fill(UIWidgetHelper cell, RecipeData row) => cell.SetAtlasImage("img_icon", row.resource)
        .SetText("txt_count", Figures.Number(AssetHelper.GetCount(row.id))).SetImageVisible("img_select", row.id == item_id);

    public void OnSelectItem(SceneObject cell)
    {
        item_id = Rows.ItemOf(cell).id;
        Rows.Refresh();
        ShowChoice();
    }

    void ShowChoice()
    {
        var row = GameDatabaseSearch.Recipe(item_id);
        obj_empty.Active = row == null;
        obj_info.Active = row != null;
        Widgets.SetButtonEnable("btn_request", row != null);
        ShowPause();
        if (row != null) Widgets.SetText("txt_name", row.name).SetText("txt_request", Figures.Count(row.club_request))
            .SetAtlasImage("img_item", row.resource);
    }

    // The chat leads here only when goods may be asked for again; whoever comes another way sees when that is.
    void ShowPause()
    {
        var pause = Clans.cooltime;
        bool canAsk = pause.RecipeRequestAble(false);
        Widgets.SetActive("btn_request", canAsk).SetActive("wdg_event_end", !canAsk);
        if (canAsk) return;
        long end = pause.GetCooltimEndTime(pause.request_goods, TownGlobalSetting.Instance.clan.recipe_request_cooltime);
        Widgets.SetCountdown("txt_wait", Deadline.EpochMilliseconds(end, null), ShowPause);
    }

    public void OnRequest()
    {
        if (!Clans.cooltime.RecipeRequestAble(true)) return;
        if (GameDatabaseSearch.Recipe(item_id) is not { } row) return;
        var me = USER.User.me.info;
        FirebaseChat.Instance.SendGoodsRequest(me.Name, me.player_id, Clans.GetClanTag(), (int)Clans.clan_info.MyGrade(), row.id,
            row.club_request, () => GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_CHAT_GOODS_REQUEST, count: 1));
        Close();
    }
}
