using AzureClient;
using Engine;
using TOWN;
using USER;

// The pass belongs to another island: the player switches to that one, or moves the pass to this.
public partial class GameSparksSocialLink
{
    static readonly string[] PendingPurchases =
    [
        "android_purchase_data", "android_purchase_signature", "ios_purchase_data", "purchase_data",
        "vexa_purchase_reward_code", "purchase_data_last_time",
    ];

    string user_tag = "", switch_summary_player_id = "";

    // The single steps of a link, for a caller who has signed in with the pass himself.
    public void CheckAndLinkFacebookConnectGameSparks() => With(Rewarding, CheckAndLink);
    public void CheckAndLinkGooglePlayConnectGameSparks() => With(Platforms.google_play, CheckAndLink);
    public void SwitchFacebookConnect() => With(Rewarding, Switch);
    public void SwitchGooglePlayConnect() => With(Platforms.google_play, Switch);
    public void SwitchGameCenterConnect() => With(Platforms.game_center, Switch);
    public void TransferFacebook() => With(Rewarding, Transfer);
    public void TransferGooglePlay() => With(Platforms.google_play, Transfer);
    public void TransferGameCenter() => With(Platforms.game_center, Transfer);

    void With(SignIns.PlatformBase pass, Action step)
    {
        platform = pass;
        step();
    }

    void OfferChoice(AZData conflict)
    {
        var other = new Info();
        other.Load(new GameSparksData(conflict.GetObject("switchSummary_user_info") ?? new()));
        user_tag = conflict.GetString("switchSummary_user_tag") ?? "";
        switch_summary_player_id = other.player_id;
        UIPopupChoiceAccount.Popup()
            .SetInfo(User.me.info, true).SetTag(Auth.private_tag, true)
            .SetSelect(_ => OpenCheckTransferConfirm(Transfer, Finish), true)
            .SetInfo(other, false).SetTag(user_tag, false)
            .SetLastSeen(conflict.GetNumber("switchSummary_last_seen") ?? Time.UtcNow.Ticks, false)
            .SetSelect(_ => OpenCheckSwitchConfirm(Switch, Finish), false)
            .SetClose(Finish).Open();
    }

    void OpenCheckSwitchConfirm(Action onOk, Action onCancel) => UIPopupConfirm.Popup()
        .SetTitle(Localization.Get("782 Switch island")).SetSwitchMode(user_tag).SetOk(onOk).SetCancel(onCancel).Open();

    void OpenCheckTransferConfirm(Action onOk, Action onCancel) => UIPopupConfirm.Popup()
        .SetTitle(Localization.Format("780 Move {0}", social_name)).SetTransferMode(Auth.private_tag, social_name)
        .SetOk(onOk).SetCancel(onCancel).Open();

    void Transfer()
    {
        var request = new LogEventRequest_EXTERNAL_AUTH_TRANSFER().Set_type(platform.Tag).Set_token(platform.Token)
            .Set_request(platform.Ticket).Set_discconected_player_id(switch_summary_player_id);
        Exchange<LogEventResponse>(hear => request.Send(hear, NetworkHelper.Patience), reply =>
        {
            if (reply.HasErrors) Fail(reply);
            else Linked(reply.ScriptData?.GetObject("connect")?.GetObject("scriptData"));
        });
    }

    void Switch() => Exchange<AuthenticationResponse>(hear => platform.Connect(errorOnSwitch: false, hear), reply =>
    {
        // Without an answer it may have happened all the same: only signing in anew can tell.
        if (reply.HasErrors && reply.ErrorWord() != "timeout") Fail(reply);
        else RestartGame();
    });

    /// <summary>Loads whichever island this machine has now. Nothing of the one that is left goes along.</summary>
    public void RestartGame()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.SWITCH_USER, count: 1);
        platform.SignOut();
        foreach (string key in PendingPurchases) Preferences.Delete(key);
        NetEventManager.Instance.Restart();
        NetEventLoadUser.LeaveIsland();
    }
}
