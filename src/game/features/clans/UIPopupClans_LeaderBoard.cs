namespace TOWN;

/// <summary>Who of the clan has done most.</summary>
public class UIPopupClans_LeaderBoard : UIPopupClans.MENU
{
    public override string TitleKey => "clans.leaders";
}
