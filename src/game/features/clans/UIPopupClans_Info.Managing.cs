using Engine;
using USER;
using static GameSparksClans;

namespace TOWN;

// What the clan's masters do from its page, each in a window of its own. None of it works on another clan.
public partial class UIPopupClans_Info
{
    /// <summary>The choice of what a master may do for the whole clan.</summary>
    public SceneObject menu = null!;
    public SEND_MESSAGE send_message = new();
    public USER_DETAIL user_detail = new();
    public GRADE_SETTING grade_setting = new();
    public NAME_CHANGE name_change = new();
    public PROMOTION_POPUP promotion_popup = new();

    [Record]
    public class WINDOW
    {
        public SceneObject main = null!;

        protected internal UIWidgetHelper Widgets => main.GetWidgetHelper();
    }

    [Record]
    public class SEND_MESSAGE : WINDOW
    {
        public InputField input = null!;
    }

    [Record]
    public class USER_DETAIL : WINDOW
    {
        [Runtime] public string current_id = "";
    }

    [Record]
    public class GRADE_SETTING : WINDOW
    {
        static readonly GRADE[] Grades = [GRADE.MASTER, GRADE.SEMI_MASTER, GRADE.GREAT, GRADE.NORMAL];

        /// <summary>From the master down.</summary>
        public SceneObject[] list = [];

        [Runtime] public GRADE current_grade = GRADE.NONE;
        [Runtime] public string current_id = "";

        public void Build(MEMBER member)
        {
            var service = Services.clans;
            current_id = member.id;
            main.Active = true;
            for (int i = 0; i < list.Length; i++)
            {
                list[i].Active = MyGrade == GRADE.MASTER || Grades[i] < GRADE.SEMI_MASTER;
                list[i].GetWidgetHelper().SetText("txt_grade", service.GetGradeName(Grades[i]))
                    .SetAtlasImage("img_grade", $"icon_grade{(int)Grades[i] / 10}");
            }
            Widgets.SetText("txt_member", member.name).SetText("txt_member_level", member.level);
            Select(member.grade);
        }

        public void Choose(SceneObject row) => Select(Grades[Array.IndexOf(list, row)]);

        void Select(GRADE grade)
        {
            current_grade = grade;
            for (int i = 0; i < list.Length; i++) list[i].GetWidgetHelper().SetActive("img_check", Grades[i] == grade);
        }
    }

    [Record]
    public class NAME_CHANGE : WINDOW
    {
        public InputField input = null!;
    }

    /// <summary>A paid post that recommends the clan to those who search.</summary>
    [Record]
    public class PROMOTION_POPUP : WINDOW
    {
        public UIMessageField input = null!;
        public UIPhrasePanel macro = null!;

        [Runtime] public int select_sentense;
        bool _isDue;

        static PROMOTION Promotion => Services.clans.promotion;
        internal static CostData Cost => new(Settings.promotion.currency, Settings.promotion.price);

        public void Open()
        {
            main.Active = true;
            input.onChange = () => select_sentense = 0;
            input.Text = "";
            Refresh();
        }

        void Refresh()
        {
            _isDue = Promotion.CanSend;
            Widgets.SetActive("btn_post", _isDue).SetActive("wdg_wait", !_isDue).SetPrice("btn_post", Cost)
                .SetCountdown("txt_wait", Deadline.EpochMilliseconds(Promotion.NextPrTime, null));
        }

        /// <summary>The next post may have become possible while the window was open.</summary>
        public void Update()
        {
            if (main.Active && _isDue != Promotion.CanSend) Refresh();
        }

        public void OpenMecro() => macro.Open(Phrases.ForClans, phrase =>
        {
            input.Text = phrase.Text;
            select_sentense = phrase.Number;
            macro.OnCloseAutoWrite();
        });
    }

    bool CanManage(MEMBER member) => !IsSearch && member.id != Me && Services.clans.UserManageAble(MyGrade, member.grade);

    void CloseWindows()
    {
        while (CloseWindow()) { }
    }

    /// <summary>Closes the innermost window; false when there is none.</summary>
    bool CloseWindow()
    {
        if (invite.ESC()) return true;
        SceneObject[] windows =
            [promotion_popup.macro.Object, send_message.main, user_detail.main, grade_setting.main, name_change.main, promotion_popup.main, menu, rules];
        if (Array.Find(windows, window => window.Active) is not { } open) return false;
        open.Active = false;
        return true;
    }

