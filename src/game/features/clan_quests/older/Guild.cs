using Engine;

namespace TOWN;

/// <summary>The hall that stood before the clan house had a popup with pages. Being selected is no event.</summary>
public class BuildingWorkGuild : BuildingWork
{
    public override void Select() { }
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_guild");
}

/// <summary>Shows the player's clan, and the ways to its page and its tasks.</summary>
public class UIPopupGuild : UIPopupOfSelection
{
    public void Open()
    {
        var clan = GameSparksContents.Instance.clans.clan_info;
        Widgets.SetActive("wdg_clan", !clan.IsNull).SetActive("txt_none", clan.IsNull).SetText("txt_clan", clan.name)
            .SetText("txt_desc", clan.desc).SetText("txt_members", clan.members.Count)
            .SetClanMark("wdg_clan_mark", clan.IsNull ? null : clan.icon);
        Begin();
    }

    public void OnClan() => Leave(UIPopupClans.Layout);
    public void OnTasks() => Leave(UIPopupClans_Quest.Popup);

    void Leave(string popup)
    {
        OnClose();
        UIPopupRoot.Instance.Open(popup);
    }
}
