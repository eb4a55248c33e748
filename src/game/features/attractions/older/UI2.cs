using Engine;
using MazeGenerator;

/// <summary>The head of the scene "maze", which draws a maze of the size that is typed in.</summary>
public class UI2 : Component
{
    public Widget rectHeader = null!;
    public InputField inputRows = null!, inputColumns = null!;
    public Button btnGenerate = null!;
    /// <summary>Says what is wrong with the size.</summary>
    public SceneObject refusal = null!;

    public void BtnGeneration_Clicked()
    {
        btnGenerate.Interactive = false;
        int rows = StringUtility.GetID(inputRows.Text), columns = StringUtility.GetID(inputColumns.Text);
        float header = rectHeader.Size.Y / Canvas.Height * Generator.Instance.ViewHeight;
        refusal.Active = false;
        try
        {
            Generator.Instance.CreateMaze(rows, columns, header, MazeGenerator_ProcessFinished);
        }
        catch (ArgumentException)
        {
            refusal.Active = true;
            MazeGenerator_ProcessFinished();
        }
    }

    void MazeGenerator_ProcessFinished() => btnGenerate.Interactive = true;
}
