namespace TOWN;

/// <summary>The clan's league.</summary>
public class UIPopupClans_Quest_League : UIPopupClans_Quest.PANEL;
