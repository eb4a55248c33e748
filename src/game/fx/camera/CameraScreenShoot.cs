using Engine;

/// <summary>Saves what the window shows among the player's pictures, and says where.</summary>
public class CameraScreenShoot : Component
{
    /// <summary>Set to ask for one picture; false again when it has been taken.</summary>
    public static bool take;

    protected override void LateUpdate()
    {
        if (!take) return;
        take = false;
        string file = Storage.PathOf($"pictures/{Time.LocalNow:yyyy-MM-dd HH.mm.ss}.png");
        bool saved = Screen.SavePicture(file);
        UIToast.Message(saved ? Localization.Format("view.saved", Path.GetDirectoryName(file))
            : Localization.Get("862 This does not work right now."));
    }
}
