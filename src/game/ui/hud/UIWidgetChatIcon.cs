using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The button of the clan's chat: it counts unread lines, and wobbles at a player without a clan.</summary>
public class UIWidgetChatIcon : Component
{
    /// <summary>Whose town the HUD with this button is for.</summary>
    public enum ICON_TYPE { TYPE_OWNER, TYPE_OTHER }

    const int ChatLevel = 10, MostCounted = 200;

    [Record]
    public class NUDGE
    {
        public SceneObject main = null!;
        public Tween tween = null!;

        public void Go() => tween.Enabled = true;

        public void Stop()
        {
            tween.Enabled = false;
            main.Angles = default;
        }
    }

    public ICON_TYPE type;
    public SceneObject obj_count = null!;
    public Label label_count = null!;
    public Widget chatting = null!;
    public NUDGE nudge = new();

    int chat_count;

    protected override void Start()
    {
        nudge.Stop();
        GameEvent.onLoadComplete.Subscribe(_ => Refresh()).AddTo(this);
        GameEvent.Receive(RANK_UP, EXP_UPDATE).Subscribe(_ => VisibleIcon()).AddTo(this);
        GameEvent.onClanChatBadge.Subscribe(OnChat).AddTo(this);
        GameEvent.onClanChatBadgeCount.Where(_ => SceneTown.owner == (type == ICON_TYPE.TYPE_OWNER))
            .Subscribe(SetChatCount).AddTo(this);
        Refresh();
    }

    /// <summary>In another's town the button has missed what was said and read at home.</summary>
    void Refresh()
    {
        VisibleIcon();
        FirebaseChat.Instance.SetChattingCount();
    }

    public void VisibleIcon() => chatting.Alpha = UserHelper.GetRank() < ChatLevel ? 0 : 1;

    protected override void Update() => NudgeCheck();

    /// <summary>It wobbles only where it is seen: folded away it would have the HUD drawn anew in every frame.</summary>
    public void NudgeCheck()
    {
        bool invites = SceneTown.done && chatting.FinalAlpha > 0 && !GameSparksContents.Instance.clans.IsJoinClan();
        if (invites == nudge.tween.Enabled) return;
        if (invites) nudge.Go();
        else nudge.Stop();
    }

    public void SetChatCount(int count)
    {
        chat_count = Math.Min(count, MostCounted);
        obj_count.Active = true;
        label_count.Text = $"{chat_count}";
    }

    public void AddNewChat() => SetChatCount(chat_count + 1);

    public void HideNewChat()
    {
        chat_count = 0;
        obj_count.Active = false;
    }

    void OnChat(bool arrived)
    {
        if (arrived) AddNewChat();
        else HideNewChat();
    }
}
