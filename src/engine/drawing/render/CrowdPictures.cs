using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The figures of a crowd, seen from eight sides in every pose: one sheet that is drawn once and kept on the disk. Each look has a block
/// in it, with a column for each side and a row for each pose.
/// </summary>
sealed class CrowdPictures
{
    const int Sides = 8;
    /// <summary>Where the feet are in a picture, which is a tile high and wide, as a share of its height.</summary>
    const float Foot = .27f;
    /// <summary>The view that they are drawn for, in degrees.</summary>
    const float Pitch = 38;

    const int Version = 2, Cell = 56, BlocksAcross = 4;
    /// <summary>The sheet is kept in this many sizes, each half as wide as the one before.</summary>
    const int Sizes = 3;
    /// <summary>Drawn so much larger, and then shrunk by half, which softens the edges.</summary>
    const int Finer = 2;

    static CrowdPictures? _last;

    readonly int _edition = Resources.Edition;
    readonly string _names;
    readonly string[] _looks;
    /// <summary>Made when they are first needed: mostly the sheet is enough.</summary>
    readonly List<Puppet> _puppets = [];
    readonly Act[] _acts;
    readonly int _rows;
    Task<(string File, byte[]? Sheet)>? _reading;
    byte[]? _sheet;
    int _drawn, _loaded;

    readonly record struct Act(string Clip, float Length, int Pictures, int FirstRow);

    CrowdPictures(string[] looks, string[] acts, string names)
    {
        _names = names;
        _looks = looks;
        _acts = new Act[acts.Length];
        foreach (var (i, act) in acts.Index())
        {
            var (clip, pictures) = act.Split('*') is [var name, var count] ? (name, int.Parse(count)) : (act, 1);
            float length = MotionFiles.Clip(clip)?.Length ?? throw new FormatException($"no clip '{clip}' for a crowd");
            _acts[i] = new(clip, length, pictures, _rows);
            _rows += pictures;
        }
        var files = ModelFiles.Shared;
        _reading = Background.Run(() =>
        {
            var sources = looks.Select(files.Fingerprint).Concat(Resources.FilesIn("clips", ".clips").Select(File.ReadAllText));
            string file = DiskCache.FileOf("crowds", "crowd", $"{Version}{BakedModel.Version}{DiskCache.KeyOf(names + string.Join('\n', sources))}");
            return (file, DiskCache.Read<byte>(file));
        });
    }

    /// <summary>Every town shows the same crowd, so its pictures stay.</summary>
    public static CrowdPictures Of(string[] looks, string[] acts)
    {
        string names = $"{string.Join(' ', looks)}; {string.Join(' ', acts)}";
        return _last?._names == names && _last._edition == Resources.Edition ? _last : _last = new(looks, acts, names);
    }

    /// <summary>The card's name for the sheet; 0 until it is there.</summary>
    public uint Texture { get; private set; }

    int Blocks => (_looks.Length + BlocksAcross - 1) / BlocksAcross;
    int Width => BlocksAcross * Sides * Cell;
    int Height => Blocks * _rows * Cell;

    public Vector2 CellSize => new(1f / (BlocksAcross * Sides), 1f / (Blocks * _rows));

    /// <summary>The lower left corner of the picture that shows somebody to a camera with this heading.</summary>
    public Vector2 CornerOf(in Extra extra, float cameraTurn)
    {
        var act = _acts[extra.Act];
        int side = (int)MathF.Round((extra.Turn - cameraTurn) / 360 * Sides) & (Sides - 1);
        int row = act.FirstRow + (int)(extra.Moment / act.Length * act.Pictures) % act.Pictures;
        return new Vector2(extra.Look % BlocksAcross * Sides + side, extra.Look / BlocksAcross * _rows + row) * CellSize;
    }

    public Puppet Pose(in Extra extra)
    {
        var puppet = _puppets[extra.Look];
        puppet.Pose(_acts[extra.Act].Clip, extra.Moment, extra.Place, extra.Turn, extra.Size);
        return puppet;
    }

    /// <summary>Whether the models themselves can be drawn.</summary>
    public bool HasModels => _loaded == _looks.Length;

    /// <summary>Prepares the models, one in each frame.</summary>
    public void LoadModels()
    {
        bool wait = Screen.Photographed;
        while (!HasModels)
        {
            if (_loaded == _puppets.Count) _puppets.Add(new(_looks[_loaded]));
            if (!_puppets[_loaded].Mesh.Load(wait)) return;
            _loaded++;
            if (!wait) return;
        }
    }

    /// <summary>Tells whether the crowd can be drawn, and does a part of what is still to do for that: one look a frame.</summary>
    public bool Prepare(Renderer renderer) => Texture != 0 || Make(renderer, wait: Screen.Photographed);

