using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

// Crowds: pictures on upright quads from afar, models where a tile is large.
sealed unsafe partial class Renderer
{
    /// <summary>A picture as the card reads it.</summary>
    /// <param name="Corner">In the sheet.</param>
    /// <param name="Before">So much nearer to the eye than the feet: what is drawn below them would sink into the ground.</param>
    /// <param name="Width">The middle part of the picture that is not empty.</param>
    readonly record struct Placard(Vector3 Place, float Shown, Vector2 Corner, float Size, float Before, float Width);

    const float Tall = .9f, BeforeToes = .16f, BeforeTowel = .75f, Slim = .64f;

    readonly List<Placard> _placards = [];
    readonly List<float> _distances = [];
    uint _placardFormat, _placardBuffer;

    bool ShowsCrowd(Crowd crowd) => _shown != null && _lens.Shows(crowd.Object.Layer) && crowd.Pictures.Texture != 0;

    bool AreNear(Crowd crowd) => _lens.Level == 0 && crowd.Pictures.HasModels;

    // Before anything is drawn, so that a picture has either all models or none.
    void PrepareCrowds()
    {
        if (_lens.Level > 0) return;
        foreach (var crowd in Crowd.All) if (ShowsCrowd(crowd)) crowd.Pictures.LoadModels();
    }

    bool Sees(in Extra extra) =>
        extra.Shown > 0 && _lens.Sees(new(extra.Place - new Vector3(.4f, 0, .4f), extra.Place + new Vector3(.4f, Tall, .4f)));

    // Near models come with what moves, and the soft shadows of all who stand.
    void AddCrowds()
    {
        foreach (var crowd in Crowd.All)
        {
            if (!ShowsCrowd(crowd)) continue;
            bool near = AreNear(crowd);
            foreach (ref readonly var extra in CollectionsMarshal.AsSpan(crowd.People))
            {
                if (!Sees(extra)) continue;
                if (extra.Posture == Posture.Standing) _veils.AddShadow(extra.Place, extra.Size, extra.Shown, _light);
                if (!near || extra.Shown < .5f) continue;
                crowd.Pictures.Pose(extra).AddTo(_pieces, _level);
                Roughen(_lens.Pixels(new(extra.Place - new Vector3(.4f, 0, .4f), extra.Place + new Vector3(.4f, Tall, .4f))));
            }
        }
    }

    void DrawPlacards()
    {
        foreach (var crowd in Crowd.All)
        {
            if (!ShowsCrowd(crowd) || AreNear(crowd)) continue;
            var forward = Vector3.Cross(_lens.Right, _lens.Up);
            float turn = float.RadiansToDegrees(MathF.Atan2(forward.X, forward.Z));
            foreach (ref readonly var extra in CollectionsMarshal.AsSpan(crowd.People))
            {
                if (!Sees(extra)) continue;
                _placards.Add(new(extra.Place, extra.Shown, crowd.Pictures.CornerOf(extra, turn), extra.Size,
                    extra.Posture == Posture.Lying ? BeforeTowel : BeforeToes, extra.Posture == Posture.Standing ? Slim : 1));
                _distances.Add(-_lens.DepthOf(extra.Place));
            }
            CollectionsMarshal.AsSpan(_distances).Sort(CollectionsMarshal.AsSpan(_placards));
            Draw(crowd.Pictures);
            _placards.Clear();
            _distances.Clear();
        }
    }

    void Draw(CrowdPictures pictures)
    {
        if (_placards.Count == 0) return;
        var gl = Gpu.Gl;
        if (_placardFormat == 0) MakePlacardFormat();
        var shader = Lit(Programs.Crowd);
        shader.Set("Right", _lens.Right);
        shader.Set("Rise", 1 / MathF.Max(.2f, _lens.Up.Y));
        shader.Set("Cell", pictures.CellSize);
        Programs.Bind(0, pictures.Texture);
        gl.BindVertexArray(_placardFormat);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _placardBuffer);
        gl.BufferData<Placard>(BufferTargetARB.ArrayBuffer, CollectionsMarshal.AsSpan(_placards), BufferUsageARB.StreamDraw);
        gl.DrawArraysInstanced(PrimitiveType.TriangleStrip, 0, 4, (uint)_placards.Count);
    }

    void MakePlacardFormat()
    {
        var gl = Gpu.Gl;
        _placardFormat = gl.GenVertexArray();
        _placardBuffer = gl.GenBuffer();
        gl.BindVertexArray(_placardFormat);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _placardBuffer);
        gl.VertexAttribPointer(0, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Placard), (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Placard), (void*)16);
        gl.VertexAttribPointer(2, 1, VertexAttribPointerType.Float, false, (uint)sizeof(Placard), (void*)32);
        for (uint i = 0; i < 3; i++)
        {
            gl.EnableVertexAttribArray(i);
            gl.VertexAttribDivisor(i, 1);
        }
    }
}
