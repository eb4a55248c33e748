using Engine;

namespace TOWN;

/// <summary>Offers to leave a lesson out.</summary>
public class UIPopupTutorialSkip : UIPopup
{
    public Label title = null!, desc = null!;
    public Sprite icon = null!;

    Action? action;

    public static SceneObject? Set(TutorialSkipData data, Action? skipped)
    {
        if (UIPopupRoot.Activate<UIPopupTutorialSkip>("tutorial_skip") is not { } popup) return null;
        popup.Open(data, skipped);
        return popup.Object;
    }

    public void Open(TutorialSkipData data, Action? skipped)
    {
        action = skipped;
        title.Text = data.title;
        desc.Text = data.desc;
        UIAtlasManager.Instance.Set(icon, data.resource);
    }

    public void OnOk()
    {
        action?.Invoke();
        Close();
    }

    public override void Close()
    {
        action = null;
        base.Close();
    }
}

/// <summary>Shows the text of a report.</summary>
public class UIPopupJournal : UIPopup
{
    public Label desc = null!;
    /// <summary>Runs once, when the player closes it.</summary>
    [Runtime] public Action? onClose;

    public void Open(int id)
    {
        Begin();
        desc.Text = GameDatabase.Instance.report_data.First(report => report.id == id).desc;
    }

    public override void OnClose()
    {
        var closed = onClose;
        onClose = null;
        closed?.Invoke();
        Close();
    }
}

/// <summary>The title page of the story.</summary>
public class UIPopupChapter : UIPopup;
