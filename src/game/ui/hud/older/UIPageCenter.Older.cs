using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Buttons that only the older HUD has.
public partial class UIPageCenter
{
    /// <summary>The web pages to which the two invitations lead.</summary>
    public string survey_address = "", social_address = "";

    public void OnShop() => OpenPopup("SHOP_new");

    public void OnBuild()
    {
        if (!Own || !SceneTown.done) return;
        GetWidgetBuilding().OnSelect();
        GameEvent.Publish(POPUP_BUILDING_OPEN, count: 1);
    }

    public void OnRequestTableList()
    {
        if (SceneTown.done) OpenPopup("town_guest_list");
    }

    public void OnSurveyPageOpen() => Invite("town_one_store_survey", survey_address);
    public void OnFacebookOpen() => Invite("town_facebook_survey", social_address);

    static void Invite(string popup, string address)
    {
        if (OpenPopup(popup) is not { } invitation) return;
        invitation.Get<UIPopupSurvey>()!.onOk = () =>
        {
            if (!Window.OpenAddress(address)) UIToast.Message(Localization.Get("hud.no_web_page"));
        };
    }

    public void OnViewLevelDetail(SceneObject target)
    {
        if (!Own) return;
        UIWidgetToggleViewer.Instance.Open(target, new(0, -100, 0));
        UIWidgetToggleViewer.Instance.view_level_exp();
    }

    public void OnTip()
    {
        if (!Own) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get("hud.tip")).AddLine()
            .AddContents(Localization.Get("hud.tip_source")).End().Show(UIPosition.Instance.clover, new(-180, -50, 0));
    }

    public void OnTownReturn()
    {
        if (Own || !SceneTown.done) return;
        GameSparksVisit.data.Reset();
        User.current = null;
        SceneLoader.Instance.LoadTown(SceneTown.map_id, map_move: false);
    }

    public void OnCheat()
    {
        if (Own) SceneTown.Instance.cheat = true;
    }

    /// <summary>Gives the experience that the next level lacks.</summary>
    public void OnRankUp()
    {
        var info = User.me.info;
        if (!Own || info.Rank >= UserHelper.GetRankMax()) return;
        GameEvent.Publish(EXP_OBTAIN, count: UserHelper.GetRankData(info.Rank).exp_total - info.Exp);
        GameEvent.Publish(EXP_UPDATE);
    }

    /// <param name="btn">Its name is the speed.</param>
    public void OnTimeScale(SceneObject btn)
    {
        if (Own) TimeControl.timeScale = StringUtility.GetID(btn.Name);
    }
}

// These only mark objects of older scenes.
public class UIPageCommand : Component;
public class UIPageFurniture : Component;
public class UIPageMarketItemAnimation : Component;
