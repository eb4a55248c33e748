using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The pictures by which others may see the player (the template ProfilePanel).</summary>
public class UIPopupMypageProfile : Component
{
    /// <summary>The picture of the player's linked account.</summary>
    const int LinkedId = 3;
    const string LinkKey = "FB", LoadingPicture = "Profile_loading";

    [Record]
    public class LIST
    {
        public ScrollView scroll = null!;
        public UIRepeater grid = null!;
        public SceneObject fb_item = null!;

        IEnumerable<SceneObject> Items => grid.Object.Children.Where(item => item.Active).Append(fb_item);

        public void Build()
        {
            var resort = SceneTown.Instance.FindBuildingWorkResort();
            var rows = GameDatabase.Instance.profile_photos.Where(row => row.view)
                .OrderBy(IsLocked).ThenBy(row => row.sort);
            grid.Show(rows, (item, row) =>
            {
                bool isNew = !IsLocked(row) && row.subject.behaviour != GameEvent.BEHAVIOUR.NONE
                    && resort != null && !resort.check_profile_ids.Contains(row.id);
                if (isNew) resort!.check_profile_ids.Add(row.id);
                item.Object.Name = $"{row.id}";
                item.SetTexture("tex_0", PictureOf(row)).SetTexture("tex_1", PictureOf(row))
                    .SetActive("tex_1", IsLocked(row)).SetActive("img_new", isNew);
            });
            fb_item.Name = $"{LinkedId}";
            scroll.ResetPosition();
            MarkWorn();
            if (resort == null) return;
            resort.SaveProfileNew();
            resort.CheckBadges();
        }

        public void MarkWorn()
        {
            Mark("img_choice", Worn);
            DrawLinked();
        }

        public void Mark(string mark, int id)
        {
            foreach (var item in Items) item.GetWidgetHelper().SetActive(mark, StringUtility.GetID(item.Name) == id);
        }

        public void DrawLinked()
        {
            var item = fb_item.GetWidgetHelper().SetActive("img_gift", !IsLinked).SetActive("img_logo", !IsLinked)
                .SetActive("img_choice", IsLinked && Worn == LinkedId).SetActive("tex_0", IsLinked);
            if (IsLinked) item.SetTexture("tex_0", LinkedPicture());
        }
    }

    [Record]
    public class INFO
    {
        /// <summary>What is shown without a selection, and with one.</summary>
        public SceneObject[] items = [];
        public Button select_button = null!;

        public int selected_id { get; private set; }

        public void Select(int id)
        {
            var row = RowOf(id);
            selected_id = id;
            items[0].Active = row == null;
            items[1].Active = row != null;
            select_button.Interactive = id != Worn && !IsLocked(row);
            if (row != null)
                items[1].GetWidgetHelper().SetTexture("tex_icon", PictureOf(row)).SetText("txt_script", row.script);
        }
    }

    public LIST list = new();
    public INFO info = new();

    /// <summary>Another picture is worn.</summary>
    public readonly Subject<int> onRefreshProfile = new();
    /// <summary>The new pictures have been seen.</summary>
    public readonly Subject<int> onNewProfileRelease = new();

    static Info Player => User.me.info;
    static int Worn => Player.photo;
    static bool IsLinked => !string.IsNullOrEmpty(GameSparksContents.Instance.auth.GetExternalIDs(LinkKey));

    static ProfilePhotoData? RowOf(int id) => GameDatabase.Instance.profile_photos.Find(row => row.id == id);
    static bool IsLocked(ProfilePhotoData? row) => row == null || !User.me.record.Contains(row.subject);

    static Texture? PictureOf(ProfilePhotoData row) =>
        row.id == LinkedId ? LinkedPicture() : ProfileManager.Instance.GetNativeTexture(row.resource);

    static Texture? LinkedPicture()
    {
        ProfileManager.GetFacebookProfilePath(Player.photo_url, out string url, out string local);
        var picture = url == "" ? null
            : ProfileManager.Instance.downloader.LoadFromCacheOrDownload(Player.player_id, local, url, LinkedId, ProfileManager.Linked);
        return picture ?? ProfileManager.Instance.GetNativeTexture(LoadingPicture);
    }

    protected override void Awake() =>
        GameEvent.onProfileDownloadCompleted.Where(_ => Object.ActiveInTree).Subscribe(_ =>
        {
            list.DrawLinked();
            if (info.selected_id == LinkedId) info.Select(LinkedId);
        }).AddTo(this);

    public void Open()
    {
        list.Build();
        Select(Worn);
        onNewProfileRelease.OnNext(0);
    }

    void Select(int id)
    {
        list.Mark("img_edge", id);
        info.Select(id);
    }

    public void OnSelectProfile(SceneObject item)
    {
        int id = StringUtility.GetID(item.Name);
        if (id == info.selected_id) UIToast.Message(Localization.Get("355 Already selected."));
        else Select(id);
    }

    /// <summary>Accounts are linked in the options.</summary>
    public void OnSelectFaceBook()
    {
        if (IsLinked)
        {
            Select(LinkedId);
            return;
        }
        UIPopupRoot.Instance.Close();
        UIPopupRoot.Activate<UIPopupOption3>("town_option")?.OpenAccount();
    }

    public void OnPhotoSelect()
    {
        if (info.selected_id == Worn)
        {
            UIToast.Message(Localization.Get("364 Already in use."));
            return;
        }
        Player.Photo = info.selected_id;
        ProfileManager.Instance.Set(Player.player_id, Player.photo, Player.photo_url);
        list.MarkWorn();
        info.Select(Worn);
        onRefreshProfile.OnNext(0);
    }
}
