using Engine;
using EVENT_DATA = GameSparksPhotoEvent.EVENT_DATA;
using PHOTO_DATA = GameSparksPhotoEvent.PHOTO_DATA;

namespace TOWN;

// The two tabs with pictures, and how those get here.
public partial class UIGamePhotoEvent
{
    const int PiecesShown = 3;

    readonly Dictionary<string, Texture> textures = [];

    /// <summary>The picture that is to be shown when it has come; another one that comes late is kept, but not shown.</summary>
    PHOTO_DATA? _awaited;
    /// <summary>What the open tab shows, once its picture has come or could not.</summary>
    (PHOTO_DATA Photo, bool Mine, Texture? Picture)? _drawn;
    readonly NextLook _others = new();

    void ShowTab(UIWidgetHelper? shown)
    {
        _awaited = null;
        _drawn = null;
        foreach (var tab in new[] { my_page, other_page }) tab.Object.Get<Widget>()!.Alpha = tab == shown ? 1 : 0;
        event_info_page.SetActive("img_tab_mine", shown == my_page).SetActive("img_tab_others", shown == other_page);
        if (shown != null) shown.SetTexture("tex_image", (Texture?)null).SetActive("tex_loading", true).SetActive("txt_missing", false).SetActive("wdg_info_root", false);
    }

    /// <summary>Shows somebody else's picture; a new one after a day, and the last one as long as there is no other.</summary>
    public void OpenPhotoPage()
    {
        if (State is not { } state)
        {
            Show(OthersTab);        // the contest has not been loaded yet
            return;
        }
        ShowTab(other_page);
        bool needed = state.load_data is not { id: not "" } || IsDue(state), waits = needed && Now - prev_load_time <= reload_interval;
        other_page.SetActive("wdg_event_on", !waits).SetActive("wdg_event_off", waits);
        if (waits) return;
        if (needed)
        {
            prev_load_time = Now;
            Contests.GET_NEW_PHOTO(main_event_id, data_container_id, _ => OpenPhotoPage());
            return;
        }
        NoteSeen(state);
        Show(state.load_data!, mine: false);
    }

    void NoteSeen(EVENT_DATA state)
    {
        state.hasNew = false;
        event_info_page.SetActive("img_new", false);
        RefreshBadge();
    }

    public void OpenMyPhotoPage()
    {
        if (State == null)
        {
            Show(OwnTab);
            return;
        }
        ShowTab(my_page);
        my_page.SetActive("wdg_desc", Mine == null).SetActive("wdg_event_joined", Mine != null);
        if (Mine is not { } mine)
        {
            event_info_page.SetActive("img_new", State is { hasNew: true });
            var pieces = EventItems.Of(main_event_id).Select(item => item.id).Distinct().ToList();
            for (int i = 0; i < PiecesShown; i++)
            {
                my_page.SetActive("img_event_building_", i, i < pieces.Count);
                if (i < pieces.Count) my_page.SetAtlasImage("img_event_building_", i, AssetHelper.GetLastResource(pieces[i]));
            }
            return;
        }
        Show(mine, mine: true);
        NoteSeen(mine);
    }

    void NoteSeen(PHOTO_DATA mine)
    {
        event_info_page.SetActive("img_new", State is { hasNew: true });
        if (mine.view_new > 0 || mine.visit_new > 0 || mine.score_new > 0) Contests.CLEAR_NEW(main_event_id, data_container_id);
    }

    /// <summary>Others look at the picture, and its owner may take another name, while the game is open.</summary>
    public override void OnUpdated()
    {
        if (_drawn is not { } shown || !Esc() || !_others.TakeTurn()) return;
        Contests.LOAD_MY_DATA(main_event_id, data_container_id, state =>
        {
            if (state != null && _drawn == shown && Object.ActiveInTree) Renew();
        }, net_block: false);
    }

    /// <summary>The open tab as things are now. The same picture, or the lack of it, stays before the player's eyes, and the buttons under his finger.</summary>
    void Renew()
    {
        if (_drawn is not (var shown, var mine, var picture) || State is not { } state) return;
        var now = mine ? Mine : state.load_data;
        if (now == null || (now.id, now.version) != (shown.id, shown.version) || !mine && IsDue(state))
        {
            OpenTab(mine ? OwnTab : OthersTab);
            return;
        }
        Draw(now, mine, picture);
        // It may be within reach by now.
        if (picture == null) Show(now, mine);
        if (mine) NoteSeen(now);
        else NoteSeen(state);
    }

