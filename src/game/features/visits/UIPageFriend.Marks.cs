using System.Numerics;
using Engine;
using USER;

namespace TOWN;

// What the buttons say about the town: where help is wanted, and what is still to be had.
public partial class UIPageFriend
{
    /// <summary>Dims a button behind which nothing is left for the player.</summary>
    static void Dim(SceneObject button, bool spent) => button.GetWidgetHelper().SetActive("wdg_receive", spent);

    static bool HasGift(string player) => !Services.take.take.HasID(player);

    [Record]
    public class HELP
    {
        /// <summary>The marks on the three buttons.</summary>
        public SceneObject airport = null!, cruise = null!, heliport = null!;
        public SceneObject quick_take_item_icon = null!;

        public void Setting()
        {
            var wanted = Services.helps.current_help_data;
            airport.Active = wanted?.HasAirportHelp() ?? false;
            heliport.Active = wanted?.HasHeliportHelp() ?? false;
            cruise.Active = wanted?.HasCruiseHelp() ?? false;
            Dim(quick_take_item_icon, !Acquaintance.IsFriend(Owner) || !HasGift(Owner));
            Offer(airport, BuildingIds.Airport);
            Offer(cruise, BuildingIds.Cruise);
            Offer(heliport, BuildingIds.Heliport);
        }

        /// <summary>Only what stands here, or may stand in the owner's other town.</summary>
        static void Offer(SceneObject mark, int port) =>
            mark.Parent!.Active = Town != null && Town.FindBuilding(port) != null || Instance.map.next_id != GameSparksVisit.AnyMap;
    }

    [Record]
    public class MARKET
    {
        public SceneObject main = null!;

        public void Setting() =>
            Dim(main, Services.market.visit?.auth_token != Owner || !Services.market.HasBuyVisitMarket());
    }

    [Record]
    public class MAP
    {
        public SceneObject main = null!;
        public Sprite icon = null!;

        /// <summary>The owner's other map, if he has opened one.</summary>
        [Runtime] public int next_id = GameSparksVisit.AnyMap;

        public void Setting()
        {
            // The main map is open also for a record that does not say so.
            next_id = SceneTown.map_id != 0 ? 0 : User.current.map_state.IsOpen(1) ? 1 : GameSparksVisit.AnyMap;
            main.Active = next_id != GameSparksVisit.AnyMap;
            if (main.Active) UIAtlasManager.Instance.Set(icon, $"icon_map{next_id}");
        }
    }

    /// <summary>The story shows the gift's button.</summary>
    [Record]
    public class TUTORIAL
    {
        public SceneObject light = null!, quick_take_item_icon = null!;
        public Tween tween_scale = null!;

        public void RoraTutorialOn()
        {
            light.Active = true;
            tween_scale.Enabled = true;
            Dim(quick_take_item_icon, true);
        }

        public void RoraTutorialOff()
        {
            light.Active = false;
            tween_scale.Enabled = false;
            tween_scale.Object.Scale = Vector3.One;
        }
    }
}
