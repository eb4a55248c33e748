using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>One building on a board, with guests in its seats. Shops and storages open its popup through it.</summary>
public class UIBuildingModelViewer : Component
{
    const string Board = "preview_board";
    /// <summary>Kinds of guest from this id on are not ordinary ones.</summary>
    const int FirstSpecialGuest = 14;
    /// <summary>Floors and paths are seen from higher up, by so many degrees.</summary>
    const float FlatTilt = 20;

    /// <summary>The camera for buildings of a size and above.</summary>
    [Record]
    public class CAMERA_VALUE
    {
        public int key;
        public float distance;
        /// <summary>How far the player may zoom, in degrees of the field of view.</summary>
        public RangeSingle fov_range = new() { min = -15, max = 15 };
    }

    public static UIBuildingModelViewer Instance =>
        UIPopupRoot.Instance.Find(UIPopupBuildingPreview.Popup)!.Get<UIBuildingModelViewer>()!;

    public UIModelView view = null!;
    /// <summary>Only where the player meets it, not on the developers' page.</summary>
    public UIPopupBuildingPreview preview_popup => Get<UIPopupBuildingPreview>()!;
    /// <summary>By rising size.</summary>
    public CAMERA_VALUE[] camera_values = [];
    public float default_pitch = 26;

    [Runtime] public BuildingPreview? building;
    public readonly List<NPCGuestPreview> guests = [];

    readonly List<Billboard> billboards = [];
    CAMERA_VALUE current_camera_value = new();
    float _fov;

    /// <summary>What turns the model; null while none is shown.</summary>
    public SceneObject? pivot => building != null ? view.Table : null;

    /// <summary>What happens out at sea has no ground and no seats to show.</summary>
    public static bool IsFlat(BuildingData data) =>
        data is { category: 2, sub_category: 2 } && (data.area & (int)KZMArea.BEACH) != 0;

    /// <summary>The side of the board, in tiles.</summary>
    public static float SizeOf(BuildingData data) => Math.Max(data.x, data.y) switch
    {
        > 4 and var side => side,
        var side when data.x != data.y => side + .5f,
        1 => 3,
        var side => side + 1,
    };

    public void Open(int id)
    {
        Close();
        if (GameDatabaseSearch.Building(id) is not { } data) return;
        float size = SizeOf(data);
        var stage = new SceneObject("preview");
        building = new SceneObject("building", stage).Add(new BuildingPreview());
        building.Init(id, true);
        if (building.goWork is BuildingWorkNeighbor piece) piece.SetState(0);

        current_camera_value = camera_values.LastOrDefault(preset => preset.key <= size) ?? new();
        view.pitch = default_pitch + (data is { category: 4, sub_category: 3 or 6 } ? FlatTilt : 0);
        view.Show(stage, current_camera_value.distance);
        // The building has turned its model round, as it does in the town.
        view.Table!.Rotation *= Turn.FromAngles(new(0, 180, 0));
        if (!IsFlat(data)) Model.Make(Board, stage).Object.Scale = new(size, 1, size);
        _fov = view.Camera.FieldOfView;
        stage.GetAllBelow(billboards);
        if (!IsFlat(data) && building.goWork is BuildingWorkServiceBase service) Seat(service, stage);
        stage.SetLayerDeep(Layers.Preview);
    }

    void Seat(BuildingWorkServiceBase service, SceneObject stage)
    {
        var kinds = GameDatabase.Instance.guests.FindAll(kind => kind.id < FirstSpecialGuest);
        for (int slot = 0; slot < service.slots.Length; slot++)
        {
            var kind = kinds.GetRandom()!;
            var body = new SceneObject("guest", stage);
            var guest = body.Add(new NPCGuestPreview { ID = kind.id, prefabs = Characters.Make(kind.resource, body) });
            guest.Init(0);
            guests.Add(guest);
            service.PreviewEnter(guest, slot);
        }
    }

    public void Close()
    {
        if (building != null && building.goWork is BuildingWorkServiceBase service)
            foreach (var (slot, guest) in guests.Index()) service.PreviewExit(guest, slot);
        guests.Clear();
        billboards.Clear();
        building = null;
        view.Clear();
    }

    /// <summary>Widens the field of view by so many degrees.</summary>
    public void Zoom(float delta)
    {
        if (building == null) return;
        var range = current_camera_value.fov_range;
        view.Camera.FieldOfView = Math.Clamp(view.Camera.FieldOfView + delta, _fov + range.min, _fov + range.max);
    }

    public UIPopupBuildingPreview OpenPreviewPopup(int id, bool expect_last)
    {
        if (expect_last) return OpenLastBuildingPreviewPopup(id);
        preview_popup.Open(id);
        return preview_popup;
    }

    /// <summary>Shows what a building becomes with its last upgrade.</summary>
    public UIPopupBuildingPreview OpenLastBuildingPreviewPopup(int id)
    {
        if (id.Is(KZMType.Shard)) preview_popup.Open(id);
        else if (GameDatabaseSearch.Building(id) is { } data) preview_popup.Open(data.Last);
        return preview_popup;
    }

    public void ClosePreviewPopup() => preview_popup.Close();
    public bool GetPreviewPopupActive() => preview_popup.IsOpened;

    protected override void LateUpdate()
    {
        if (building == null) return;
        var camera = view.Camera.Object;
        var facing = new SceneTownCamera.CameraRotationUpdateArg
        {
            position = camera.Forward,
            up = Vector3.Transform(Vector3.UnitY, camera.WorldRotation),
        };
        foreach (var billboard in billboards) billboard.DoUpdate(facing);
        // Guests pick up props while they play.
        pivot!.SetLayerDeep(Layers.Preview);
    }
}
