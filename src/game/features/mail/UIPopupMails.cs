using System.Numerics;
using Engine;
using R3;
using MAIL = GameSparksMails.MAIL;

namespace TOWN;

/// <summary>The mailbox: the list of waiting, received and expired mails, and the page on which one is read.</summary>
public class UIPopupMails : UIPopup
{
    // Purchases wait for years.
    const int LongestCountdown = 365;

    public ReuseGrid grid = null!;
    public SceneObject list = null!, read = null!;

    MAIL? reading;

    TypedList<MAIL> Rows => field ??= new(grid, Filldata);
    static GameSparksMails Mails => GameSparksContents.Instance.mails;

    protected override void Awake() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.MAIL_NEW, GameEvent.BEHAVIOUR.MAIL_RECEIVE, GameEvent.BEHAVIOUR.MAIL_ALL_RECEIVE)
            .Where(_ => Object.Active).Subscribe(_ => Refresh()).AddTo(this);

    public override void Open()
    {
        Rows.Show([]);
        OnBack();
        Refresh();
        if (Mails.reconnected) Mails.Load_Mail(Refresh);
        Begin();
    }

    public override void Esc()
    {
        if (read.Active) OnBack();
        else Close();
    }

    public void OnBack() => (list.Active, read.Active) = (true, false);

    void Refresh()
    {
        Mails.ClearHasNew();
        var waiting = Mails.list.Where(mail => mail.IsWaiting)
            .OrderBy(mail => mail.expiry_time).ThenBy(mail => mail.time);
        var received = Mails.Received_local_mails.AsEnumerable().Reverse();
        var expired = Mails.Expiry_local_mails.Where(mail => !mail.IsWaiting);
        Rows.Update([.. waiting, .. received, .. expired]);
        Widgets.SetButtonEnable2("btn_all", waiting.Any());
    }

    static void Filldata(UIWidgetHelper row, MAIL mail)
    {
        var (title, desc) = mail.GetTitleAndDesc();
        bool readable = mail.IsWaiting && desc != "", collectable = mail.IsWaiting && !readable && mail.HasReward;
        Fill(row, mail).SetText("txt_desc", title).SetText("txt_time", StateOf(mail))
            .SetActive("btn_read", readable).SetActive("btn_get", collectable).SetActive("btn_delete", !readable && !collectable)
            .SetActive("wdg_receive", mail.isReceive).SetImageAlpha("img_icon", mail.IsWaiting ? 1 : .45f)
            .SetImageAlpha("img_npc", mail.IsWaiting ? 1 : .45f).SetTextAlpha("txt_desc", mail.IsWaiting ? 1 : .55f);
    }

    static UIWidgetHelper Fill(UIWidgetHelper widgets, MAIL mail)
    {
        var (name, picture) = SenderOf(mail);
        widgets.SetText("txt_name", name).SetAtlasImage("img_npc", Atlas.Main.Has(picture) ? picture : "mail")
            .SetActive("wdg_item", mail.HasReward);
        return mail.HasReward ? widgets.SetItem("wdg_item", mail.reward) : widgets;
    }

    static (string Name, string Picture) SenderOf(MAIL mail)
    {
        if (mail.npc >= 0)
            return GameDatabase.FindNpc(mail.npc) is { } npc ? (npc.name, "icon_cha_" + npc.resource) : (Localization.Get("mail.post"), "");
        var photo = GameDatabase.Instance.profile_photos.Find(row => row.id == mail.senderPhotoID);
        return (mail.senderName != "" ? mail.senderName : Localization.Get("mail.friend"), photo?.resource ?? "");
    }

    static string StateOf(MAIL mail)
    {
        if (!mail.IsWaiting) return Localization.Get(mail.isReceive ? "351 Received" : "867 Expired");
        long days = Math.Max(1, (mail.expiry_time - SyncTimeControl.Calendar.Epoch) / TimeControl.echoTickPerDay);
        return days > LongestCountdown ? Localization.Get("mail.kept") : Localization.Format("mail.days", days);
    }

    public void OnRead(SceneObject row)
    {
        reading = Rows.ItemOf(row);
        var (title, desc) = reading.GetTitleAndDesc();
        list.Active = false;
        read.Active = true;
        Fill(read.GetWidgetHelper(), reading).SetText("txt_heading", title).SetText("txt_letter", desc.Replace('@', '\n'))
            .SetActive("btn_take", reading.HasReward).SetActive("btn_put_away", !reading.HasReward);
    }

    public void OnReceive(SceneObject row) => Receive(Rows.ItemOf(row), row.GetWidgetHelper().GetObject("wdg_item")!);

    public void OnReceiveAtRead()
    {
        OnBack();
        Receive(reading!, Object);
    }

    public void OnDelete(SceneObject row)
    {
        var mail = Rows.ItemOf(row);
        if (mail.IsWaiting) Receive(mail, row);
        else Mails.RemoveLocalMail(mail.id);
        Refresh();
    }

    public void OnAllReceive() => Mails.AllReceive(rewards => Grant(rewards, PlaceOf(Object), box: null));

    void Receive(MAIL mail, SceneObject shown)
    {
        var from = PlaceOf(shown);
        Mails.Receive(mail.id, reward => Grant([reward], from, reward.id));
    }

    void LogCash(Item reward, int? origin)
    {
        if (reward.id.IsCurrency(KZMType.BlueStone)) Cash.Gain(reward.count, "우편함 획득", this).AddID(origin).Send(true);
    }

    static Vector3 PlaceOf(SceneObject widget) => UIPosition.Instance.GetLocalPosition(widget);

    /// <summary>Boxes are opened in the reward dialog; everything else flies to its counter. Nothing counts against a daily limit.</summary>
    /// <param name="box">What the log names as the origin of drawn cash; none when all mails are taken at once.</param>
    void Grant(List<Item> rewards, Vector3 from, int? box)
    {
        var drawn = new List<Item>();
        var sums = rewards.Where(reward => reward is { id: > 0, count: > 0 }).AggregateBy(reward => reward.id, 0, (sum, one) => sum + one.count);
        foreach (var (id, count) in sums)
        {
            if (id.IsIDType(KZMType.Gacha))
                drawn.AddRange(GachaHelper.MakeListByItem(id, count).Select(item => new Item(item.id, Math.Max(1, item.count))));
            else GameEvent.Obtain(id, count, from);
            LogCash(new(id, count), id);
            USER.User.me.barn2.AddObtainedCount(id, -count);
        }
        // Booked before they are shown, since the mail's receipt leaves now.
        foreach (var item in drawn)
        {
            GameEvent.Obtain(item.id, item.count);
            LogCash(item, box);
        }
        if (drawn.Count > 0) UIPopupReward.Popup().SetTitle(Localization.Get("157 Reward")).AddList(drawn).Open(true);
    }
}