    public void OnCloseWindow() => CloseWindow();

    /// <summary>Whether the player's grade allows it. If not, he is told so.</summary>
    static bool Check(bool allowed)
    {
        if (!allowed) Say("1351 You may not do that.");
        return allowed;
    }

    public void OpenMenu()
    {
        if (!Check(Services.clans.ClanMenuOpenable(MyGrade))) return;
        var service = Services.clans;
        menu.Active = true;
        menu.GetWidgetHelper().SetImageGray("btn_notice", !service.ClanMessageSendable(MyGrade) || !service.cooltime.NoticeTimeCheck())
            .SetImageGray("btn_invite", !service.ClanInviteAble(MyGrade) || UIPopupClans.IsOnlyInfoView)
            .SetImageGray("btn_promote", !service.ClanPromotional(MyGrade));
    }

    public void OnInvite()
    {
        if (!Check(Services.clans.ClanInviteAble(MyGrade))) return;
        if (UIPopupClans.IsOnlyInfoView)
        {
            Say("863 Not possible now.");       // his grade allows it, but not here
            return;
        }
        menu.Active = false;
        invite.Open();
    }

    public void OnUserDetailOpen(SceneObject row)
    {
        var member = Members.ItemOf(row);
        if (!CanManage(member)) return;
        user_detail.current_id = member.id;
        user_detail.main.Active = true;
        user_detail.Widgets.SetText("txt_member", member.name);
    }

    public void OnGradeSetting()
    {
        user_detail.main.Active = false;
        if (Services.clans.clan_info.FindMember(user_detail.current_id) is { } member && CanManage(member)) grade_setting.Build(member);
    }

    public void OnGradeSelect(SceneObject row) => grade_setting.Choose(row);

    public void OnGradeSave()
    {
        var (id, grade) = (grade_setting.current_id, grade_setting.current_grade);
        if (Services.clans.clan_info.GetGrade(id) == grade) grade_setting.main.Active = false;
        else if (grade == GRADE.MASTER) Confirm("932 Hand over the clan", "935 Make this member the master?", Send);
        else Send();

        void Send() => Services.clans.GradeChange(id, grade, _ =>
        {
            grade_setting.main.Active = false;
            Build(Services.clans.clan_info, Services.clans.config);
            root.TabLockSetting();
        });
    }

    static void Confirm(string title, string question, Action agreed) => UIPopupMessageSystem.Set(
        Localization.Get(title), null, Localization.Get(question), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, agreed);

    public void OnUserKick()
    {
        string id = user_detail.current_id;
        user_detail.main.Active = false;
        if (Services.clans.clan_info.FindMember(id) is { } member && CanManage(member))
            Confirm("933 Remove member", "934 Remove this member?", () => Services.clans.KickUser(id, _ =>
            {
                ShowMemberCount();
                Members.Update(current!.members);
            }));
    }

    bool CheckNotice() => !IsSearch && Check(Services.clans.ClanMessageSendable(MyGrade)) && Services.clans.cooltime.NoticeAble(toast: true);

    public void OnSendMessageOpen()
    {
        if (!CheckNotice()) return;
        send_message.input.Text = "";
        send_message.main.Active = true;
        menu.Active = false;
    }

    public void OnSendMessageGo()
    {
        string text = send_message.input.Text;
        if (!CheckNotice() || !UIMessageField.IsDecent(text)) return;
        if (text.Length > TextRules.LongestClanNotice) UIToast.Message(Localization.Format("559 At most {0} characters.", TextRules.LongestClanNotice));
        else if (TextRules.Seen(text) == "") Say("856 Write something first.");
        else Services.clans.SendNoticeMessage(text, () =>
        {
            send_message.main.Active = false;
            Say("clans.notice_sent");
        });
    }

    public void OnNameChangeOpen()
    {
        name_change.input.Text = "";
        name_change.main.Active = true;
        name_change.Widgets.SetPrice("btn_buy", KZMType.BlueStone, Settings.change_name_cost);
    }

