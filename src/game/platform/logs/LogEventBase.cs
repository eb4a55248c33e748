using Engine;

namespace LogEventSystem;

/// <summary>A sink of <see cref="LogEvent"/>, which listens for the whole run.</summary>
public class LogEventBase : Component
{
    protected override void Awake()
    {
        CommonUtility.DontDestroyOnLoad(Object);
        AddLogListener();
    }

    public virtual void AddLogListener() => LogEvent.Subscribe(OnRecivedLog, Object);
    public virtual void OnRecivedLog(LogItem item) { }
}

/// <summary>Keeps the log items that a developer hands it as readable lines.</summary>
public class LogEventDebugger : Component
{
    public bool showLog = true;
    [Runtime] public string latestLog = "";
    [Runtime] public List<string> log = [];

    public void OnLogged(LogItem item) => ShowLog(item);

    public void ShowLog(LogItem item)
    {
        if (!showLog) return;
        latestLog = $"[ LOG EVENT ] NAME : {item.eventName}\tDATA : {AzureClient.AZJson.To(item.values)}";
        log.Add(latestLog);
    }
}
