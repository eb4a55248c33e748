namespace Engine.Tests;

/// <summary>What every sound of the game keeps to, so that none hurts, clicks, drowns the others or gets lost on small loudspeakers.</summary>
public class SoundLevels
{
    [Fact]
    public void Every_sound_keeps_them()
    {
        World.Reset();
        var recipes = Resources.FilesIn("sounds", ".sfx").SelectMany(SoundRecipe.Read).ToList();
        var kit = recipes.Where(r => r.Kind == "kit").ToDictionary(r => r.Name);
        var songs = Resources.FilesIn("sounds/music", ".song").Select(Song.Read).ToList();
        Assert.True(recipes.Count > 70 && songs.Count > 7 && Log.Errors == 0);

        var faults = recipes.AsParallel().SelectMany(r => Effect(r).Select(f => $"{r.Name}: {f}"))
            .Concat(songs.AsParallel().WithDegreeOfParallelism(3).SelectMany(s => Music(s, kit).Select(f => $"{s.Name}: {f}"))).ToList();

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    static IEnumerable<string> Effect(SoundRecipe recipe)
    {
        var clip = SoundRenderer.Render(recipe);
        double wanted = SoundRecipe.Kinds[recipe.Kind] + recipe.Get("level", 0), loud = Loudness.Momentary(clip);
        var (low, high) = Measure.Balance(clip);
        bool loops = recipe.Get("loop", 0) > 0;
        if (Math.Abs(loud - wanted) > 0.7) yield return $"loudness {loud:0.0} LUFS, wanted {wanted:0.0}";
        if (low > 0.7 && recipe.Kind != "kit") yield return $"{low:0%} lies below 200 Hz and is lost on small loudspeakers";
        if (high > 0.059) yield return $"sharp: {high:0.0%} lies above 6 kHz";
        if (clip.Seconds > 0.45 && recipe.Kind == "tap") yield return $"{clip.Seconds:0.00} s is too long for a tap";
        if (clip.Seconds > SoundRenderer.Seconds(recipe) + 0.001) yield return $"sounds for {clip.Seconds} s, said {SoundRenderer.Seconds(recipe)}";
        if (!loops && Math.Abs(clip.Left[^1]) > 0.001) yield return "ends with a step";
        foreach (var fault in Wave(clip, loops ? 0.01 : null, clip.Seconds > 20 ? -36 : -43)) yield return fault;
    }

    static IEnumerable<string> Music(Song song, Dictionary<string, SoundRecipe> kit)
    {
        var clip = new SongRenderer(kit).Render(song);
        double loud = Loudness.Integrated(clip), high = Measure.Balance(clip).High;
        if (Math.Abs(loud - song.Lufs) > 0.5) yield return $"loudness {loud:0.0} LUFS, wanted {song.Lufs:0.0}";
        if (high > 0.015) yield return $"sharp: {high:0.0%} lies above 6 kHz";
        if (clip.Left[^(Samples.Rate / 10)..].Max(Math.Abs) > 0.01) yield return "breaks off";
        if (Math.Abs(clip.Seconds - song.Seconds) > 0.001) yield return $"sounds for {clip.Seconds} s, said {song.Seconds}";
        foreach (var fault in Wave(clip, song.Loop ? 0.03 : null, -36)) yield return fault;
    }

    static IEnumerable<string> Wave(Samples clip, double? seam, double click)
    {
        double sum = 0;
        foreach (float x in clip.Left) sum += x;
        if (!double.IsFinite(sum + clip.Peak)) yield return "not a number";
        if (Measure.Db(clip.Peak) > -1) yield return $"peak {Measure.Db(clip.Peak):0.0} dB";
        if (Math.Abs(sum / clip.Length) > 0.001) yield return "constant offset";
        if (Measure.Click(clip) is var found && found > click) yield return $"clicks with {found:0} dB";
        if (Math.Abs(clip.Left[0]) > 0.02) yield return "starts with a step";
        if (seam < Math.Abs(clip.Left[0] - clip.Left[^1])) yield return "a step at the seam";
    }
}
