namespace AzureClient;

/// <summary>Hands a record to the listeners of the class that is registered for it.</summary>
public static class AZMessageHandler
{
    public static Action<AZMessage>? _AllMessages { get; set; }

    public static void HandleMessage(AZInstance gsInstance, AZObject messageData)
    {
        if (AZMessage.CreateMessageFromObject(gsInstance, messageData) is not { } message) return;
        _AllMessages?.Invoke(message);
        message.NotifyListeners();
    }
}

public static class AZAllMessageTypes
{
    /// <summary>All but the classes of single ext codes, which would take their messages from the listeners of plain script messages.</summary>
    public static void RegisterAllMessageTypes()
    {
        foreach (var type in typeof(AZMessage).Assembly.GetTypes())
        {
            if (type.IsAbstract || !type.IsSubclassOf(typeof(AZMessage)) || type.IsSubclassOf(typeof(ScriptMessage))) continue;
            AZMessage.handlers["." + type.Name] = data => (AZMessage)Activator.CreateInstance(type, data)!;
        }
    }
}
