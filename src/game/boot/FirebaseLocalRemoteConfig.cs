using Engine;

namespace TOWN;

/// <summary>A designer's own list of remote settings, kept beside the game's defaults in content/remote.</summary>
public class FirebaseLocalRemoteConfig : DesignAsset<FirebaseLocalRemoteConfig>
{
    public List<ITEM> items = [];

    [Record]
    public class ITEM
    {
        public string key = "", value = "";
    }
}
