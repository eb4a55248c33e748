using Engine;
using R3;

namespace TOWN;

/// <summary>Takes the picture for a photo contest, lets the player choose its tags and sends it to the storage.</summary>
public class UIPageCaptureEvent : UIPageCapture
{
    /// <summary>The height at which pictures are stored; their width follows their form.</summary>
    public static int SAVE_IMAGE_HEIGHT = 384;
    /// <summary>The contest of the last picture.</summary>
    public static int MainEventID;

    /// <summary>Carries the chosen tags of a picture that has been stored, or null when it could not be.</summary>
    public static Subject<List<int>?> OnComplete { get; private set; } = new();

    static UIPageCaptureEvent() => World.Emptied += static () => OnComplete = new();

    /// <param name="main_event_id">The contest.</param>
    /// <param name="file_name">The name of the copy on this machine.</param>
    /// <param name="ui_item_name">Where the hub goes on after the picture.</param>
    public sealed record CAPTURE_DATA(int main_event_id, int data_container_id, string file_name, string ui_item_name);

    /// <summary>The tags to choose from, in groups.</summary>
    public UIRepeater groups = null!;
    public ScrollView tag_group_scrollview = null!;
    /// <summary>The places of the chosen tags. There are no more tags than places.</summary>
    public SceneObject[] selected_tags_ui = [];
    public SceneObject select_desc_label = null!;
    public UIWidgetHelper user_info_root = null!, send_button = null!;

    [Runtime] public CAPTURE_DATA? capture_data;

    readonly List<EventThemeshareTag> selected_tags = [];
    bool _sent, _subscribed;

    IEnumerable<EventThemeshareTag> Tags =>
        GameDatabase.Instance.event_themeshare_tags.Where(tag => tag.event_id == 0 || tag.event_id == capture_data?.main_event_id);

    public void OpenWithData(CAPTURE_DATA data)
    {
        capture_data = data;
        MainEventID = data.main_event_id;
        Open();
    }

    public override void Open()
    {
        if (capture_data is not { } entry) return;
        if (!_subscribed) GameEvent.onProfileManagerUpdate.Where(id => id == UserHelper.GetID() && Object.ActiveInTree).Subscribe(_ => DrawUser()).AddTo(this);
        _subscribed = true;
        _sent = false;
        selected_tags.Clear();
        StopRoutines();
        base.Open();
        // A contest is judged without names.
        UIWaterMark.Show(false);
        DrawTags();
        tag_group_scrollview.ResetPosition();
        DrawUser();
        UIGamePhotoEvent.DrawReward(send_button, GameSparksContents.Instance.photo_event.HasEventJoinReward(entry.data_container_id, entry.main_event_id)
            ? TownGlobalSetting.Instance.photo_event.event_join_reward : null);
    }

    void DrawUser() => user_info_root.SetTexture("tex_user", UserHelper.GetPhoto()).SetText("txt_name", UserHelper.GetName());

    void DrawTags()
    {
        groups.Show(Tags.GroupBy(tag => tag.type), (group, tags) =>
        {
            group.SetText("txt_title", GameDatabase.Instance.language[tags.Key]);
            group.Get<UIRepeater>("grid_tags").Show(tags, (button, tag) =>
            {
                button.Object.Name = NameOf(tag);
                bool chosen = selected_tags.Contains(tag);
                string text = TextOf(tag);
                button.SetActive("img_tag_normal", !chosen).SetActive("img_tag_select", chosen).SetText("txt_tag_normal", text).SetText("txt_tag_select", text);
            });
        });
        for (int i = 0; i < selected_tags_ui.Length; i++)
        {
            var slot = selected_tags_ui[i];
            slot.Active = i < selected_tags.Count;
            if (!slot.Active) continue;
            slot.Name = NameOf(selected_tags[i]);
            slot.GetWidgetHelper().SetText("txt_tag", TextOf(selected_tags[i]));
        }
        select_desc_label.Active = selected_tags.Count == 0;
    }

    static string NameOf(EventThemeshareTag tag) => $"{tag.type}_{tag.id}";
    static string TextOf(EventThemeshareTag tag) => GameDatabase.Instance.language[tag.string_id];

    /// <summary>Chooses the tag of a button, or gives it up; so does a press on its place.</summary>
    public void SelectTag(SceneObject button)
    {
        if (Tags.FirstOrDefault(tag => NameOf(tag) == button.Name) is not { } pressed) return;
        bool givenUp = selected_tags.Remove(pressed);
        if (!givenUp && selected_tags.Count >= selected_tags_ui.Length)
        {
            UIToast.Message(Localization.Get("708 Nothing more can be added."));
            return;
        }
        if (!givenUp) selected_tags.Add(pressed);
        DrawTags();
    }

    protected override Snapshot ScreenShot() => Town.Picture(BuildingHelper.GetPhotoFrame(CropRatio));

    public override void OnPreviewShare()
    {
        if (screen_shot == null || _sent) return;
        if (selected_tags.Count == 0)
        {
            UIToast.Message(Localization.Get("1777 Choose a tag first."));
            return;
        }
        var entry = capture_data!;
        int likes = GameSparksContents.Instance.photo_event.GetEventData(entry.data_container_id, entry.main_event_id)?.my_photo_data?.score ?? 0;
        if (likes == 0) Send(entry);
        else UIPopupMessageSystem.Set(Localization.Get("photo.entry"), null, Localization.Format("photo.replace", likes),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Send(entry));
    }

    void Send(CAPTURE_DATA entry)
    {
        if (screen_shot == null || _sent) return;
        if (!EventManager.Instace.CheckEvent(entry.main_event_id, SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank()))
        {
            UIToast.Message(Localization.Get("photo.over"));
            return;
        }
        byte[] file = Scaled(screen_shot);
        if (!Keep(entry, file)) return;
        _sent = true;
        List<int> tags = selected_tags.ConvertAll(tag => tag.id);
        GameSparksItem.NetBlockOn(1, NetWait.Unnoticed);
        FirebaseStorageUploader.Instance.RequestToUploadTexture(UIGamePhotoEvent.PathOf(entry.main_event_id, UserHelper.GetID()), file, () => End(tags), why =>
        {
            Log.Warning($"The contest picture was not stored: {why}");
            UIToast.Message(Localization.Get("862 This does not work right now."));
            End(null);
        });
    }

    void End(List<int>? tags)
    {
        GameSparksItem.NetBlockOff();
        OnPreviewClose();
        OnComplete.OnNext(tags);
    }

    static byte[] Scaled(Texture picture)
    {
        int width = (int)MathF.Round(CropRatio.X * SAVE_IMAGE_HEIGHT / CropRatio.Y);
        using var whole = Snapshot.Of(picture);
        using var small = whole.Scaled(width, SAVE_IMAGE_HEIGHT);
        return small.ToPng();
    }

    // Without its version the copy does not count until the back end has taken the entry.
    static bool Keep(CAPTURE_DATA entry, byte[] file)
    {
        Preferences.Delete(UIGamePhotoEvent.GetLocalVersionID(entry.data_container_id, mine: true));
        try { Storage.Save(entry.file_name + ".png", file); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The contest picture was not saved: {e.Message}");
            UIToast.Message(Localization.Get("862 This does not work right now."));
            return false;
        }
        return true;
    }

    protected override void Leave()
    {
        if (_sent) UIPageManager.Instance.Default();
        else UIPageManager.Instance.Open("view", capture_data);
    }
}
