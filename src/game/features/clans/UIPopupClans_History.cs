namespace TOWN;

/// <summary>What the player has been told about clans. The page shows none of it yet.</summary>
public class UIPopupClans_History : UIPopupClans.MENU
{
    public override string TitleKey => "clans.news";
}
