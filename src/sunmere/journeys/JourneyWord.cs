using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;
using Engine;

namespace Sunmere;

static class JourneyWord
{
    [Word("journey", "FILE|FOLDER ... [--window|--offscreen]", "plays journeys; blind unless told otherwise")]
    static int Run(Arguments arguments)
    {
        var files = arguments.Names.SelectMany(FilesOf).ToList();
        if (files.Count == 0) throw new Refusal($"Which journey? {Words.Typed("journey opening --offscreen")}, {Words.Typed("journey tests/journeys")}");
        if (files.Count > 1) return PlayAll(files, arguments);
        if (arguments["stretch"] == null) return PlayWhole(files[0], arguments);
        var mode = arguments.Has("window") ? WindowMode.Shown : arguments.Has("offscreen") ? WindowMode.Offscreen : WindowMode.Blind;
        Journey.Play(files[0], (int)arguments.Number("stretch", 0), mode, arguments);
        return 0;
    }

    static IEnumerable<string> FilesOf(string name)
    {
        if (Directory.Exists(name)) return Below(name, "*");
        if (File.Exists(name)) return [name];
        var folder = Path.Combine(Session.Project, "tests", "journeys", Path.GetDirectoryName(name) ?? "");
        var known = Directory.Exists(folder) ? Below(folder, Path.GetFileName(name)) : [];
        return known.Any() ? known : throw new Refusal($"There is no journey '{name}'.");

        static IEnumerable<string> Below(string folder, string name) =>
            Directory.GetFiles(folder, name + ".journey", SearchOption.AllDirectories).Order();
    }

    static int PlayWhole(string file, Arguments arguments)
    {
        var home = Directory.CreateTempSubdirectory("sunmere-");
        var watch = Stopwatch.StartNew();
        var (width, height) = arguments.Size;       // a journey's places are pixels: its window must not follow the display's scale
        try
        {
            for (int stretch = 0; stretch < Journey.Stretches(file).Count; stretch++)
            {
                string[] words = ["journey", file, $"home={home.FullName}", $"stretch={stretch}", $"size={width}x{height}", .. arguments.Options];
                if (Session.RunAnother(words) != 0) return 1;
            }
            Console.WriteLine(Verdict(file, passed: true, watch));
            return 0;
        }
        finally { home.Delete(recursive: true); }
    }

    static int PlayAll(List<string> files, Arguments arguments)
    {
        int failed = 0;
        Parallel.ForEach(Partitioner.Create(files, EnumerablePartitionerOptions.NoBuffering),
            new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount * 3 / 4) }, file =>
        {
            var start = Session.Another(["journey", file, .. arguments.Options]);
            start.RedirectStandardOutput = start.RedirectStandardError = true;
            start.StandardOutputEncoding = start.StandardErrorEncoding = Encoding.UTF8;
            var watch = Stopwatch.StartNew();
            using var process = Process.Start(start)!;
            var said = process.StandardOutput.ReadToEndAsync();
            string complaint = process.StandardError.ReadToEnd();
            process.WaitForExit();
            bool passed = process.ExitCode == 0;
            if (!passed) Interlocked.Increment(ref failed);
            string head = Verdict(file, passed, watch);
            Console.WriteLine(passed ? head : $"{head}\n{said.Result}{complaint}");
        });
        Console.WriteLine($"journeys: {files.Count - failed} passed, {failed} failed");
        return Math.Sign(failed);
    }

    static string Verdict(string file, bool passed, Stopwatch watch) =>
        $"{(passed ? "ok    " : "FAILED")} {Path.GetFileNameWithoutExtension(file)} ({watch.Elapsed.TotalSeconds:0.0} s)";
}
