using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Every sound of <c>content/sounds</c> by path: "sounds/click_1" for an effect of any recipe file there, "sounds/music/title" for a piece.
/// </summary>
static class SoundLibrary
{
    /// <summary>Raise it when the same recipe sounds different: it tells the cached sounds of older programs from ours.</summary>
    const int Version = 1;

    static Dictionary<string, Sound> Known { get; set; } = [];
    static readonly Maker Effects = new(), Music = new();
    static int _edition = -1;

    public static Sound? Find(string path)
    {
        if (_edition != Resources.Edition) Read();
        if (!Known.TryGetValue(path, out var sound)) return null;
        Prepare(sound);
        return sound;
    }

    /// <summary>Has a sound made in the background: after those that were asked for before, or now, because it is to be heard.</summary>
    public static void Prepare(Sound sound, bool now = false)
    {
        // Nobody listens to a game that nobody sees: then only the lengths count.
        if (SoundDevice.Open()) (sound.IsMusic ? Music : Effects).Add(sound, now);
    }

    // A slip in one of them, which may be a host's, costs that sound and no other.
    static void Read()
    {
        var before = Known;
        Known = new(StringComparer.OrdinalIgnoreCase);
        _edition = Resources.Edition;
        var kit = new Dictionary<string, SoundRecipe>();
        foreach (var recipe in Resources.FilesIn("sounds", ".sfx").SelectMany(SoundRecipe.Read))
        {
            if (recipe.Kind == "kit") kit[recipe.Name] = recipe;
            else
                Guard.Run(recipe.Name, name =>
                    Add("sounds/", name, SoundRenderer.Seconds(recipe), isMusic: false, recipe.Source, () => SoundRenderer.Render(recipe)));
        }
        var drums = string.Concat(kit.Values.Select(r => r.Source));
        foreach (var file in Resources.FilesIn("sounds/music", ".song"))
            Guard.Run(Path.GetFileName(file), _ =>
            {
                var song = Song.Read(file);
                Add("sounds/music/", song.Name, song.Seconds, isMusic: true, song.Source + drums, () => new SongRenderer(kit).Render(song));
            });

        void Add(string folder, string name, double seconds, bool isMusic, string source, Func<Samples> render)
        {
            var hash = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Version + source)))[..10];
            string file = DiskCache.FileOf("sounds", name, hash);
            // One that sounds as before stays: it may be playing.
            Known[folder + name] = before.GetValueOrDefault(folder + name) is { } same && same.Kept == file ? same : new(name, seconds, isMusic, file, render);
        }
    }

    /// <summary>Makes sounds one after another, on a thread that ends when there is nothing left.</summary>
    sealed class Maker
    {
        readonly List<Sound> _waiting = [];
        bool _working;

        public void Add(Sound sound, bool first)
        {
            lock (_waiting)
            {
                if (first) _waiting.Remove(sound);
                else if (_waiting.Contains(sound)) return;
                _waiting.Insert(first ? 0 : _waiting.Count, sound);
                if (_working) return;
                _working = true;
            }
            new Thread(Work) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "sounds" }.Start();
        }

        void Work()
        {
            while (true)
            {
                Sound next;
                lock (_waiting)
                {
                    if (!(_working = _waiting.Count > 0)) return;
                    next = _waiting[0];
                    _waiting.RemoveAt(0);
                }
                next.Make();
            }
        }
    }
}
