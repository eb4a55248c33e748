using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The number of letters on the mail button.</summary>
public class UIWidgetMail : Component
{
    const int MostShown = 98;

    public SceneObject main = null!;
    public Label count_label = null!;

    protected override void Awake()
    {
        GameEvent.Receive(MAIL_NEW, MAIL_RECEIVE, MAIL_ALL_RECEIVE).Subscribe(_ => Recount()).AddTo(this);
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => Recount()).AddTo(this);
        GameSparksEvent.onMailCount.Subscribe(CountSetting).AddTo(this);
    }

    protected override void OnEnable() => Recount();

    void Recount() => CountSetting(GameSparksContents.Instance.mails.list.Count(static mail => mail.IsWaiting));

    public void CountSetting(int count)
    {
        main.Active = count > 0;
        count_label.Text = count > MostShown ? "..." : $"{count}";
    }
}
