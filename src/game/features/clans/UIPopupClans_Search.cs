namespace TOWN;

/// <summary>The clans that a player could join.</summary>
public class UIPopupClans_Search : UIPopupClans.MENU
{
    public override string TitleKey => "925";
}