    public void OnNameChange()
    {
        string name = TextRules.Seen(name_change.input.Text);
        int cost = Settings.change_name_cost;
        if (name == "") Say("973 Enter a name.");
        else if (!AssetHelper.CheckCurrency(KZMType.BlueStone, cost)) return;
        else if (!Check(Services.clans.ClanNameChangable(MyGrade))) return;
        else if (name == Services.clans.clan_info.name) Say("699 That is your name already.");
        else if (ClanTexts.Check(name, ClanTexts.ShortestName, ClanTexts.LongestName, isMessage: false))
            Services.clans.ChangeClanName(name, cost, reply => NameAnswered(name, reply));
    }

    void NameAnswered(string name, AzureClient.LogEventResponse reply)
    {
        int code = reply.ScriptData.GetIntOrDefault("return_code", -1);
        ServerPayment.BookCash(reply);
        if (code != 0)
        {
            Say(code switch
            {
                ClanNameAnswer.NoRight => "1351 You may not do that.",
                ClanNameAnswer.Taken => "clans.name_taken",
                _ => "862 This does not work right now.",
            });
            return;
        }
        Services.clans.clan_info.name = name;
        Widgets.SetText("txt_clan", name);
        name_change.main.Active = false;
        Cash.Record(Settings.change_name_cost, "클럽 이름 변경", this).Send(immediate: true);
    }

    public void OnClanPromotionOpen()
    {
        if (!Check(Services.clans.ClanPromotional(MyGrade))) return;
        menu.Active = false;
        promotion_popup.Open();
    }

    public void OnClanPromotionMacroOpen() => promotion_popup.OpenMecro();

    public void OnClanPromotionSend()
    {
        var cost = PROMOTION_POPUP.Cost;
        string text = promotion_popup.input.Text;
        if (current!.open == (int)OPEN_TYPE.CLOSE)
            UIPopupMessageSystem.Set(Localization.Get("1400 Notice"), null, Localization.Get("1480 Closed clans cannot promote."),
                UIPopupMessageSystem.BUTTON_TYPE.CONFIRM);
        else if (current.IsFull) Say("clanchat.full");
        else if (!Services.clans.promotion.CanSend) return;
        else if (text == "") Say("574 Write something first.");
        else if (promotion_popup.input.CheckInput() && AssetHelper.CheckCurrency(cost))
        {
            string length = StringUtility.toTime(Settings.promotion.duration * 60);
            UIPopupMessageCurrencySystem.Set(Localization.Get("1481 Promote clan"), "megaphone",
                Localization.Format("1482 Show it for {0}?", length), cost, () =>
            {
                if (AssetHelper.CheckCurrency(cost)) Promote(text, cost);
            });
        }
    }

    /// <summary>The price is taken when the back end has taken the post.</summary>
    void Promote(string text, CostData cost) =>
        Services.clans.SendClanPromotion(text, promotion_popup.select_sentense, Settings.promotion.duration, cost, result =>
        {
            long wait = Services.clans.promotion.NextPrTime - SyncTimeControl.Instance.epoch_now;
            if (result == 0)
            {
                GameEvent.Use(cost);
                if (Object.ActiveInTree) promotion_popup.Open();
            }
            else if (result == ClanAnswer.TooEarly)
                UIToast.Message($"{Localization.Get("907 Next one in")} {StringUtility.toTime((int)(wait / TimeControl.echoTickPerSecond))}");
            else Say("862 This does not work right now.");
        });
}

/// <summary>What a clan may be called, and what it may say of itself.</summary>
public static class ClanTexts
{
    public const int ShortestName = TextRules.ShortestClanName, LongestName = TextRules.LongestClanName;

    /// <summary>Whether the text may be sent. If not, the player reads why.</summary>
    public static bool Check(string text, int shortest, int longest, bool isMessage)
    {
        if (text == "") return shortest == 0;
        if (SlangFilter.IsContainWithToastMessage(text, isMessage)) return false;
        string? fault = text.Length > longest ? Localization.Format("559 At most {0} characters.", longest)
            : text.Length < shortest ? Localization.Get("974 Too short.")
            : TextRules.Seen(text) == "" ? Localization.Get("973 Enter a name.")
            // Of these two, only a name must have a length.
            : shortest > 0 && text.AsSpan().ContainsAny('[', ']') ? Localization.Get("name.brackets") : null;
        if (fault != null) UIToast.Message(fault);
        return fault == null;
    }
}
