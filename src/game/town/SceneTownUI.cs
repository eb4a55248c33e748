using Engine;

namespace TOWN;

/// <summary>Keeps the popup of the selected object open, and no other.</summary>
public class SceneTownUI : Component
{
    /// <summary>Opens something else than the object's own popup: a visit shows what a building is.</summary>
    public static Func<Selectable, SceneObject?>? onOpenPopup;

    SceneObject? current;
    Selectable? @object;

    public void SetCurrent(SceneObject? popup) => current = popup;
    public void SetObject(Selectable? selectable) => @object = selectable;

    protected override void Update()
    {
        var selected = SceneTown.objectSelected.Value;
        if (selected != null && selected == @object) return;
        if (selected == null || SceneTown.Instance.EditMode)
        {
            Close();
            return;
        }
        // Noted first: a popup that fails to open is not tried again in every frame.
        @object = selected;
        var popup = onOpenPopup != null ? onOpenPopup(selected) : selected.OpenPopup();
        if (popup != current) Close();
        current = popup;
        @object = selected;
        if (popup == null && selected is BuildingBase && SceneTown.owner && !UIPopupBase.IsTutorial && !UIPopupRoot.Instance.IsOpen()) LetGo(selected);
    }

    /// <summary>What has nothing to show would only keep the town's bubbles hidden.</summary>
    static void LetGo(Selectable selected)
    {
        if (SceneTown.objectSelected.Value == selected) SceneTown.BuildingLandUnselect();
    }

    public void Close()
    {
        var popup = current;
        current = null;
        @object = null;
        if (popup != null && popup.Active) popup.Send("Close");
    }
}