    bool Make(Renderer renderer, bool wait)
    {
        do
        {
            if (!wait && !_reading!.IsCompleted) return false;
            var (file, sheet) = _reading!.GetAwaiter().GetResult();
            if (sheet?.Length == SizeOf(Sizes))
            {
                Send(sheet);
                // Twenty megabytes that only the card needs from now on.
                _sheet = null;
                _reading = null;
                return true;
            }
            LoadModels();
            if (!HasModels) return false;
            var (look, drawn) = (_drawn, Draw(renderer, _drawn++));
            _reading = Background.Run(() => (file, Add(look, drawn, file)));
        }
        while (wait);
        return false;
    }

    // Shrinking a look takes longer than drawing it, so that is done in the background. The last one makes the sheet whole.
    byte[]? Add(int look, byte[] drawn, string file)
    {
        _sheet ??= new byte[SizeOf(Sizes)];
        Shrink(drawn, Sides * Cell * Finer, _sheet.AsSpan((look / BlocksAcross * _rows * Width + look % BlocksAcross * Sides) * Cell * 4), Width,
            new(Sides * Cell, _rows * Cell));
        if (look < _looks.Length - 1) return null;
        for (int size = 1; size < Sizes; size++) Halve(_sheet, size);
        DiskCache.Keep(file, _sheet);
        return _sheet;
    }

    /// <summary>The bytes of the first sizes together.</summary>
    int SizeOf(int sizes) => Enumerable.Range(0, sizes).Sum(size => (Width >> size) * (Height >> size) * 4);

    void Send(byte[] sheet)
    {
        Texture = Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, Width, Height, sheet);
        for (int size = 1; size < Sizes; size++)
            Gpu.Gl.TexImage2D<byte>(TextureTarget.Texture2D, size, InternalFormat.Rgba8, (uint)(Width >> size), (uint)(Height >> size), 0,
                PixelFormat.Rgba, PixelType.UnsignedByte, sheet.AsSpan(SizeOf(size)));
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, Sizes - 1);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapNearest);
    }

    // All pictures of a look at once, side by side in a plane that faces the camera.
    unsafe byte[] Draw(Renderer renderer, int look)
    {
        var turn = Matrix4x4.CreateFromQuaternion(Turn.FromAngles(new(Pitch, 0, 0)));
        Vector3 right = turn.X.AsVector3(), up = turn.Y.AsVector3(), forward = turn.Z.AsVector3();
        var size = new Vector2(Sides, _rows) * Cell * Finer;
        var eye = forward * -10;
        var view = Matrix4x4.CreateLookToLeftHanded(eye, forward, up) * Matrix4x4.CreateOrthographicLeftHanded(Sides, _rows, 5, 15);
        var lens = new Lens(view, eye, right, up, size, size.Y / 2, 10, Mask: 1, new(0, 0, size.X, size.Y));
        using var target = new Texture("crowd", (int)size.X, (int)size.Y);
        renderer.DrawPosed(lens, target, pieces =>
        {
            foreach (var act in _acts)
                for (int picture = 0; picture < act.Pictures; picture++)
                    for (int side = 0; side < Sides; side++)
                    {
                        var place = right * (side + .5f - Sides / 2f) + up * (act.FirstRow + picture + Foot - _rows / 2f);
                        float moment = (picture + .5f) / act.Pictures * act.Length;
                        _puppets[look].Pose(act.Clip, moment, place, side * 360f / Sides, 1);
                        _puppets[look].AddTo(pieces, 0);
                    }
        });
        var pixels = new byte[target.Width * target.Height * 4];
        fixed (byte* p = pixels) Gpu.Gl.ReadPixels(0, 0, (uint)target.Width, (uint)target.Height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        return pixels;
    }

    void Halve(byte[] sheet, int size) => Shrink(sheet.AsSpan(SizeOf(size - 1)), Width >> size - 1, sheet.AsSpan(SizeOf(size)), Width >> size,
        new(Width >> size, Height >> size));

    // Each pixel becomes the middle of four.
    static void Shrink(ReadOnlySpan<byte> from, int fromWidth, Span<byte> to, int toWidth, Vector2 size)
    {
        for (int y = 0; y < (int)size.Y; y++)
            for (int x = 0; x < (int)size.X; x++)
                for (int channel = 0; channel < 4; channel++)
                {
                    int at = (y * 2 * fromWidth + x * 2) * 4 + channel, above = at + fromWidth * 4;
                    to[(y * toWidth + x) * 4 + channel] = (byte)((from[at] + from[at + 4] + from[above] + from[above + 4] + 2) / 4);
                }
    }
}
