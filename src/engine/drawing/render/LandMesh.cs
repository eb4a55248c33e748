/*
 * Turns a map's chunks and its sea into one shared list of vertices and one of indices, in which
 * whatever is drawn is a run of indices. The lists are filled from the map, or from bytes that
 * Write made. Send uploads the lists and empties them, so Write has to come before it and drawing
 * after it. The chunks and runs stay, and tell the draw methods which stretches of the index
 * buffer to use.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

enum LandPart { Soil, Floors, Masonry }

/// <summary>The triangles of a map and its sea. They are put together in the background, and sent to the graphics card before they are drawn.</summary>
sealed unsafe class LandMesh : IDisposable
{
    const float Horizon = 600, SurfReach = 3.25f;

    readonly record struct Chunk(Bounds Bounds, IndexRun Soil, IndexRun Floors, IndexRun Masonry)
    {
        public IndexRun this[LandPart part] => part switch { LandPart.Soil => Soil, LandPart.Floors => Floors, _ => Masonry };
    }

    readonly List<Chunk> _chunks = [];
    readonly List<LandVertex> _vertices = [];
    readonly List<int> _indices = [];
    readonly IndexRun _sea, _surf;
    uint _format, _vertexBuffer, _indexBuffer;

    public LandMesh(Map map, LandChunk[] chunks, LandPicture picture)
    {
        foreach (var chunk in chunks.Where(chunk => !chunk.Bounds.Empty))
        {
            // Add shifts indices by the number of vertices so far, so it must run before this
            // chunk's own vertices join the list. With 100 there, index 2 becomes 102.
            _chunks.Add(new(chunk.Bounds, Add(chunk.Soil), Add(chunk.Floors), Add(chunk.Masonry)));
            _vertices.AddRange(chunk.Vertices);
        }
        float?[] shore = [.. Enumerable.Range(0, map.Width * map.Depth).Select(i => picture.SeaAt(i % map.Width, i / map.Width))];
        var (area, all) = (map.Area, map.Area.Grow(Horizon));
        // Two strips span the whole grown width and two only fill the sides of the map, so they
        // meet without overlapping until each grows by .02.
        Rect[] outside = [all with { Y1 = area.Y0 }, all with { Y0 = area.Y1 }, area with { X0 = all.X0, X1 = area.X0 },
            area with { X0 = area.X1, X1 = all.X1 }];
        _sea = AddWater(Runs(map, i => shore[i] != null).Concat(outside).Select(run => run.Grow(.02f)));
        // The surf runs round what stands in the open sea, too.
        MapProp[] reefs = [.. map.Props.Where(prop => map.HeightAt(prop.Position) == 0)];
        // A null is never less than SurfReach, so cells without a sea value fail both tests. A
        // reef of scale 2 brings surf to sea cells whose middle is nearer than 4.2.
        _surf = AddWater(Runs(map, i => shore[i] < SurfReach || shore[i] != null && reefs.Any(reef =>
            Vector3.Distance(reef.Position, map.Middle(i % map.Width, i / map.Width)) < 1.2f + 1.5f * reef.Scale)));
    }

    /// <summary>One that <see cref="Write"/> has kept.</summary>
    public LandMesh(byte[] kept)
    {
        // The order of these calls has to match that in Write, with the sea before the surf.
        var packed = new Unpacker(kept);
        _chunks.AddRange(packed.Take<Chunk>());
        _vertices.AddRange(packed.Take<LandVertex>());
        _indices.AddRange(packed.Take<int>());
        var water = packed.Take<IndexRun>();
        (_sea, _surf) = (water[0], water[1]);
    }

    /// <summary>All of it, before it is sent.</summary>
    public byte[] Write()
    {
        var packer = new Packer();
        packer.Put<Chunk>(CollectionsMarshal.AsSpan(_chunks));
        packer.Put<LandVertex>(CollectionsMarshal.AsSpan(_vertices));
        packer.Put<int>(CollectionsMarshal.AsSpan(_indices));
        packer.Put<IndexRun>([_sea, _surf]);
        return packer.ToArray();
    }

    public void Send()
    {
        var gl = Gpu.Gl;
        // Bound first, since a vertex array records the index buffer and attribute pointers that
        // are set while it is bound.
        gl.BindVertexArray(_format = gl.GenVertexArray());
        _vertexBuffer = Gpu.Buffer<LandVertex>(BufferTargetARB.ArrayBuffer, CollectionsMarshal.AsSpan(_vertices));
        _indexBuffer = Gpu.Buffer<int>(BufferTargetARB.ElementArrayBuffer, CollectionsMarshal.AsSpan(_indices));
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, (uint)sizeof(LandVertex), (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Float, false, (uint)sizeof(LandVertex), (void*)12);
        gl.EnableVertexAttribArray(0);
        gl.EnableVertexAttribArray(1);
        // Only the card needs them from now on.
        _vertices.Clear();
        _vertices.TrimExcess();
        _indices.Clear();
        _indices.TrimExcess();
    }

    // Indices of the vertices that are added next.
    IndexRun Add(List<int> indices)
    {
        _indices.AddRange(indices.Select(index => _vertices.Count + index));
        return new(_indices.Count - indices.Count, indices.Count);
    }

    IndexRun AddWater(IEnumerable<Rect> areas)
    {
        int first = _indices.Count;
        foreach (var r in areas)
        {
            // The indices go in before the corners they count from. This order of corners makes
            // both triangles face up.
            Add([0, 1, 2, 0, 2, 3]);
            foreach (var place in (Vector3[])[new(r.X0, 0, r.Y0), new(r.X0, 0, r.Y1), new(r.X1, 0, r.Y1), new(r.X1, 0, r.Y0)])
                _vertices.Add(new(place, Vector3.UnitY, 0));
        }
        return new(first, _indices.Count - first);
    }

    static IEnumerable<Rect> Runs(Map map, Func<int, bool> wanted)
    {
        for (int z = 0; z < map.Depth; z++)
            for (int x = 0; x < map.Width; x++)
            {
                // Joins wanted neighbours in a row. With cells 1 to 3 wanted, x stops at 4, the
                // rectangle spans 1 to 4, and the loop goes on at 5, as 4 has been tested.
                int first = x;
                while (x < map.Width && wanted(x + z * map.Width)) x++;
                if (x > first) yield return new Rect(first, z, x, z + 1).Move(map.Origin);
            }
    }

    /// <summary>Draws a part of the chunks that lie in a picture.</summary>
    public void Draw(LandPart part, in Lens lens)
    {
        foreach (var chunk in _chunks)
            if (chunk[part].Count > 0 && lens.Pixels(chunk.Bounds).Meets(lens.Part)) Draw(chunk[part]);
    }

    /// <summary>Draws what casts shadows on a part of the world (x, z).</summary>
    public void DrawCasters(Rect area)
    {
        // A chunk beside the area can still throw a shadow into it, so its floor is widened by
        // twice the height of its top: 10 for a top at 5.
        foreach (var chunk in _chunks)
            if (chunk.Bounds.Floor.Grow(2 * chunk.Bounds.High.Y).Meets(area)) Draw(chunk.Masonry);
    }

    public void DrawSea() => Draw(_sea);
    /// <summary>The sea near the shore, where it moves.</summary>
    public void DrawSurf() => Draw(_surf);

    void Draw(IndexRun run)
    {
        Gpu.Gl.BindVertexArray(_format);
        // The offset is in bytes, four to an index: a run from index 30 starts at byte 120.
        Gpu.Gl.DrawElements(PrimitiveType.Triangles, (uint)run.Count, DrawElementsType.UnsignedInt, (void*)(run.First * 4));
    }

    public void Dispose()
    {
        // Until Send these names are 0, which OpenGL ignores when deleting.
        Gpu.Gl.DeleteVertexArray(_format);
        Gpu.Gl.DeleteBuffers([_vertexBuffer, _indexBuffer]);
    }
}
