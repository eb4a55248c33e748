using System.Collections;
using AzureClient;
using Engine;

namespace TOWN;

// The older page of notices that are pictures, a button each. Nothing opens it by itself.
public partial class UIPopupNotice
{
    const int PictureWidth = 532, ButtonStep = 100;
    const string Folder = "notices/";

    /// <summary>The first button, from which the others are copied.</summary>
    public SceneObject notice_btn = null!;
    public Picture notice_image = null!;
    /// <summary>Shown while a picture loads.</summary>
    public SceneObject proxyImage = null!;
    public ScrollView scrollView = null!;
    public SceneObject server_page = null!;

    [Runtime] public List<SceneObject> btns = [];
    [Runtime] public List<AZData> datas = [];
    [Runtime] public int selectedIndex, btnIndex;

    readonly Dictionary<int, Texture> noticeTextures = [];

    static string SeenKey(int index) => $"new_mark_enable_{index}";
    string CodeOf(int index) => datas[index].GetString("code") ?? "";

    public void OpenServerPage()
    {
        scroll_list.Close();
        server_page.Active = true;
        StartRoutine(RequestNotice());
    }

    public IEnumerator RequestNotice()
    {
        List<AZData>? result = null;
        new LogEventRequest().SetEventKey("LOAD_NOTICE")
            .Send(reply => result = reply.ScriptData?.GetGSDataList("result") ?? [], NetworkHelper.Patience);
        while (result == null) yield return null;
        datas = result;
        if (datas.Count == 0) yield break;
        MakeNoticeButton();
        SetButtonsNewMark();
        selectedIndex = 0;
        btnIndex = 0;
        RequestImageURL(CodeOf(0));
        RequestBtnURL();
    }

    void MakeNoticeButton()
    {
        if (btns.Count == 0) btns.Add(notice_btn);
        string name = notice_btn.Name.Split('_')[0];
        while (btns.Count < datas.Count) btns.Add(notice_btn.Copy(notice_btn.Parent!));
        foreach (var (index, button) in btns.Index())
        {
            button.Name = $"{name}_{index}";
            button.Active = index < datas.Count;
            button.Position = notice_btn.Position with { Y = notice_btn.Position.Y - ButtonStep * index };
        }
    }

    void SetButtonsNewMark()
    {
        for (int i = 0; i < datas.Count; i++)
            if (Preferences.Text(SeenKey(i)) != CodeOf(i)) btns[i].GetWidgetHelper().SetImageEnable("img", true);
    }

    void ShowNewMark(bool isShow, int index)
    {
        btns[index].GetWidgetHelper().SetImageEnable("img", isShow);
        if (!isShow) Preferences.Set(SeenKey(index), CodeOf(index));
    }

    public void OnClick(SceneObject item)
    {
        int index = StringUtility.GetIndex(item.Name);
        if (index < 0 || index >= datas.Count) return;
        selectedIndex = index;
        if (noticeTextures.TryGetValue(index, out var kept)) SetNoticeImage(kept, true);
        else
        {
            proxyImage.Active = true;
            notice_image.Object.Active = false;
            RequestImageURL(CodeOf(index));
        }
    }

    void RequestImageURL(string name)
    {
        int asked = selectedIndex;
        DownLoadImage(name, picture =>
        {
            if (asked != selectedIndex) return;
            SetNoticeImage(picture, false);
            ShowNewMark(false, selectedIndex);
        });
    }

    void SetNoticeImage(Texture picture, bool alreadyHave)
    {
        notice_image.Texture = picture;
        notice_image.Size = new(PictureWidth, picture.Height);
        notice_image.Object.Active = true;
        proxyImage.Active = false;
        scrollView.ResetPosition();
        if (!alreadyHave) noticeTextures[selectedIndex] = picture;
    }

    // The buttons fill one after another.
    void RequestBtnURL()
    {
        if (datas.ElementAtOrDefault(btnIndex) is not { } record) return;
        btns[btnIndex].GetWidgetHelper().SetText("txt_title", record.GetString("title"));
        DownLoadImage(record.GetString("btn") ?? "", picture =>
        {
            btns[btnIndex].GetWidgetHelper().SetTexture("tex_button", picture);
            btnIndex++;
            RequestBtnURL();
        });
    }

    static void DownLoadImage(string name, Action<Texture> done)
    {
        if (!AnniversaryIcon.IsBareName(name) || RemotePicture.AddressOf(Folder + name) is not { } address) return;
        FirebaseStorageDownloader.RequestTexureFromHosting(address, (picture, _) => done(picture),
            why => Log.Warning($"No notice {name}: {why}"));
    }
}
