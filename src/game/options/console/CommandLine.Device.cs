/*
 * Console commands for bloom, window size, town graphics and volume. Each finds its target in the
 * running game, changes it and answers with a Result that names the new value. Bloom and sound
 * return an error when their target is missing, whereas Land and Shade in quality throw, and
 * Communicator.ProcessCmd turns an exception that reaches it into an error reply. Changes are made
 * on the live objects, and nothing here stores them for a later run.
 */
using CLI;
using Engine;
using TOWN;
using static CLI.Result;

// The commands that change how the game looks and sounds.
public partial class CommandLine
{
    public static class bloom
    {
        const string Key = "bloom";

        [Bind]
        public static Result enable(int value) => WithEffects(effects =>
        {
            // Only 1 switches the effect on; 0, 2 or any other number clears it. The reply asks
            // IsApply afterwards, so it reports the outcome and not the request.
            if (value == 1) effects.Apply(Key);
            else effects.Clear();
            return $"enable : {effects.IsApply(Key)}";
        });

        [Bind]
        public static Result info() => WithEffects(effects => $"""
            enable : {effects.IsApply(Key)}
            threshold : {effects.main.Bloom.Threshold}
            softKnee : {effects.main.Bloom.SoftKnee}
            intensity : {effects.main.Bloom.Intensity}
            radius : {effects.main.Bloom.Radius}

            """);

        [Bind]
        public static Result threshold(float value) =>
            Tune(glow => glow.Threshold = value, glow => $"threshold : {glow.Threshold}");

        /// <summary>
        /// The reply repeats the argument, while threshold and intensity read the setting back.
        /// </summary>
        [Bind]
        public static Result softKnee(float value) => Tune(glow => glow.SoftKnee = value, _ => $"softKnee : {value}");

        [Bind]
        public static Result intensity(float value) =>
            Tune(glow => glow.Intensity = value, glow => $"intensity : {glow.Intensity}");

        [Bind]
        public static Result radius(float value) => Tune(glow => glow.Radius = value, _ => $"radius : {value}");

        /// <summary>
        /// Runs the change first and then builds the reply from the same settings. It does not
        /// apply the effect, so a value can be tuned while bloom is off.
        /// </summary>
        static Result Tune(Action<BloomSettings> change, Func<BloomSettings, string> reply) => WithEffects(effects =>
        {
            change(effects.main.Bloom);
            return reply(effects.main.Bloom);
        });

        /// <summary>
        /// The command runs only when a camera with effects is found, so the lambdas above need no
        /// null check.
        /// </summary>
        static Result WithEffects(Func<CameraPostProcessing, string> command) =>
            World.FindAny<CameraPostProcessing>() is { } effects ? Success(command(effects)) : Error("bloom not find");
    }

    public static class screen
    {
        const int Lowest = 120, Highest = 4320;

        [Bind] public static Result current() => Success($"size : {Screen.Width} x {Screen.Height}");

        /// <summary>Sizes the window: a desktop's display keeps its own resolution.</summary>
        [Bind]
        public static Result height(int value)
        {
            // Both limits are allowed: 120 and 4320 pass, 119 and 4321 are refused before anything
            // is resized.
            if (value is < Lowest or > Highest) return Error($"height must be {Lowest} to {Highest}");
            // The width follows the present aspect and is rounded down: at an aspect of 1.5, a
            // height of 721 gives 1081.5 and so 1081.
            int width = (int)MathF.Floor(Screen.Aspect * value);
            Window.Resize(width, value);
            return Success($"size : {width} x {value}");
        }

        [Bind]
        public static Result resolution() =>
            Success(string.Concat(Device.DisplayModes
                .Select(mode => $"{mode.Width} x {mode.Height} ({mode.Hertz}Hz)")));
    }

    /// <summary>1 is the full look, anything else the plain one.</summary>
    public static class quality
    {
        /// <summary>
        /// Throwing here lets the commands use the ground without a test of their own.
        /// </summary>
        static Ground Land =>
            Ground.Current != null ? Ground.Current : throw new InvalidOperationException("No town is loaded");

        [Bind]
        public static Result ground(int value)
        {
            // Unshaded is the opposite of the typed value: 1 sets it to false, 0 or 2 to true.
            Land.Unshaded = value != 1;
            Shade("GamePlay/town/ground", value);
            return Success($"ground : {value}");
        }

        [Bind]
        public static Result build(int value)
        {
            Shade("GamePlay/town/build", value);
            return Success($"build : {value}");
        }

        [Bind]
        public static Result water(int value)
        {
            Land.Waves = value == 1;
            return Success($"water : {value}");
        }

        [Bind]
        public static Result profiler(int value)
        {
            SceneTown.Instance.profiler.Active = value == 1;
            return Success($"profiler : {value}");
        }

        static void Shade(string path, int value)
        {
            var root = World.Find(path) ?? throw new InvalidOperationException("No town is loaded");
            // Inactive models are included, so one that is shown later has the same look as the
            // rest.
            foreach (var model in root.GetAllBelow<Model>(inactive: true)) model.Unshaded = value != 1;
        }
    }

    public static class sound
    {
        [Bind]
        public static Result effect(float value)
        {
            if (Singleton<SoundManager2>.Instance == null) return Error("sound not find");
            SoundManager2.Instance.Volume = value;
            return Success($"sound effect : {value}");
        }

        [Bind]
        public static Result bgm(float value)
        {
            if (Singleton<BGMManager>.Instance == null) return Error("sound not find");
            BGMManager.Instance.VOLUME_MASTER_SETTING(value);
            return Success($"sound bgm : {value}");
        }
    }
}
