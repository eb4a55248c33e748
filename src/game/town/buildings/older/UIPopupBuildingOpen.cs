using Engine;

/// <summary>Shows the buildings that a new level has brought, one after the other.</summary>
public class UIPopupBuildingOpen : UIPopupBase
{
    const float FlashSeconds = .5f;

    /// <summary>Runs once when there is nothing more to show.</summary>
    [Runtime] public Action? onClose;

    readonly Queue<int> build = [];

    public void AddBuild(int id) => build.Enqueue(id);
    public override void Esc() => OnClose();
    public void OnClose() => Open();

    public void Open()
    {
        if (build.TryDequeue(out int id))
        {
            Object.Active = true;
            Widgets.SetText("txt_name", AssetHelper.GetName(id))
                .SetAtlasImage("img_building", AssetHelper.GetResource(id))
                .SetWidgetVisible("img_light", true);
            Widgets.GetWidget("img_light")!.FadeTo(0, FlashSeconds);
            return;
        }
        End(true);
        var closed = onClose;
        onClose = null;
        closed?.Invoke();
    }
}
