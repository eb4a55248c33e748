using System.Numerics;
using Engine;

namespace TOWN;

// Choosing the workshop that goes in: in the town itself, or from a list.
public partial class UIPopupProductManager
{
    static void ShowBuilding(UIWidgetHelper widgets, BuildingWorkFactoryBase work) => widgets
        .SetAtlasImage("img_icon", work.Data.resource)
        .SetText("txt_name", work.Data.name)
        .SetText("txt_lv", UIPopupFactoryBase.LevelOf(work.Data.id));

    /// <summary>The view goes from workshop to workshop; the one that is offered is lifted and pulses.</summary>
    [Record]
    public class SelectPopup
    {
        const float PulsesASecond = 1, Brightest = .3f;

        public SceneObject root = null!, main_popup_root = null!, arrow_root = null!;

        int index;
        Building? last_building;
        /// <summary>Where the player looked before the view set out.</summary>
        Vector3 _lookedAt;

        /// <summary>The candidates, from left to right as they are seen.</summary>
        public List<BuildingWorkProduct4> List { get; private set; } = [];
        public BuildingWorkProduct4 Shown => List[index];
        public bool IsActive => root.Active;

        public void SetActive(bool active)
        {
            var view = SceneTown.Instance.camera;
            if (active) _lookedAt = view.root.Position;
            else if (last_building != null) view.MoveTo2(_lookedAt, 0);
            root.Active = active;
            main_popup_root.Active = !active;
            UnselectBuliding();
        }

        /// <summary>False when there is nothing to choose from.</summary>
        public bool Build()
        {
            var right = SceneTown.Instance.camera.child.Right with { Y = 0 };
            List = [.. Center.GetRegisterableProductList()
                .OrderBy(work => Vector3.Dot(work.Object.WorldPosition, right))
                .ThenBy(work => work.Object.WorldPosition.Z)];
            if (List.Count == 0) return false;
            SetActive(true);
            arrow_root.Active = List.Count > 1;
            BuildItem(0);
            return true;
        }

        public void BuildNextItem(int offset) => BuildItem((index + offset + List.Count) % List.Count);

        public void BuildItem(int position)
        {
            UnselectBuliding();
            index = position;
            ShowBuilding(root.GetWidgetHelper(), Shown);
            last_building = (Building)Shown.building;
            last_building.Placement.Land(last_building, false, true);
            SceneTown.Instance.Focus(last_building);
        }

        public void Pulse()
        {
            float glow = Brightest * (1 + (float)Math.Sin(Time.Now * Math.Tau * PulsesASecond)) / 2;
            Paint(Color.White with { A = glow }, Model.Selected);
        }

        public void UnselectBuliding()
        {
            Paint(Color.Clear, Color.Clear);
            if (last_building != null) last_building.Placement.Land(last_building, true, true);
            last_building = null;
        }

        void Paint(Color mark, Color outline)
        {
            if (last_building == null) return;
            var model = last_building.goCenter!.Get<Model>()!;
            model.Mark = mark;
            model.Outline = outline;
        }
    }

    [Record]
    public class SelectPopupPage
    {
        public SceneObject root = null!;
        public ReuseGrid grid = null!;

        public TypedList<BuildingWorkProduct4> Rows => field ??= new(grid, ShowBuilding);
        public bool IsActive => root.Active;

        public void SetActive(bool active) => root.Active = active;

        public void Build(List<BuildingWorkProduct4> candidates)
        {
            SetActive(true);
            Rows.Show(candidates);
        }
    }
}
