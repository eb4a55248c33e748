using System.Collections;
using Engine;
using R3;

namespace TOWN;

/// <summary>Gives the visited town today's score, with a few words for its guest book.</summary>
public class UIPopupLikeSetting : UIPopup
{
    const int PromotionsPerRound = 5;
    const string Forum = "page_forum";

    public UIMessageField comment = null!;
    public UIPhrasePanel auto_write = null!;

    /// <summary>The grade that is chosen.</summary>
    int current = Grades.None;
    /// <summary>The phrase that the field holds, until the player changes it.</summary>
    Phrases.Phrase? picked;
    Action? ok_event;
    /// <summary>A request of the three has yet to be answered.</summary>
    bool waiting;
    /// <summary>The stars have been given; the words may still be to be sent.</summary>
    bool isScored;

    /// <summary>What the score of a promoted town pays.</summary>
    public static int PromotionHearts => Social.promotion_heart_count;

    static JsonData.SOCIAL Social => GameDatabase.Instance.json_data.social;
    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksVisit.VISIT Owner => GameSparksVisit.data;
    static bool IsPromoted => GameSparksVisit.state == GameSparksVisit.STATE.PROMOTION;

    protected override void Start() => GameEvent.onProfileManagerUpdate.Where(_ => Object.ActiveInTree)
        .Subscribe(_ => Widgets.SetTownOwner()).AddTo(this);

    public void EventSetting(Action? @event) => ok_event = @event;

    public override void Open()
    {
        current = Grades.None;
        picked = null;
        waiting = isScored = false;
        comment.Text = "";
        comment.onChange = () => picked = null;
        Widgets.SetTownOwner().SetRating(0).SetText("txt_promotion", Invitation())
            .SetActive("btn_forum", Addresses.Has(Forum));
        Begin();
    }

    static string Invitation() => GameSparksVisit.state switch
    {
        GameSparksVisit.STATE.PROMOTION => Services.promotion.GetMessageOf(Owner.id),
        GameSparksVisit.STATE.TRENDING_UP => Localization.Format("562 {0}'s town is trending!", OtherPlayer.NameOf(Owner.name)),
        _ => Localization.Get("like.question"),
    };

    public override void Close()
    {
        StopRoutines();
        auto_write.OnCloseAutoWrite();
        base.Close();
    }

    public override void OnClose()
    {
        comment.Text = "";
        Close();
    }

    public override void Esc()
    {
        if (auto_write.IsOpen) auto_write.OnCloseAutoWrite();
        else OnClose();
    }

    /// <summary>The star's name ends in its grade.</summary>
    public void OnSelectStar(SceneObject star)
    {
        current = StringUtility.GetIndex(star.Name);
        Widgets.SetRating(Grades.StarsOf(current));
    }

    public void OnOpenAutoWrite() => auto_write.Open(Phrases.ForScores, phrase =>
    {
        comment.Text = phrase.Text;
        picked = phrase;
        auto_write.OnCloseAutoWrite();
    });

    public void OnClip()
    {
        if (comment.CheckInput()) Phrases.ForScores.Keep(comment.Text);
    }

    public void OnMoveToHomepage()
    {
        Addresses.Open(Forum);
        Close();
    }

    public void OnOk()
    {
        if (waiting) return;
        if (!GameSparksVisit.IsLikeSendable && (isScored || current == Grades.None) && comment.Text == "")
        {
            Close();
            return;
        }
        if (picked == null && !UIMessageField.Fits(comment.Text) || !UIMessageField.IsDecent(comment.Text)) return;
        if (current == Grades.None)
        {
            UIToast.Message(Localization.Get("633 Choose the stars first."));
            return;
        }
        StartRoutine(SendAll());
    }

    /// <summary>A failure ends it with the window open, so that the player can try again.</summary>
    IEnumerator SendAll()
    {
        int hearts = IsPromoted ? PromotionHearts : 0;
        if (!isScored)
        {
            // The stars may have arrived, and only their answer got lost.
            if (!GameSparksVisit.IsLikeSendable) NoteScored();
            else yield return Await(() => Services.like.LIKE_SEND2(Grades.StarsOf(current), hearts, () => OnScored(hearts), OnFailed, () => OnScored(hearts: 0)));
            if (IsPromoted && Services.promotion.promotionList.Count > 0) yield return Await(ReloadPromotions);
        }
        if (comment.Text != "") yield return Await(SendComment);
        Close();
    }

    IEnumerator Await(Action send)
    {
        waiting = true;
        send();
        while (waiting) yield return null;
    }

    void OnAnswered() => waiting = false;

    void OnFailed()
    {
        UIToast.Message(Localization.Get("862 This does not work right now."));
        StopRoutines();
        waiting = false;
    }

    void OnScored(int hearts)
    {
        if (hearts > 0) GameEvent.Obtain(KZMType.Heart, hearts, UIPosition.Instance.GetLocalPosition(Object));
        GameSparksVisit.like_score += Grades.StarsOf(current);
        GameSparksVisit.IsLikeSendable = false;
        NoteScored();
        OnAnswered();
    }

    void NoteScored()
    {
        isScored = true;
        Services.trending_up.GiveScoreCheck(Owner.id);
        Services.promotion.promotionCompleteList.Add(Owner.id);
        GameEvent.Publish(GameEvent.BEHAVIOUR.USER_LIKE);
        ok_event?.Invoke();
    }

    void ReloadPromotions()
    {
        var promotion = Services.promotion;
        int scored = promotion.promotionList
            .Count(post => post.GetString("playerId") == Owner.id || post.GetBooleanOrDefault("giveScore"));
        long roundOver = SyncTimeControl.Instance.date_time_now - Social.promotion_end_time * TimeSpan.TicksPerMinute;
        if (scored >= PromotionsPerRound) promotion.LOAD_PR_LIST(roundOver, "clear", OnAnswered, _ => OnAnswered());
        else promotion.LOAD_PR_LIST(promotion.list_refresh_time, "get", OnAnswered, _ => OnAnswered());
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_LIKE_SEND, count: 1);
    }

    void SendComment()
    {
        int macro = picked?.Macro ?? GameSparksGuestBook.FreeText;
        string target = UIPopupMypageGuestbook.Target;
        Services.guest_book.ADD_GUESTBOOK(target, comment.Text, macro, _ =>
        {
            comment.Text = "";
            OnAnswered();
        }, OnFailed);
    }
}