    void Show(PHOTO_DATA photo, bool mine)
    {
        _awaited = photo;
        Load(photo, mine, picture =>
        {
            if (_awaited == photo && Object.ActiveInTree) Draw(photo, mine, picture);
        });
    }

    void Draw(PHOTO_DATA photo, bool mine, Texture? picture)
    {
        _drawn = (photo, mine, picture);
        var tab = mine ? my_page : other_page;
        tab.SetTexture("tex_image", picture).SetActive("txt_missing", picture == null)
            .SetActive("tex_loading", false).SetActive("wdg_info_root", true)
            .SetTexture("tex_user_icon", ProfileManager.Instance.Get(photo.id, photo.photo, photo.photo_url))
            .SetText("txt_name", mine ? UserHelper.GetName() : photo.name).SetText("txt_tag", TagsOf(photo))
            .SetText("txt_count", Figures.Number(photo.score));
        if (mine) tab.SetText("txt_count_view", Figures.Number(photo.view)).SetText("txt_count_visit", Figures.Number(photo.visit));
        else
        {
            bool liked = State!.give_score;
            tab.SetActive("img_like_button_enabled", !liked).SetActive("img_like_button_disabled", liked);
            DrawReward(tab, liked ? null : Tuning.like_reward);
        }
    }

    static string TagsOf(PHOTO_DATA photo) => string.Join(", ", photo.tags.Select(tag =>
        GameDatabase.Instance.event_themeshare_tags.Find(row => row.id == tag) is { } known ? GameDatabase.Instance.language[known.string_id] : $"{tag}"));

    /// <summary>A neighbour's is one of the game's own; a player's is on this machine, when it has this version, else in the storage.</summary>
    void Load(PHOTO_DATA photo, bool mine, Action<Texture?> loaded)
    {
        if (photo.picture != "")
        {
            loaded(Resources.Load<Texture>(photo.picture));
            return;
        }
        string key = GetLocalFileID(data_container_id, mine);
        bool kept = photo.id != "" && Preferences.Text(key) == photo.id
            && Preferences.Long(GetLocalVersionID(data_container_id, mine)) == photo.version;
        if (kept && (textures.GetValueOrDefault(key) ?? FromDisk(key)) is { } known) loaded(textures[key] = known);
        else FirebaseStorageDownloader.RequestTexure(PathOf(main_event_id, photo.id), picture => loaded(Keep(picture)), why =>
        {
            Log.Info($"No contest picture of {photo.name}: {why}");
            loaded(null);
        });

        Texture Keep(Texture picture)
        {
            using var pixels = Snapshot.Of(picture);
            try
            {
                Storage.Save(key + ".png", pixels.ToPng());
                Preferences.Set(GetLocalVersionID(data_container_id, mine), photo.version);
                Preferences.Set(key, photo.id);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Warning($"A contest picture was not kept: {e.Message}"); }
            return textures[key] = picture;
        }
    }

    static Texture? FromDisk(string key)
    {
        try { return Storage.Load(key + ".png") is { Length: > 0 } file ? Texture.FromBytes(key, file) : null; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A contest picture could not be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Where the storage has a player's picture.</summary>
    public static string PathOf(int event_id, string player) => $"events/{event_id}/{IDHelper.GetScreenShotID(player)}.png";

    /// <summary>A like is paid once, when the back end has counted it.</summary>
    public void GiveScore()
    {
        if (State is not { load_data: { } liked, give_score: false }) return;
        // The next contest may take the page before the answer comes.
        int contest = main_event_id;
        Contests.GIVE_SCORE(contest, data_container_id, state =>
        {
            Renew();
            if (state == null)
            {
                UIToast.Message(Localization.Get("net.no_answer"));
                return;
            }
            Pay(Tuning.like_reward);
            GameSparksPhotoEvent.ReceiptLike(contest, liked);
        });
    }

    public void VisitTown()
    {
        if (State?.load_data is not { } photo)
        {
            UIToast.Message(Localization.Get("862 This does not work right now."));
            return;
        }
        Contests.VISIT_TOWN(main_event_id, data_container_id);
        GameSparksContents.Instance.visit.VISIT_TOWN5(photo.id, GameSparksVisit.AnyMap);
    }
}
