using Engine;

/// <summary>Writes on its label when the program was built.</summary>
public class ClientVersion : Component
{
    public string date = $"{Device.Built:yyyy/MM/dd HH:mm:ss}";
    /// <summary>The words around the date, for a label that players read.</summary>
    public string key = "";

    protected override void Start() => OnLocalize();

    void OnLocalize() => Get<Label>()!.Text = key == "" ? $"build date : {date} : " : Localization.Format(key, date);
}
