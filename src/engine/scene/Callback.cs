namespace Engine;

/// <summary>A call set in a file or by code: a method of a component by name with up to two arguments, or a plain action.</summary>
[Record]
public sealed class Callback
{
    public SceneObject? Target;
    public string Method = "";
    public object?[] Arguments = [];
    [Runtime] public Action? Action;

    public Callback() { }
    public Callback(Action action) => Action = action;
    public Callback(SceneObject target, string method, params object?[] arguments) => (Target, Method, Arguments) = (target, method, arguments);

    public void Run()
    {
        if (Action != null) Guard.Run(Action);
        else if (Target != null) Target.Send(Method, Arguments);
    }
}

/// <summary>The handlers of one event, run in order. The list may change while it runs: the run goes on with what it began with.</summary>
[Record]
public sealed class Callbacks
{
    [Authored] Callback[] _calls = [];

    public int Count => _calls.Length;

    public Callback Add(Callback call)
    {
        _calls = [.. _calls, call];
        return call;
    }
    public Callback Add(Action action) => Add(new Callback(action));
    public void Set(Action action)
    {
        Clear();
        Add(action);
    }
    public void Clear() => _calls = [];

    public void Run()
    {
        foreach (var call in _calls) call.Run();
    }
}
