using Engine;

/// <summary>Writes on its label when the program was built.</summary>
public class ClientVersion : Component
{
    public string date = $"{Device.Built:yyyy/MM/dd HH:mm:ss}";

    protected override void Start() => Get<Label>()!.Text = $"build date : {date} : ";
}
