namespace TOWN;

/// <summary>The rules of the clan league.</summary>
public class UIPopupClans_Quest_League_Info : UIPopupClans_Quest.PANEL;
