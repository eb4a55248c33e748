namespace Engine;

/// <summary>Shows alerts as a window over every other canvas.</summary>
public sealed class AlertWindow : Component, IAlertView
{
    public Label? Title, Text;
    public Button[] Buttons = [];

    Alert? _alert;

    /// <summary>The window, hidden as yet; null when there is no file for it.</summary>
    internal static AlertWindow? Open()
    {
        if (Resources.File("scenes/alert", ".xml") is null) return null;
        SceneFiles.Place("scenes/alert", Scene.Lasting);
        return Scene.Lasting.Roots[^1].GetBelow<AlertWindow>(inactive: true);
    }

    public void Show(Alert alert)
    {
        _alert = alert;
        (Title!.Text, Text!.Text) = (alert.Title, alert.Text);
        for (int i = 0; i < Buttons.Length; i++)
        {
            Buttons[i].Object.Active = i < alert.Buttons.Count;
            if (i < alert.Buttons.Count) Buttons[i].Object.GetBelow<Label>(inactive: true)!.Text = alert.Buttons[i];
        }
        Object.Active = true;
    }

    public void Hide() => Object.Active = false;

    void Press(int button) => _alert?.Answer(button);
}
