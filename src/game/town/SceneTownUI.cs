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
    }

    public void Close()
    {
        var popup = current;
        current = null;
        @object = null;
        if (popup != null && popup.Active) popup.Send("Close");
    }
}
