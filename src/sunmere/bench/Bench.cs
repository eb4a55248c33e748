using System.Diagnostics;
using Engine;

namespace Sunmere;

/// <summary>Marks <c>static void Run()</c> or <c>Run(Arguments)</c>, which measures in a process of its own and tells <see cref="Bench.Report"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class BenchAttribute(string name, WindowMode mode = WindowMode.Blind) : Attribute
{
    public string Name => name;
    public WindowMode Mode => mode;
}

static class Bench
{
    static bool _missed;

    [Word("bench", "[NAME]", "measures; one 'name value unit' a line")]
    static int Run(Arguments arguments)
    {
        var all = Marked<BenchAttribute>.All;
        if (arguments.TakeFirst() is not { } name)
            return Math.Sign(all.Count(b => Session.RunAnother(["bench", b.Mark.Name, .. arguments.Options]) != 0));
        var bench = all.Find(b => b.Mark.Name == name)
            ?? throw new Refusal($"There is no bench '{name}', only: {string.Join(", ", all.Select(b => b.Mark.Name))}.");
        Session.Open(bench.Mark.Mode, arguments);
        bench.Call(arguments);
        return _missed || Log.Errors > 0 ? 1 : 0;
    }

    /// <summary>Prints a figure; one beyond its limit is said again on the error stream and fails the run.</summary>
    public static void Report(string name, double value, string unit, double atMost = double.MaxValue, double atLeast = double.MinValue)
    {
        Console.WriteLine($"{name} {value:0.###} {unit}");
        if (value <= atMost && value >= atLeast) return;
        _missed = true;
        Console.Error.WriteLine($"  {name} should be {(value > atMost ? $"at most {atMost}" : $"at least {atLeast}")} {unit}");
    }

    /// <summary>Times some work again and again, after a third as many rounds to warm up.</summary>
    public static Timing Time(int rounds, Action work)
    {
        for (int i = 0; i < rounds / 3; i++) work();
        var times = new double[rounds];
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < rounds; i++)
        {
            long began = Stopwatch.GetTimestamp();
            work();
            times[i] = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
        }
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(times);
        return new(times[rounds / 2], times[rounds * 95 / 100], allocated / (double)rounds);
    }

    /// <summary>One frame, with its drawing waited for.</summary>
    public static void Frame()
    {
        Window.Frame();
        if (Gpu.Ready) Gpu.Gl.Finish();
    }
}

/// <summary>Milliseconds of the middle round and of the one that 95 % stay under; bytes allocated in a round.</summary>
readonly record struct Timing(double Median, double Slow, double Bytes);
