/// <summary>The towns that are rising. The list has never been fetched.</summary>
public class GameSparksTrendingUp : GameSparksItem
{
    public readonly List<DATA> list = [];

    public class DATA
    {
        public USER.Info info = new();
        /// <summary>The player has given it a score.</summary>
        public bool IsAlreadyGiveValue;
    }

    public void GiveScoreCheck(string player_id) =>
        list.Find(town => town.info.player_id == player_id)?.IsAlreadyGiveValue = true;
}
