using AzureClient;
using Engine;
using USER;

namespace TOWN;

// Another name, for cash.
public partial class UIPopupMyPage
{
    public NICKNAME nickname = new();

    [Record]
    public class NICKNAME
    {
        public SceneObject main = null!;
        public InputField input = null!;
    }

    static CostData RenameCost => new(KZMType.BlueStone, TownGlobalSetting.Instance.town.nickname_change_cost);

    public void OnSwitchChangeNicknameActive()
    {
        if (!Own) return;
        nickname.main.Active = !nickname.main.Active;
        if (!nickname.main.Active) return;
        nickname.main.GetWidgetHelper().SetPrice("btn_buy", RenameCost);
        nickname.input.Text = "";
        nickname.input.Focus();
    }

    public static string RemoveSpaceInNickName(string name) => TextRules.Seen(name);

    public void OnChangeNickname()
    {
        if (!Own || !AssetHelper.CheckCurrency(RenameCost)) return;
        string name = RemoveSpaceInNickName(nickname.input.Text);
        string? fault = name == User.me.info.Name ? "699 That is your name already." : UIPopupNameSetting.FaultOf(name);
        if (fault != null) UIToast.Message(Localization.Get(fault));
        else if (!SlangFilter.IsContainWithToastMessage(name, isMessage: false))
        {
            UIPopupMessageCurrencySystem.Set(Localization.Get("63 Change name"), AssetHelper.GetResource((int)KZMType.BlueStone),
                Localization.Format("64 Change your name to {0}?", $"'{name}'"), RenameCost, () => Rename(name));
        }
    }

    void Rename(string name) => Services.auth.NicknameChange(name, reply => Renamed(name, reply));

    void Renamed(string name, LogEventResponse reply)
    {
        ServerPayment.BookCash(reply);
        if (reply.ScriptData?.GetInt("return_code") != 0)
        {
            UIToast.Message(Localization.Get("862 This does not work right now."));
            return;
        }
        string before = User.me.info.Name;
        User.me.info.Name = name;
        Temp.me.info.Name = name;
        User.me.NameIsBanned = false;
        Header.SetText("txt_name", name);
        nickname.main.Active = false;
        UIToast.Message(Localization.Get("697 Name changed."));
        Services.clans.ChangeMyName(name);
        Cash.Record(RenameCost.count, "닉네임 변경", this).AddString("from", before).AddString("to", name)
            .Send(immediate: true);
    }
}
