using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The maps of the game, in the order of their ids.</summary>
public class TownMap : DesignAsset<TownMap>
{
    public List<ITEM> items = [];

    public ITEM? Get(int id) => items.ElementAtOrDefault(id);
    public static string NameOf(int id) => Localization.Get(id == 0 ? "1398 Sunmere" : "1399 Coral Hill");
    public string? GetSceneMap(int id) => Get(id)?.scene.map;
    public string? GetSceneBatch(int id) => Get(id)?.scene.batch;
    public string? GetUITitleLog(int id) => Get(id)?.ui.title_log;
    public CAMERA_CLAMP? GetCameraClamp(int id) => Get(id)?.camera_clamp;

    [Record]
    public class ITEM
    {
        public int id;
        public USER user = new();
        public SCENE scene = new();
        public CAMERA_CLAMP camera_clamp = new();
        public UI ui = new();
        /// <summary>The player level from which one may go there.</summary>
        public int limit_level;
        public List<int> missions = [];
    }

    /// <summary>The keys of the saved parts that belong to the map.</summary>
    [Record]
    public class USER
    {
        public string land = "", town = "", work = "", guest = "", npc = "";
    }

    [Record]
    public class SCENE
    {
        public string map = "", batch = "";
    }

    [Record]
    public class CAMERA_CLAMP
    {
        public float x_min, x_max, z_min, z_max;

        public bool Contains(Vector3 place) => place.X >= x_min && place.X <= x_max && place.Z >= z_min && place.Z <= z_max;
    }

    [Record]
    public class UI
    {
        public string title_log = "";
    }
}
