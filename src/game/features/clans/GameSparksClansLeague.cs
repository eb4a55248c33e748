/// <summary>The league of the clans. None is held yet.</summary>
public class GameSparksClansLeague : GameSparksItem
{
    public void LOAD_CLAN_QUEST_LEAGUE(Action? callback) => callback?.Invoke();

    /// <summary>The player is in no clan any more.</summary>
    public void LeaveSetting() { }

    public int GetTier() => 1;

    /// <summary>Whether the clan's tier allows a style of its mark.</summary>
    public bool IsStyleAbleCheck(int id) => GameDatabase.Instance.club_mark_style.Find(style => style.id == id)?.count <= GetTier();

    public NEWS news = new();

    /// <summary>Whether a style of the clan's mark has become usable since the player last chose one.</summary>
    public class NEWS
    {
        public bool IsNewIcon() => false;
        public void ReleaseNewIcon() { }
    }
}
