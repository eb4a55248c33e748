using AzureClient;
using Engine;
using USER;

/// <summary>Takes over what the back end knows of the account, which it creates for a new player, and confirms this machine.</summary>
public class NetEventAccountDetail : NetEventBase
{
    /// <summary>The last good reply.</summary>
    public static AZData? data { get; private set; }

    /// <summary>What it notes of a player who has come back after a long time, for the record that is still to arrive.</summary>
    public static AZData? Return { get; private set; }

    /// <summary>Whether the back end offers anything that the game does not have already.</summary>
    public static bool HasDownloads => data.GetBooleanOrDefault("downloads");

    public override void Enter()
    {
        base.Enter();
        Ask(GameSparksHelpers.Request("ACCOUNT_DETAIL").SetEventAttribute("externalIDs", NetEventAuthenticCheck.ExternalIDs)
            .SetEventAttribute("createNewPlayer", Auth.token == "" ? 1 : 0), Take, IsBlocked);
    }

    static bool IsBlocked(LogEventResponse reply)
    {
        if (reply.Errors?.GetObject("BLOCKED") is not { } block) return false;
        if (block.GetString("type") == "server") TellAndQuit("461 Server maintenance", Localization.Get("start.maintenance"));
        else TellAndQuit("981 Blocked", block.GetString("type") == "personal"
            ? Localization.Format("980 Account {0} is blocked...", reply.ScriptData?.GetString("private_tag"), EndOf(block))
            : Localization.Get("462 This account is blocked."));
        return true;
    }

    static string EndOf(AZData block)
    {
        if (block.GetIntOrDefault("end_remain") is > 0 and var days) return Localization.Format("191 {0} left", days + Localization.Get("58 d"));
        long end = block.GetNumberOrDefault("end");
        return end > 0 ? $"{TimeZoneInfo.ConvertTimeFromUtc(DateTime.UnixEpoch.AddMilliseconds(end), Time.Zone):yyyy-MM-dd HH:mm}" : "";
    }

    void Take(AZData reply)
    {
        GameSparksContents.Instance.datas["player_script_data"] = data = reply;
        NetEventAuthenticCheck.TakePlayerId(reply);
        if (IsAnotherDevice(reply.GetString("deviceUniqueIdentifier")))
        {
            UISplashScreen.Instance.AskToRetry(Localization.Get("boot.elsewhere"), BeginAgain);
            return;
        }
        if (IsAnotherDevice(reply.GetString("lastDeviceUniqueIdentifier"))) GameSparksContents.Instance.save.RemoveAllLocalStorage();
        TakeAccount(reply);
        TakeSettings(reply);
        int oldest = reply.GetObject("versions").GetIntOrDefault("googleplay");
        int newest = reply.GetObject("versions").GetIntOrDefault("googleplay-newest");
        if (ApplicationInfo.AppVersion < oldest) TellAndQuit("451 Notice", Localization.Get("boot.outdated"));
        else if (ApplicationInfo.AppVersion < newest) OfferUpdate(reply.GetString("store") ?? "", () => AskForConsent(reply));
        else AskForConsent(reply);
    }

    /// <param name="store">The host's address for it. The other addresses come with a later step.</param>
    static void OfferUpdate(string store, Action goOn)
    {
        string title = Localization.Get("451 Notice"), news = Localization.Get("776 A new version is available.");
        if (store != "")
            Alerts.Show(title, news, SkipOrOpenStore, Localization.Get("1226 Update"), Localization.Get("4 Cancel"));
        else Alerts.Show(title, news, _ => goOn(), Localization.Get("3 OK"));

        void SkipOrOpenStore(int index) => (index == 0 && Addresses.Show(store, store) ? Window.Close : goOn)();
    }

    void AskForConsent(AZData reply)
    {
        if (reply.GetBooleanOrDefault("privatepolicy")) Complete();
        else Alerts.Show(Localization.Get("468 Privacy policy"), Localization.Get("469 Please agree to the privacy..."),
            OpenPrivatePolicy, Localization.Get("470 Agree"), Localization.Get("boot.quit"));
    }

    static bool IsAnotherDevice(string? device) => !string.IsNullOrEmpty(device) && device != PlatformBase.InstallationId;

    static void TakeAccount(AZData reply)
    {
        Auth.external_Ids = reply.GetObject("externalIds");
        Auth.event_rewards = reply.GetGSDataList("event_reward") ?? [];
        Auth.private_tag = reply.GetString("private_tag") ?? "";
        Auth.isBeta = reply.GetObject("segments")?.GetString("TYPE") == "TYPE_BETA";
        TOWN.InterstitialAdvertisement.next_ad_time = reply.GetNumberOrDefault("next_ad_time");
        TOWN.InterstitialAdvertisement.is_purchaser = reply.GetBooleanOrDefault("is_purchaser");
        FacebookManager.Instance.facebook_link_rewarded = reply.GetBooleanOrDefault("facerbookRewardIsRecived");
        User.me.NameIsBanned = reply.GetBooleanOrDefault("NAME_IS_BANNED");
    }

    static void TakeSettings(AZData reply)
    {
        var platform = reply.GetObject("platform") ?? new();
        GameDatabase.server_data.server = reply.GetString("server_ver") ?? "";
        GameDatabase.platformInfos = new()
        {
            admob_app_id = platform.GetString("admob_app_id_android") ?? "",
            admob_ad_unit_id = platform.GetString("admob_ad_unit_id_android") ?? "",
            firebase_storage_url = platform.GetString("firebase_storage_url") ?? "",
            web_client_id = platform.GetString("web_client_id") ?? "",
        };
        var levels = reply.GetObject("power_options")?.GetGSDataList("options") ?? [];
        GameDatabase.power_options = [.. levels.Select(PowerOptionsData.MakeOption)];
        GlobalPropertiesHelper.data = reply.GetObject("global")?.BaseData;
        GameEvent.onOptionApply.OnNext(Option.Instance);
    }

    void OpenPrivatePolicy(int index)
    {
        if (index == 0) Ask(new LogEventRequest_PRIVATEPOLICY_AGREE(), _ => Complete());
        else Window.Close();
    }

    void Complete() => Ask(new LogEventRequest_AUTHENTIC_COMPLETE()
        .Set_deviceUniqueIdentifier(PlatformBase.InstallationId)
        .Set_appVersion(Device.Version)
        .Set_os(Device.SystemName is { Length: > 0 } system ? system : "unknown"), reply =>
        {
            Auth.sns_notice = new GameSparksData(reply.GetObject("sns_notice") ?? new());
            Return = reply.GetObject("return_player_info");
            // Purchases that were validated but never booked go to the mailbox now.
            GameSparksHelpers.Request("BuyVirtualGoodResponse").Send(_ => Succeed(), NetworkHelper.Patience);
        });
}

public static class ApplicationInfo
{
    /// <summary>Version a.b.c as one number, in which each has three digits.</summary>
    public static int AppVersion { get; } = StringUtility.toVersionCode(Device.Version);

    /// <summary>Of the downloaded tables; empty while the game plays with its own.</summary>
    public static string BundleVersion { get; set; } = "";
}
