namespace AzureClient;

/// <summary>Something that the back end tells without being asked for it.</summary>
public abstract class AZMessage(AZData data) : AZTypedResponse(data)
{
    /// <summary>Makes the typed message, by the record's "@class".</summary>
    public static readonly Dictionary<string, Func<AZData, AZMessage>> handlers = [];

    public AZInstance? gsInstance;

    public string? MessageId => response.GetString("messageId");
    public string? Title => response.GetString("title");
    public string? SubTitle => response.GetString("subTitle");
    public string? Summary => response.GetString("summary");
    public bool? Notification => response.GetBoolean("notification");

    public abstract void NotifyListeners();

    /// <summary>Null when no class is registered for the record. One for its ext code wins over the general one.</summary>
    public static AZMessage? CreateMessageFromObject(AZInstance gsInstance, AZObject messageData)
    {
        var create = handlers.GetValueOrDefault($"{messageData.Type}_{messageData.GetString("extCode")}")
            ?? handlers.GetValueOrDefault($"{messageData.Type}");
        var message = create?.Invoke(messageData);
        message?.gsInstance = gsInstance;
        return message;
    }
}

/// <summary>A kind of message with listeners of its own, registered under the name of its class.</summary>
public abstract class AZMessage<T>(AZData data) : AZMessage(data) where T : AZMessage<T>
{
    public static Action<T>? Listener { get; set; }

    public static T Create(AZData data) => Wrap<T>(data);
    public static void RegisterMessageType() => handlers["." + typeof(T).Name] = Create;

    public override void NotifyListeners() => Tell(Listener, (T)this);

    /// <summary>A listener that throws does not keep the message from the others.</summary>
    protected static void Tell<M>(Action<M>? listeners, M message)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Engine.Guard.Run(message, listener);
    }
}

/// <summary>A polled message. Every service hears every one and picks its own by <see cref="ExtCode"/>.</summary>
public class ScriptMessage(AZData data) : AZMessage<ScriptMessage>(data)
{
    public string? ExtCode => response.GetString("extCode");
    public AZData? Data => response.GetObject("data");
    /// <summary>Epoch milliseconds of the server's clock.</summary>
    public long? When => response.GetLong("when");
}
