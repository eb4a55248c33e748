namespace TOWN;

/// <summary>The best clans.</summary>
public class UIPopupClans_Quest_HallOfFame : UIPopupClans_Quest.PANEL;
