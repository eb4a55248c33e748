using System.Collections;
using AzureClient;
using Engine;
using TOWN;
using TOWN.OPTION;
using USER;
using Platform = SignIns.PlatformBase;

/// <summary>
/// Links a pass to the island and removes it. However a flow ends, the caller's <c>onInitialize</c> runs, and
/// progress is saved again.
/// </summary>
public partial class GameSparksSocialLink : Component
{
    const float LongestSave = 10;

    Platform platform = null!;
    Action? onInitialize;

    static GameSparksAuth Auth => GameSparksContents.Instance.auth;
    static GameSparksSave Save => GameSparksContents.Instance.save;
    static FacebookManager Rewarding => FacebookManager.Instance;
    static PlatformManager Platforms => PlatformManager.Instance;

    string social_name => platform.Title;

    public void LinkFacebook(Action? onInitialize) => Link(Rewarding, "LinkFacebook", onInitialize);
    public void LinkGooglePlay(Action? onInitialize) => Link(Platforms.google_play, "LinkGoogleplay", onInitialize);
    public void LinkGameCenter(Action? onInitialize) => Link(Platforms.game_center, "LinkGameCenter", onInitialize);

    /// <summary>While the pass's reward is still to be had, this claims it instead.</summary>
    public void UnlinkFacebook(Action? onInitialize, Action<Action<bool>>? onIsLastLink)
    {
        if (Rewarding.facebook_link_rewarded) Unlink(Rewarding, "UnlinkFacebook", onInitialize, onIsLastLink);
        else
        {
            Begin(Rewarding, onInitialize);
            RequestFacebookConnectReward();
        }
    }

    public void UnlinkGooglePlay(Action? onInitialize, Action<Action<bool>>? onIsLastLink) =>
        Unlink(Platforms.google_play, "UnlinkGooglePlay", onInitialize, onIsLastLink);

    public void UnlinkGameCenter(Action? onInitialize, Action<Action<bool>>? onIsLastLink) =>
        Unlink(Platforms.game_center, "UnlinkGameCenter", onInitialize, onIsLastLink);

    public static bool IsLastSocialLink(string target) => !Auth.ContainsExternalIDs(target == "FB" ? "GY" : "FB");

    /// <summary>The answer to an alert that offers the store: its second button leads there.</summary>
    public static bool OpenStoreGooglaPlayGames(int index) => index == 1 && Addresses.Open(Addresses.Store);

    void Begin(Platform chosen, Action? ended)
    {
        platform = chosen;
        onInitialize = ended;
    }

    void Finish()
    {
        platform.SignOut();
        onInitialize?.Invoke();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CHECK_EXTERNAL_IDS, count: 0);
    }

    void Fail(string sentence)
    {
        UIToast.Message(sentence);
        Finish();
    }

    void Fail(AZTypedResponse reply) => Fail(Localization.Get(reply.ErrorWord() == "timeout" ? "net.no_answer"
        : "862 This does not work right now."));

    void Link(Platform chosen, string logged, Action? ended)
    {
        Begin(chosen, ended);
        if (platform.IsLinked)
        {
            Fail(Localization.Format("340 {0} is already linked.", social_name));
            return;
        }
        LogEvent.Send(logged);
        platform.Authenticate(signedIn =>
        {
            if (signedIn) CheckAndLink();
            else Finish();
        });
    }

    void CheckAndLink() => Exchange<AuthenticationResponse>(hear => platform.Connect(errorOnSwitch: true, hear), reply =>
    {
        if (!reply.HasErrors) Linked(reply.ScriptData);
        else if (reply.Errors?.GetString("errorOnSwitch") == "ACCOUNT_SWITCH") OfferChoice(reply.ScriptData ?? new());
        else Fail(reply);
    });

    void Linked(AZData? data)
    {
        Auth.external_Ids = data?.GetObject("externalIds") ?? Auth.external_Ids;
        Auth.user_name = platform.UserName;
        Finish();
        OptionFlow.Tell(social_name, Localization.Format("551 {0} is linked.", social_name),
            platform == Rewarding ? RequestFacebookConnectReward : null);
    }

    void Unlink(Platform chosen, string logged, Action? ended, Action<Action<bool>>? onIsLastLink)
    {
        Begin(chosen, ended);
        OptionFlow.Confirm("530 Unlink account", Localization.Format("528 Unlink {0}?", social_name), () =>
        {
            if (IsLastSocialLink(platform.Tag) && onIsLastLink != null) onIsLastLink(Decided);
            else Decided(true);
        });

        void Decided(bool unlink)
        {
            if (!unlink || !platform.IsLinked)
            {
                Finish();
                return;
            }
            LogEvent.Send(logged);
            var request = new SocialDisconnectRequest().SetSystemId(platform.Tag);
            Exchange<SocialDisconnectResponse>(hear => request.Send(hear, NetworkHelper.Patience), Unlinked);
        }
    }

    void Unlinked(SocialDisconnectResponse reply)
    {
        if (reply.HasErrors)
        {
            Fail(reply);
            return;
        }
        Auth.external_Ids = reply.ScriptData?.GetObject("externalIds");
        Finish();
        OptionFlow.Tell(social_name, Localization.Format("552 {0} is no longer linked.", social_name));
    }

    public void RequestFacebookConnectReward()
    {
        if (Rewarding.facebook_link_rewarded) Finish();
        else GameSparksContents.Instance.facebook_reward.FACEBOOK_GET_REWARD(Finish);
    }

    /// <summary>A request between two saves: what waits goes first, and nothing new follows before the reply.</summary>
    void Exchange<T>(Action<Action<T>> send, Action<T> answered)
    {
        GameSparksItem.NetBlockOn(0, NetWait.Unnoticed);
        StartRoutine(Run());

        IEnumerator Run()
        {
            Save.SaveNow();
            Archive.Instance.Run = false;
            yield return Save.Drain(LongestSave);
            if (Save.queue.Count == 0) send(reply => Resume(() => answered(reply)));
            else Resume(() => Fail(Localization.Get("484 Please try again shortly.")));
        }

        static void Resume(Action then)
        {
            Archive.Instance.Run = SceneTown.done;
            GameSparksItem.NetBlockOff();
            then();
        }
    }
}
