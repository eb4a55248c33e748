namespace TOWN;

/// <summary>A guest of the resort. None arrives yet.</summary>
public class NPCGuest : Selectable;
