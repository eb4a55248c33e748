using AzureClient;
using Engine;

namespace TOWN;

/// <summary>The notice board: the news that the operator has dated, and pages that explain the island's events.</summary>
public partial class UIPopupNotice : UIPopupBase
{
    const long FeedbackFrom = 1_646_092_800_000;

    /// <summary>One of the two pages.</summary>
    [Record]
    public class SCROLL
    {
        public SceneObject main = null!;
        public ScrollView? scroll;

        public virtual void Open(bool reset)
        {
            main.Active = true;
            if (reset && scroll != null) scroll.ResetPosition();
        }

        public void Close() => main.Active = false;
    }

    [Record]
    public class SCROLL_LIST : SCROLL
    {
        public UIRepeater item = null!;
        public SceneObject empty = null!;

        /// <summary>The rows and what they tell.</summary>
        public List<(SceneObject Row, AZData Notice)> Items { get; } = [];

        public long social_timestamp { get; private set; }
        public int social_version { get; private set; }

        public override void Open(bool reset)
        {
            base.Open(reset);
            if (reset) BuildSocialNotice();
        }

        void BuildSocialNotice()
        {
            Items.Clear();
            if (NetEventFirebaseRemoteConfig.notice is { } board)
            {
                social_version = board.GetIntOrDefault("version", 1);
                social_timestamp = board.GetNumberOrDefault("timestamp");
            }
            var shown = (NetEventFirebaseRemoteConfig.notice?.GetGSDataList("notices") ?? []).FindAll(IsShown);
            var rows = item.Show(shown, notice => notice.GetIntOrDefault("id"), (row, notice) => row
                .SetText("txt_title", Worded(notice.GetObject("title")!)).SetText("txt_infor", Worded(notice.GetObject("desc")!))
                .SetAtlasImage("img_icon", notice.GetString("icon") ?? "notice_board").SetActive("btn_link", notice.GetString("url") is not (null or ""))
                .SetTexture("tex_thumbnail", (Texture?)null));
            Items.AddRange(rows.Zip(shown));
            empty.Active = shown.Count == 0;
        }

        static bool IsShown(AZData notice)
        {
            long now = SyncTimeControl.Calendar.epoch_now;
            return notice.GetString("private") is var only && (string.IsNullOrEmpty(only) || only == Texts.Language)
                && notice.GetNumberOrDefault("start") <= now && now <= notice.GetNumberOrDefault("end", 1)
                && notice.GetObject("title")?.ContainsKey(Texts.Language) == true && notice.GetObject("desc") != null;
        }

        static string Worded(AZData texts) =>
            texts.GetString(Texts.Language) is { Length: > 0 } text ? text : texts.GetString("default") ?? "";
    }

    /// <summary>A button of the list page, and the panel that it shows on the other.</summary>
    [Record]
    public class ITEM
    {
        public SceneObject button = null!, panel = null!;
    }

    public SCROLL_LIST scroll_list = new();
    public SCROLL scroll_info = new();
    public List<ITEM> list = [];
    public SceneObject feedback_btn = null!;
    /// <summary>An address for each language, by its number.</summary>
    public List<string> feedback_urls = [];
    /// <summary>The login does not open the board.</summary>
    [Runtime] public bool IsConnectOpen;

    readonly Dictionary<string, Texture> notices_image_caches = [];
    readonly RemotePicture _pictures = new("notices", "town_notice_notices_");

    public void Open()
    {
        Begin();
        Preferences.Set(nameof(KZMEvent.NOTICE), Time.LocalNow.Ticks);
        feedback_btn.Active = server_page.Active = false;
        foreach (var entry in list) entry.panel.Active = false;
        scroll_list.Open(true);
        scroll_info.Close();
        LoadThumbnails(0);
        Preferences.Set("town_notice_timestamp", scroll_list.social_timestamp);
        GameEvent.Publish(GameEvent.BEHAVIOUR.CHECK_EXTERNAL_IDS);
    }

    // One after another. A board that has been opened again meanwhile has begun anew.
    void LoadThumbnails(int index)
    {
        if (scroll_list.Items.ElementAtOrDefault(index) is not ({ } row, { } notice)) return;
        string name = notice.GetString("thumbnail") ?? "";
        if (name == "" || notices_image_caches.TryGetValue(name, out var known) && Show(known)) LoadThumbnails(index + 1);
        else
            _pictures.Request(name, scroll_list.social_timestamp, picture =>
            {
                if (picture != null) notices_image_caches[name] = picture;
                if (scroll_list.Items.ElementAtOrDefault(index).Notice != notice) return;
                if (picture != null) Show(picture);
                LoadThumbnails(index + 1);
            });

        bool Show(Texture picture)
        {
            row.GetWidgetHelper().SetTexture("tex_thumbnail", picture);
            return true;
        }
    }

    public void OnSelect(SceneObject btn)
    {
        if (list.Find(entry => entry.button == btn) is not { } entry) return;
        scroll_list.Close();
        scroll_info.Open(true);
        entry.panel.Active = true;
    }

    public void OnBack()
    {
        foreach (var entry in list) entry.panel.Active = false;
        scroll_list.Open(false);
        scroll_info.Close();
    }

    public override void Esc()
    {
        if (scroll_info.main.Active) OnBack();
        else End(true);
    }

    public void OnClose() => End(true);
    public void Close() => End(true);

    public void OnShowSocial(SceneObject btn) =>
        OpenUrl(scroll_list.Items.Find(item => item.Row == btn).Notice?.GetString("url"));

    public void OnShowFacebook() => Addresses.Open("page_news");
    public void OnShowYoutube() => Addresses.Open("page_videos");
    public void OnShowNaverCafe() => Addresses.Open("page_forum");
    public void OnShowFeedback() => OpenUrl(feedback_urls.ElementAtOrDefault(GameDatabaseLanguage.GetCurrentLanguageEnum()));

    /// <summary>Only web and mail addresses can be opened.</summary>
    public void OpenUrl(string? url)
    {
        if (!string.IsNullOrEmpty(url)) Addresses.Show(url, url);
    }

    public static bool CheckFeedbackAble() => SyncTimeControl.Calendar.epoch_now > FeedbackFrom;
}
