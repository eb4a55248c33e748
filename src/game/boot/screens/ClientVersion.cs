using Engine;

/// <summary>Writes on its label when the program was built.</summary>
public class ClientVersion : Component
{
    public int ver = 24181;
    public string date = "2019/05/03 16:52:39";

    protected override void Start() => Get<Label>()!.Text = $"build date : {date} : ";
}
