using Engine;
using R3;
using MAIL = GameSparksMail.MAIL;

namespace TOWN;

/// <summary>The older mailbox.</summary>
public class UIPopupMail : UIPopup
{
    public ReuseGrid grid = null!;

    TypedList<MAIL> Rows => field ??= new(grid, Fill);
    static GameSparksMail Mails => GameSparksContents.Instance.mail;

    // Without the older sign-in nobody has loaded the letters yet.
    protected override void Awake() =>
        GameSparksEvent.onMailCount.Where(_ => Object.Active && grid.Count == 0).Subscribe(_ => ShowWaiting()).AddTo(this);

    public override void Open()
    {
        if (Mails.list.Count == 0) Mails.Load();
        ShowWaiting();
        Mails.isWaitRefresh = true;
        Begin();
    }

    public override void Close()
    {
        Mails.isWaitRefresh = false;
        base.Close();
    }

    void ShowWaiting() => Rows.Show([.. Mails.list.Where(mail => !mail.isReceive).OrderBy(mail => mail.time)]);

    static void Fill(UIWidgetHelper row, MAIL mail)
    {
        if (GameDatabase.FindNpc(mail.npc_id) is not { } npc) return;
        row.SetActive("tex_user", mail.sender != null).SetActive("img_npc", mail.sender == null)
            .SetAtlasImage("img_npc", "icon_cha_" + npc.resource)
            .SetText("txt_name", mail.sender?.name ?? npc.name)
            .SetText("txt_time", mail.DaysOld < 1 ? Localization.Get("mail.today") : Localization.Format("mail.days_ago", mail.DaysOld))
            .SetText("txt_desc", GameDatabase.Instance.mails.Find(letter => letter.id == mail.type) is { } letter
                ? GameDatabase.Instance.language.GetValueOrDefault(letter.desc) ?? "" : "")
            .SetAtlasImage("img_reward_icon", AssetHelper.GetResource(mail.reward_id)).SetText("txt_reward_count", $"{mail.reward_count}")
            .SetButtonEnable2("img_button", !mail.isReceive).SetText("txt_receive", Localization.Get(mail.isReceive ? "351 Received" : "61 Collect"))
            .SetActive("wdg_receive", mail.isReceive);
    }

    public void OnReceive(SceneObject row) => Mails.ReceiveReward((int)Rows.ItemOf(row).index, OnReceiveEvent);
    public void OnAllReceive() => Mails.AllReceiveReward(OnAllReceiveEvent);

    void OnReceiveEvent(MAIL mail) => OnAllReceiveEvent([mail]);

    void OnAllReceiveEvent(List<MAIL> received)
    {
        foreach (var reward in received.GroupBy(mail => mail.reward_id, mail => mail.reward_count))
        {
            GameEvent.Obtain(reward.Key, reward.Sum());
            if (reward.Key == (int)KZMType.BlueStone) Cash.Gain(reward.Sum(), nameof(OnReceiveEvent), this).Send(true);
        }
        Rows.Refresh();
    }
}
