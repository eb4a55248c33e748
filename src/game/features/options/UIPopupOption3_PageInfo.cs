using Engine;
using R3;
using USER;

namespace TOWN.OPTION;

/// <summary>The two faces of a pass's button.</summary>
[Record]
public class SocialButton
{
    public SceneObject linked_button = null!, unlinked_button = null!;

    public bool IsLinked { get; private set; }

    UIWidgetHelper Shown => (IsLinked ? linked_button : unlinked_button).GetWidgetHelper();

    public SocialButton SetLinked(bool linked)
    {
        linked_button.Active = IsLinked = linked;
        unlinked_button.Active = !linked;
        return this;
    }

    public SocialButton RefreshMark(bool active) => With("img_mark", active);
    public SocialButton RefreshRewardMark(bool has_reward) => With("img_gift", has_reward);

    SocialButton With(string image, bool active)
    {
        Shown.SetActive(image, active);
        return this;
    }
}

/// <summary>Who the player is, his passes, the ways to the support, and the deletion of the account.</summary>
public class UIPopupOption3_PageInfo : UIPageOption
{
    public SceneObject social_warning_root = null!, question_root = null!, delete_root = null!;
    public SocialButton social_button_facebook = new(), social_button_google = new();

    Action<bool>? onSocialWarningCallback;

    static GameSparksAuth Auth => GameSparksContents.Instance.auth;
    static GameSparksSocialLink Links => GameSparksContents.Instance.social_link;
    UIWidgetHelper Widgets => root.GetWidgetHelper();

    protected override void Start() =>
        GameEvent.onProfileManagerUpdate.Where(_ => root.ActiveInTree).Subscribe(_ => PrintUserInfo()).AddTo(this);

    public override void OnOpen()
    {
        PrintUserInfo();
        PrintVersion();
        PrintSocial();
        PrintFolder();
    }

    /// <summary>Whoever plays alone has his island, and any pass, in one folder.</summary>
    void PrintFolder() => Widgets.SetActive("txt_folder", !AzureSettings.IsShared)
        .SetText("txt_folder", Localization.Format("account.folder", Storage.Root));

    public override void OnClose() => social_warning_root.Active = question_root.Active = delete_root.Active = false;

    public override bool Esc()
    {
        if (question_root.Active || !social_warning_root.Active)
            return !OptionFlow.CloseFirst(question_root, delete_root);
        OnSocialWarningCancel();
        return false;
    }

    public void PrintUserInfo() => Widgets
        .SetText("txt_name", User.me.info.Name)
        .SetText("txt_tag", Auth.private_tag.ToLowerInvariant())
        .SetTexture("tex_icon", UserHelper.GetPhoto());

    public void PrintVersion() => Widgets
        .SetText("txt_client", Device.Version)
        .SetText("txt_server", GameDatabase.server_data.server)
        .SetText("txt_bundle", Auth.isBeta || AzureSettings.PreviewBuild ? $"bundle {ApplicationInfo.BundleVersion}" : "");

    /// <summary>There is no such page in Japanese.</summary>
    public void PrintFAQ() => Widgets.SetActive("btn_faq", Addresses.Has(Addresses.Site) && Helper.Language != "Japan");

    public void InitFacebook()
    {
        FacebookManager.KeepPhotoInStep();
        PrintUserInfo();
        PrintSocial();
    }

    public void PrintSocial()
    {
        bool unprotected = AzureSettings.IsShared && !Auth.ContainsExternalIDs("FB", "GY");
        social_button_google.SetLinked(Auth.ContainsExternalIDs("GY")).RefreshMark(unprotected);
        social_button_facebook.SetLinked(Auth.ContainsExternalIDs("FB")).RefreshMark(unprotected)
            .RefreshRewardMark(!FacebookManager.Instance.facebook_link_rewarded);
        if (parent != null) parent.RefreshBadge();
    }

    public void OnLinkWithFacebook() => Links.LinkFacebook(InitFacebook);
    public void OnUnlinkWithFacebook() => Links.UnlinkFacebook(InitFacebook, ShowSocialWarningMessage);
    public void OnLinkWithGooglePlay() => Links.LinkGooglePlay(PrintSocial);
    public void OnUnlinkWithGooglePlay() => Links.UnlinkGooglePlay(PrintSocial, ShowSocialWarningMessage);
    public void OnLinkWithGameCenter() => Links.LinkGameCenter(PrintSocial);
    public void OnUnlinkWithGameCenter() => Links.UnlinkGameCenter(PrintSocial, ShowSocialWarningMessage);

    public void ShowSocialWarningMessage(Action<bool> onOk)
    {
        if (!AzureSettings.IsShared)
        {
            onOk(true);
            return;
        }
        onSocialWarningCallback = onOk;
        social_warning_root.Active = true;
    }

    public void OnSocialWarningOk() => OnSocialWarning(true);
    public void OnSocialWarningCancel() => OnSocialWarning(false);

    void OnSocialWarning(bool result)
    {
        var waiting = onSocialWarningCallback;
        onSocialWarningCallback = null;
        social_warning_root.Active = false;
        waiting?.Invoke(result);
    }

    public void OnOpenFAQ() => Helper.OpenFAQ();

    public void OnCopyUserId()
    {
        Window.Clipboard = Auth.private_tag;
        UIToast.Message(Localization.Get("289 Copied."));
    }

    public void OpenQuestionPopup() => question_root.Active = true;
    public void CloseQuestionPopup() => question_root.Active = false;

    public void OnSendQuestion(SceneObject button)
    {
        Helper.SendQuestion(StringUtility.GetIndex(button.Name));
        CloseQuestionPopup();
    }

    public void OnDeleteAccount()
    {
        delete_root.Active = true;
        delete_root.Get<UIPopupAccountDelete>()!.Open();
    }
}
