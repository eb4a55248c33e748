using Engine;

// Components that only mark what they stand on. Scenes and layouts of older versions name them.
public class UIPopupEquipmentMain : Component;
public class UIPopupEquipmentSelect : Component;
public class UIPopupGacha : Component;
public class UIPopupGachaItem : Component;
public class UIPopupMap : Component;
public class UIPopupMinimap : Component;
public class UIPopupCashComplete : Component;
public class UIWidgetFocus : Component;
public class GameSparksManager : Component;
public class GameSparksItemLimit : Component;
public class GameSparksMessage : Component;

namespace USER
{
    /// <summary>A developer's panel of older scenes, which takes itself away.</summary>
    public class UserDebug : Component
    {
        protected override void Awake() => Object.Destroy();
    }
}

namespace TOWN
{
    public class LandLine : Component;

    public class AdjustBuildingPosition : Component
    {
        public SceneObject? deco, @lock;
    }

    /// <summary>The sites and signs that obstacles of each size leave.</summary>
    public class ObstacleGenerator : Component
    {
        public List<SceneObject> install = [], complete = [];
    }
}
