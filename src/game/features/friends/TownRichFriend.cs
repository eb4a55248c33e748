using Engine;

namespace TOWN;

/// <summary>The friend whom every player has from the start. Where a single one is needed, it is the first.</summary>
public class TownRichFriend : DesignAsset<TownRichFriend>
{
    public List<FRINED> list = [];

    [Record]
    public class FRINED
    {
        public Texture? profile;
        public string preview_auth_token = "", live_auth_token = "", name = "";
        public int level;
        public List<DATA> datas = [];
        public int airport_help_time = 1440, market_help_time = 1440;

        /// <summary>Her player id on the back end that this build talks to.</summary>
        public string auth_token => AzureSettings.PreviewBuild ? preview_auth_token : live_auth_token;
    }

    [Record]
    public class DATA
    {
        public string key = "", value = "";
    }

    public static FRINED? First => Instance?.list.FirstOrDefault();

    public static FRINED? Find(string player_id) => Instance?.list.Find(friend => friend.auth_token == player_id);
    public static bool Exists(string player_id) => Find(player_id) != null;
    public static bool IsFirst(string player_id) => First?.auth_token == player_id;
}

/// <summary>May stand in a town's scene. The market and the airport renew the rich friend's lists themselves.</summary>
public class SceneTownRichFriend : Component;
