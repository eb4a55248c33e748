namespace Engine;

public enum LogKind { Info, Warning, Error }

/// <summary>The program's one log. A fault that repeats in every frame is written once.</summary>
public static class Log
{
    /// <summary>A program that runs for weeks forgets what it has said, and says it again.</summary>
    const int MostKnown = 10_000;
    /// <summary>What was said last still reaches a console that is well.</summary>
    static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(1);

    static readonly HashSet<string> Known = [];
    static int _errors;
    static Task _said = Task.CompletedTask;

    static Log() => AppDomain.CurrentDomain.ProcessExit += static (_, _) => _said.Wait(LongestFarewell);

    /// <summary>Every entry, with the stack of an exception; on the thread that logged it.</summary>
    public static event Action<LogKind, string, string>? Written;

    /// <summary>Entries of kind Error so far, repeated ones included.</summary>
    public static int Errors => _errors;

    public static void Info(string text) => Write(LogKind.Info, text, "");
    public static void Warning(string text) => Once(LogKind.Warning, text, "");

    public static void Error(string text)
    {
        Interlocked.Increment(ref _errors);
        Once(LogKind.Error, text, "");
    }

    public static void Error(Exception e, object? where = null)
    {
        Interlocked.Increment(ref _errors);
        var cause = e is System.Reflection.TargetInvocationException { InnerException: { } inner } ? inner : e;
        Once(LogKind.Error, $"{(where is null ? "" : where + ": ")}{cause.GetType().Name}: {cause.Message}", cause.StackTrace ?? "");
    }

    static void Once(LogKind kind, string text, string stack)
    {
        lock (Known)
        {
            if (Known.Count == MostKnown) Known.Clear();
            if (!Known.Add(text + stack)) return;
        }
        Write(kind, text, stack);
    }

    static void Write(LogKind kind, string text, string stack)
    {
        Written?.Invoke(kind, text, stack);
        // A console stands still while somebody marks a text in it or has stopped the output. The game would, too, and all players of a host.
        if (LogFile.Place == null) Say(kind, text, stack);
        else lock (Known) _said = _said.ContinueWith(_ => Say(kind, text, stack), TaskScheduler.Default);
    }

    static void Say(LogKind kind, string text, string stack)
    {
        var to = kind == LogKind.Info ? Console.Out : Console.Error;
        try
        {
            to.WriteLine(kind == LogKind.Info ? text : $"{kind.ToString().ToLowerInvariant()}: {text}");
            if (stack != "") to.WriteLine(stack);
        }
        catch (IOException) { }     // it may go to a file on a full disk, and nothing may end for want of a log
    }

    internal static void Reset()
    {
        lock (Known) Known.Clear();
        _errors = 0;
    }
}
