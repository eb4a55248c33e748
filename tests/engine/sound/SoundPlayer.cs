namespace Engine.Tests;

/// <summary>What sounds, for how long and how loud, with the game's clock in place of a device.</summary>
public sealed class SoundPlayer : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>A tone of one value, so that what is mixed can be read off.</summary>
    static Sound Flat(double seconds, float level = .25f)
    {
        int frames = (int)(seconds * Samples.Rate);
        var side = Enumerable.Repeat(level, frames).ToArray();
        var sound = new Sound("flat", seconds, isMusic: false, file: null, () => new Samples(side, side));
        sound.Make();
        return sound;
    }

    static AudioSource Source(Sound? clip = null) => new SceneObject("s").Add(new AudioSource { Clip = clip });

    static void Frames(int count)
    {
        for (int i = 0; i < count; i++) World.Step();
    }

    static (float Left, float Right) Heard(int frames = 480)
    {
        var block = new float[frames * 2];
        Mixer.Mix(block);
        return (block[^2], block[^1]);
    }

    [Theory]
    [InlineData(1, false, 60)]
    [InlineData(2, false, 30)]      // an octave up ends in half the time
    [InlineData(1, true, null)]
    public void Ends_when_it_would_be_heard_to_end(float pitch, bool loop, int? ends)
    {
        World.Reset();
        var source = Source(Flat(1));
        (source.Pitch, source.Loop) = (pitch, loop);
        source.Play();
        for (int frame = 1; frame <= 130; frame++)
        {
            Frames(1);
            Assert.Equal(ends == null || frame < ends, source.Playing);
        }
        if (loop) Assert.InRange(source.PlaybackTime, .16f, .18f);
    }

    [Fact]
    public void Short_sounds_overlap_and_stop_with_their_source()
    {
        World.Reset();
        var source = Source(Flat(9));
        source.Volume = .5f;
        source.Play();
        source.PlayOnce(Flat(9), .5f);
        source.PlayOnce(Flat(.01), 1);
        Assert.Equal(.25f * (.5f + .25f + .5f), Heard().Left, .001f);
        Assert.Equal(.25f * (.5f + .25f), Heard().Left, .001f);
        source.Volume = 1;
        Frames(1);
        Heard();
        Assert.Equal(.25f * 1.5f, Heard().Left, .001f);
        source.Stop();
        Assert.False(source.Playing);
        Heard();
        Assert.Equal(0, Heard().Left);
    }

    [Fact]
    public void A_minimised_window_saves_no_sounds_up()
    {
        World.Reset();
        var source = Source(Flat(9));
        source.Play();
        World.Pause(true);
        source.PlayOnce(Flat(9));
        World.Pause(false);
        Assert.Equal(.25f, Heard().Left, .001f);
    }

    [Fact]
    public void A_sound_in_the_making_waits_and_can_be_stopped()
    {
        World.Reset();
        var side = new float[Samples.Rate];
        Array.Fill(side, .25f);
        var late = new Sound("late", 1, isMusic: true, file: null, () => new Samples(side, side));
        var (waits, stops) = (Source(late), Source(late));
        waits.Play();
        stops.Play();
        Assert.Equal(0, Heard().Left);
        Assert.Equal((true, 0f), (waits.Playing, waits.PlaybackTime));
        stops.Stop();
        Heard();
        late.Make();
        Assert.Equal(.25f, Heard().Left, .001f);
        Assert.Equal(.01f, waits.PlaybackTime, .001f);
    }

    [Fact]
    public void A_tune_takes_the_room_of_the_last_and_leaves_nothing_of_it_to_be_heard()
    {
        World.Reset();
        var (last, next) = (Tune("last", .25f, 1), Tune("next", .5f, .5));
        var source = Source(last);
        source.Play();
        last.Make();
        Assert.Equal(.25f, Heard(Samples.Rate).Left, .001f);
        source.Clip = next;
        source.Play();
        long taken = GC.GetAllocatedBytesForCurrentThread();
        next.Make();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - taken, 0, 1 << 16);
        Assert.Equal(.5f, Heard(Samples.Rate / 4).Left, .001f);
        Assert.Equal(0, Heard(Samples.Rate / 2).Left);

        // Kept from an earlier start, and silent at its end.
        Sound Tune(string name, float level, double loud)
        {
            var side = Enumerable.Repeat(level, (int)(loud * Samples.Rate)).ToArray();
            var tune = new Sound(name, 1, isMusic: true, Path.Combine(_folder, name + ".0"), () => new Samples(side, side));
            tune.ToPcm();
            return tune;
        }
    }

    [Fact]
    public void One_tune_goes_out_while_the_next_comes_in()
    {
        World.Reset();
        var source = Source(Flat(9));
        source.Play();
        Heard();
        source.Clip = Flat(9, .5f);
        source.Play(fade: 1);
        Assert.Equal(.75f * .25f + .25f * .5f, Heard(Samples.Rate / 4).Left, .001f);
        Heard(Samples.Rate);
        Assert.Equal(.5f, Heard().Left, .001f);
        Assert.True(source.Playing);
    }

    [Fact]
    public void Fades_with_the_distance_from_the_listener()
    {
        World.Reset();
        var ears = new SceneObject("ears") { Position = new(10, 0, 0) }.Add<AudioListener>();
        var source = Source(Flat(9));
        source.MaxDistance = 20;
        source.Play();
        Assert.Equal(.25f * .5f, Heard().Left, .001f);      // to the west, so the left ear has all of it
        Assert.True(Heard().Right < .08f);
        source.Object.Position = new(-20, 0, 0);
        Frames(1);
        Heard();
        Assert.Equal((0, 0), Heard());
        ears.Object.Active = false;
        Frames(1);
        Heard();
        Assert.Equal(.25f, Heard().Right, .001f);
    }

    [Fact]
    public void The_least_important_gives_way_and_nothing_clips_or_allocates()
    {
        World.Reset();
        var (few, many) = (Source(Flat(9)), Source());
        var shot = Flat(9);
        few.Priority = 50;
        few.Play();
        for (int i = 0; i < 200; i++)
        {
            many.PlayOnce(shot);
            Heard(1);
        }
        Assert.True(few.Playing);
        var block = new float[2048];
        Assert.Equal(0, Memory.Taken(() =>
        {
            for (int i = 0; i < 40; i++) Mixer.Mix(block);
        }));
        Assert.InRange(block.Max(), .6f, .9f);
    }

    [Fact]
    public void A_slip_in_a_recipe_is_told_with_its_line_and_costs_that_sound_only()
    {
        World.Reset();
        var file = Path.Combine(_folder, "x.sfx");
        File.WriteAllText(file, "good tap\n  sine C5\nbad tap\n  sine C5 at x\n  sine C5\nworse tap\n  sinus C5\nfine like good up 2\n");
        var told = new List<string>();
        void Hear(LogKind kind, string text, string stack) => told.Add(text);
        Log.Written += Hear;
        var names = SoundRecipe.Read(file).Select(r => r.Name);
        Log.Written -= Hear;
        Assert.Equal(["good", "fine"], names);
        Assert.Equal(["x.sfx(4)", "x.sfx(7)"], told.Select(t => t.Split(':')[0]));
    }

    [Fact]
    public void Every_sound_loads_by_its_path()
    {
        World.Reset();
        foreach (var path in (string[])["sounds/click_1", @"Sounds\applause", "sounds/music/title"]) Assert.NotNull(Resources.Load<Sound>(path));
        Assert.InRange(Resources.Load<Sound>("sounds/music/title")!.Length, 90, 96);
        Assert.Null(Resources.Load<Sound>("sounds/shaker"));
    }
}
