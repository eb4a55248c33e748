using System.Numerics;
using USER;

namespace TOWN;

public partial class UIPageEditMode
{
    /// <summary>The buildings that have been picked up. They move as one block with the first.</summary>
    public class SELECTION
    {
        public readonly List<Building> buildings = [];
        /// <summary>For each: its place seen from the first, and the tile on which it was picked up.</summary>
        public readonly List<Vector2> offsets = [], tile_position = [];

        public int Count => buildings.Count;
        public Building? First => buildings is [var first, ..] ? first : null;

        public void Push(Building building)
        {
            offsets.Add(First != null ? building.tilePos - First.tilePos : default);
            tile_position.Add(building.tilePos);
            buildings.Add(building);
        }

        /// <summary>It is neither put down nor saved.</summary>
        public void Pop(Building building)
        {
            int at = buildings.IndexOf(building);
            if (at < 0) return;
            buildings.RemoveAt(at);
            offsets.RemoveAt(at);
            tile_position.RemoveAt(at);
            for (int i = 0; i < Count; i++) offsets[i] = buildings[i].tilePos - buildings[0].tilePos;
        }

        public bool Contains(Selectable? target) => target is Building building && buildings.Contains(building);

        public void Clear()
        {
            buildings.Clear();
            offsets.Clear();
            tile_position.Clear();
        }

        public void CheckLandable() => buildings.ForEach(building => building.Placement.CheckLandable(building));
        public bool Landable() => Misplaced == null;
        /// <summary>The first that cannot stand where it is.</summary>
        public Building? Misplaced => buildings.Find(building => !building.Landable);
        public bool CanStorage() => buildings.TrueForAll(building => building.goWork == null || building.goWork.CanStorage());
        /// <summary>Replacing is switched off for every selection.</summary>
        public bool CanReplaceMode() => false;
        public bool HasGuest() => buildings.Exists(building => building.goWork != null && building.goWork.HasGuest());
        public void RotateByLand() => buildings.ForEach(UIPagePlacing.RotateByLand);

        /// <summary>The others follow the first.</summary>
        public void Move(bool animate)
        {
            for (int i = 1; i < Count; i++) MoveTo(buildings[i], buildings[0].tilePos + offsets[i], animate);
        }

        public void Back() => buildings.ForEach(Back);

        public void Back(Building building)
        {
            if (!Contains(building)) return;
            building.direction = building.direction_old;
            MoveTo(building, tile_position[buildings.IndexOf(building)], false);
            building.Placement.UpdateDirection(building, false);
        }

        static void MoveTo(Building building, Vector2 tile, bool animate) => building.Placement.MoveTile(building, tile.X, tile.Y, animate);

        /// <summary>Puts all down and sends, in one packet, the places that have changed.</summary>
        public void Unselect(bool land)
        {
            var standing = buildings.FindAll(building => land && SceneTown.owner && building != null && building.OnceLanded);
            // One that went back alone might find another of the block on its tiles.
            if (standing.Count > 1 && !standing.TrueForAll(building => building.Landable)) standing.ForEach(Back);
            Clear();
            foreach (var building in standing) building.Placement.Land(building, true, true);
            var moved = standing.FindAll(building => building.xyz != building.xyzOld || building.ID != building.ID_Last);
            var ids = moved.SelectMany(building => new[] { building.ID_Last, building.ID }).Distinct().ToList();
            // All leave before any arrives: a decoration may have taken the place of its like.
            foreach (var building in moved) Archive.Instance.Town2Pop(building.Index, building.ID_Last, building.xyzOld);
            foreach (var building in moved)
            {
                building.ID_Last = building.ID;
                building.xyzOld = building.xyz;
                Archive.Instance.Town2Push(building.Index, building.ID, building.xyz, -1);
            }
            if (ids.Count > 0) Archive.Instance.Town2Save(ids);
        }
    }
}
