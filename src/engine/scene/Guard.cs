namespace Engine;

/// <summary>Runs calls into game code: an exception ends that one call, is logged, and stops nothing else.</summary>
public static class Guard
{
    public static void Run<T>(T target, Action<T> call)
    {
        try { call(target); }
        catch (Exception e) { Log.Error(e, target); }
    }

    public static void Run(Action call)
    {
        try { call(); }
        catch (Exception e) { Log.Error(e, call.Method.DeclaringType?.Name); }
    }
}
