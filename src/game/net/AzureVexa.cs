using AzureClient;
using Engine;

/// <summary>Starts the client of the back end from a scene.</summary>
public class AzureVexa : Component
{
    /// <summary>Without any, those of the content serve.</summary>
    public AzureSettings? settings;

    protected override void Start()
    {
        Object.Add<DefaultPlatform>();
        AZ.TraceMessages = true;
    }
}
