using System.Numerics;
using Engine;

namespace TOWN;

// The view, the hour and the glow, which go with the player from one visited town to the next.
public partial class UIPageFriend
{
    const string Bloom = "bloom";

    /// <summary>Where the next town opens, for once.</summary>
    public static readonly CAMERA_FIX_POSITION camera_fix_position = new();

    public CAMERA_WIDGET camera_widget = new();

    readonly CAMERA_VALUE camera_value = new();
    /// <summary>The chosen hour; -1 for the one at which the town was found.</summary>
    int hour_index = -1;

    /// <summary>The panel of options, and the marks of those that are on.</summary>
    [Record]
    public class CAMERA_WIDGET
    {
        public SceneObject main = null!, @lock = null!, hdr = null!;
        public SceneObject[] hours = [];
    }

    /// <summary>The view, and the town's clock and glow as its load left them.</summary>
    public class CAMERA_VALUE : UIPageStore.CAMERA_SETTING
    {
        public bool run;
        public float hour;
        /// <summary>The position means nothing on another map.</summary>
        public Vector3 position;
        public int map_id = -1;

        /// <summary>No town has been visited yet.</summary>
        public bool once_modify = true;
    }

    public class CAMERA_FIX_POSITION
    {
        public bool modify;
        public Vector3 position;
    }

    static SceneTownTimeOfDay Clock => SceneTownTimeOfDay.Instance;

    public void BackupCameraValue()
    {
        camera_value.Capture();
        (camera_value.position, camera_value.map_id) = (View.root.Position, SceneTown.map_id);
    }

    void InitCamera()
    {
        camera_value.Restore();
        if (camera_value.map_id == SceneTown.map_id) View.root.Position = camera_value.position;
        // It is meant for the rich friend's town, and the way there may have failed.
        if (camera_fix_position.modify && TownRichFriend.Exists(Owner))
        {
            View.ResetRotation();
            View.root.Position = camera_fix_position.position;
            BackupCameraValue();
        }
        camera_fix_position.modify = false;
        camera_fix_position.position = Vector3.Zero;

        camera_value.run = Clock.run;
        camera_value.hour = SceneTownTimeOfDay.value;
        Clock.run = false;
        camera_value.hdr = View.post_processing.IsApply(Bloom);
        if (camera_value.once_modify)
        {
            camera_value.once_modify = false;
            camera_widget.hdr.Active = camera_value.hdr;
            View.rotaion.dirty = true;
        }
        Apply();
        View.UpdateRotation();
    }

    void Apply()
    {
        Glow(camera_widget.hdr.Active);
        ApplyLock();
        SceneTownTimeOfDay.value = hour_index < 0 ? camera_value.hour : UIPageStore.time_of_day.hours[hour_index];
    }

    /// <summary>As in the editor, the lock keeps the view from turning.</summary>
    void ApplyLock() => View.rotaion.update = !camera_widget.@lock.Active;

    void ResetCamera()
    {
        BackupCameraValue();
        Clock.run = camera_value.run;
        SceneTownTimeOfDay.value = camera_value.hour;
        Glow(camera_value.hdr);
    }

    static void Glow(bool on)
    {
        View.post_processing.Clear();
        if (on) View.post_processing.Apply(Bloom);
    }

    public void OnOpenOption() => camera_widget.main.Active = true;
    public void OnCloseOption() => camera_widget.main.Active = false;

    public void OnCameraHDR()
    {
        camera_widget.hdr.Active = !camera_widget.hdr.Active;
        Apply();
    }

    public void OnCameraLock()
    {
        camera_widget.@lock.Active = !camera_widget.@lock.Active;
        BackupCameraValue();
        Apply();
    }

    public void OnCameraReset()
    {
        ResetCameraRotation();
        BackupCameraValue();
        Apply();
    }

    /// <summary>The button's name ends in its number. The hour that is chosen already is let go.</summary>
    public void OnChangeTimeHour(SceneObject button)
    {
        int index = StringUtility.GetIndex(button.Name);
        hour_index = index == hour_index ? -1 : index;
        foreach (var (number, mark) in camera_widget.hours.Index()) mark.Active = number == hour_index;
        Apply();
    }
}
