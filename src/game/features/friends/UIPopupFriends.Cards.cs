using System.Numerics;
using Engine;
using static GameEvent;

namespace TOWN;

// The buttons of the cards. Each hands over its card, whose name is the player's id.
public partial class UIPopupFriends
{
    const float HalfTurnSeconds = .15f, EdgeOn = .01f;

    public void OnVisit(SceneObject item)
    {
        if (Friends.me.IsConnect(item.Name)
            || Friends.recommend_list.Exists(player => player.info.player_id == item.Name))
            OnVisitWithoutCheck(item);
    }

    public void OnVisitWithoutCheck(SceneObject item) =>
        Services.visit.VISIT_TOWN(item.Name, isVisitToClan: current == clan);

    public void OnSendFriendship(SceneObject item)
    {
        var presents = Services.friend_presents;
        if (presents.Hindrance(item.Name) is { } hindrance) SocialService.NotToday(hindrance);
        else presents.FRIENDSHIP_SEND(item.Name, () =>
        {
            int left = presents.GetSendableCount();
            RefreshMarks();
            // It takes the place of the service's own word.
            UIToast.Instance.ignore_time_wait = true;
            UIToast.Message(left < 1 ? Localization.Get("382 None left for now.") : Localization.Format("853 Hearts left to send today: {0}", left));
            current?.RefreshAll();
            Publish(BEHAVIOUR.HEART_SEND_TO_FRIEND, count: 1);
        });
    }

    public void OnFriendRemove(SceneObject item) => RemoveFrom(friend, item.Name);
    public void OnFriendRemoveForHelp(SceneObject item) => RemoveFrom(help, item.Name);

    void RemoveFrom(PANEL panel, string id) => AskToRemove(id, Dropping(panel, id));

    public static void AskToRemove(string id, Action? removed = null) => UIPopupMessageSystem.Set(
        Localization.Get("95 Remove friend"), null, Localization.Format("96 Remove {0} from your friends?", Friends.me.GetName(id)),
        UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Friends.FRIEND_REMOVE(id, removed));

    public void OnRecommendRefresh() => recommend.Enter();

    public void OnFriendRequest(SceneObject item)
    {
        if (Friends.RequestHindrance is { } hindrance) Say(hindrance);
        else Friends.FRIEND_REQUEST(item.Name, Dropping(recommend, item.Name, "291 Request sent."));
    }

    public void OnFriendAccept(SceneObject item)
    {
        if (Friends.IsFull) Say("330 Your friend list is full.");
        else Friends.FRIEND_ACCEPT(item.Name, Dropping(message, item.Name, "335 You are now friends!")
            + (() => Publish(BEHAVIOUR.FRIEND_COUNT, count: Friends.me.GetOnlineFriendCount())));
    }

    public void OnFriendRefusal(SceneObject item) =>
        Friends.FRIEND_REFUSAL(item.Name, Dropping(message, item.Name, "328 Request refused."));

    public void OnFriendRequestCancel(SceneObject item) =>
        Friends.FRIEND_REQUEST_CANCEL(item.Name, Dropping(message, item.Name, "329 Request cancelled."));

    public void OnFriendRefusalCheck(SceneObject item) =>
        Friends.FRIEND_REFUSAL_CHECK(item.Name, Dropping(message, item.Name));

    public void OnFollowRelease(SceneObject item) => Services.follow.REMOVE_FOLLOW(
        item.Name, need_lock: true, need_remove_check: true, Dropping(follow, item.Name, "778 No longer following.") + follow.SizeSetting);

    /// <summary>What follows when the back end agrees that a card has been dealt with.</summary>
    Action Dropping(PANEL panel, string id, string? toast = null) => () =>
    {
        panel.DeleteItem(id);
        if (toast != null) Say(toast);
        RefreshMarks();
    };

    public void OnHelperReverse(SceneObject card) => OnHelperReverseProfile(card, card);

    /// <param name="turning">What is seen to turn: the card, or only its picture.</param>
    public void OnHelperReverseProfile(SceneObject card, SceneObject turning)
    {
        turning.CompleteTweens();
        Tweens.Sequence(turning)
            .Append(turning.ScaleTo(new Vector3(EdgeOn, 1, 1), HalfTurnSeconds))
            .Call(() => OnShowHelperDetail(card))
            .Append(turning.ScaleTo(1, HalfTurnSeconds));
    }

    public void OnShowHelperDetail(SceneObject card) => helper.Turn(card);
}
