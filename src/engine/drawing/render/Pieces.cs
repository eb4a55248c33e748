/*
 * Collects parts of models with their transforms and finishes, and draws them in groups. Draw
 * sorts the order list, fills one buffer with the transforms in that order, and draws each stretch
 * of like neighbours as instances. It leaves the pieces in place, so they can be drawn again until
 * Clear drops them.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>How a model is coloured. Bias: how far it must lie below what the sun meets to be in its shadow.</summary>
readonly record struct Finish(Color Tint, Color Mark, bool Lit, float Bias = 0, bool Unshaded = false)
{
    public static readonly Finish Plain = new(Color.White, Color.Clear, true);
}

/// <summary>Parts of models that wait to be drawn with one program; equal ones are drawn as instances in one call.</summary>
sealed unsafe class Pieces
{
    readonly record struct Piece(uint Format, IndexRun Run, Finish Finish, Matrix4x4 Transposed);

    const int IndicesAtOnce = 24_000;

    readonly List<Piece> _pieces = [];
    /// <summary>
    /// Tuples compare item by item: by mesh, then run, then order of adding. The finish is no part
    /// of the key, so finishes A, A, B on one run give two calls.
    /// </summary>
    readonly List<(uint Format, int First, int Count, int Piece)> _order = [];
    readonly List<Vector4> _rows = [];
    readonly uint _buffer = Gpu.Gl.GenBuffer();

    public bool Empty => _pieces.Count == 0;

    /// <summary>
    /// The mesh must have been loaded by now, as its Format is read here and is 0 until then.
    /// </summary>
    public void Add(ModelMesh mesh, IndexRun run, in Matrix4x4 world, in Finish finish)
    {
        if (run.Count == 0) return;
        _order.Add((mesh.Format, run.First, run.Count, _pieces.Count));
        _pieces.Add(new(mesh.Format, run, finish, Matrix4x4.Transpose(world)));
    }

    public void Clear()
    {
        _pieces.Clear();
        _order.Clear();
    }

    /// <summary>Draws them with the program that is in use.</summary>
    public void Draw(Shader shader)
    {
        if (Empty) return;
        var gl = Gpu.Gl;
        var pieces = CollectionsMarshal.AsSpan(_pieces);
        _order.Sort();
        _rows.Clear();
        // Transposing puts the translation into the fourth column, so the last row of an affine
        // transform is 0, 0, 0, 1 and can be left out. That makes 48 bytes per instance.
        foreach (var entry in _order)
            _rows.AddRange(MemoryMarshal.Cast<Matrix4x4, Vector4>((ReadOnlySpan<Matrix4x4>)[pieces[entry.Piece].Transposed])[..3]);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _buffer);
        gl.BufferData<Vector4>(BufferTargetARB.ArrayBuffer, CollectionsMarshal.AsSpan(_rows), BufferUsageARB.StreamDraw);
        Finish? set = null;
        for (int first = 0, end = 0, waiting = 0; first < _order.Count; first = end)
        {
            ref var piece = ref pieces[_order[first].Piece];
            while (end < _order.Count && IsLike(piece, pieces[_order[end].Piece])) end++;
            if (set != piece.Finish)
            {
                set = piece.Finish;
                shader.Set("Tint", piece.Finish.Tint.Vector);
                shader.Set("Mark", piece.Finish.Mark.Vector);
                shader.Set("Own", new Vector2(piece.Finish.Lit ? 1 : 0, piece.Finish.Bias));
                shader.Set("Unshaded", piece.Finish.Unshaded ? 1f : 0f);
            }
            gl.BindVertexArray(piece.Format);
            // Attributes 4 to 6 start at the group's first transform: for first 2 and row 1 that
            // is byte 96 + 16 = 112. ModelMesh has set them to advance once per instance.
            for (uint row = 0; row < 3; row++)
                gl.VertexAttribPointer(4 + row, 4, VertexAttribPointerType.Float, false, 48, (void*)(first * 48 + row * 16));
            gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)piece.Run.Count, DrawElementsType.UnsignedInt, (void*)(piece.Run.First * 4),
                (uint)(end - first));
            waiting += piece.Run.Count * (end - first);
            if (waiting < IndicesAtOnce) continue;
            Gpu.StartFilling();
            waiting = 0;
        }
    }

    static bool IsLike(in Piece a, in Piece b) => a.Format == b.Format && a.Run == b.Run && a.Finish == b.Finish;
}
