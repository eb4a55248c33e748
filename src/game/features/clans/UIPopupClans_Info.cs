namespace TOWN;

/// <summary>One clan and its members: the player's own, or another that he looks at.</summary>
public class UIPopupClans_Info : UIPopupClans.MENU
{
    [Engine.Runtime] public bool IsSearch;

    public override string TitleKey => "938";
}
