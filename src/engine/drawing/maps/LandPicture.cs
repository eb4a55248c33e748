using System.Numerics;

namespace Engine;

/// <summary>
/// A map from above, as its shaders need it while nothing stands on it. On land R is the lawn (the little that dry sand has of it tells
/// it from wet sand) and G the open sky; on the sea R is the distance to the shore up to 8 tiles, and G the nearness to it within 2.
/// B tells the height: 0 sea, 1 a pier, 2 and up the terraces.
/// </summary>
sealed class LandPicture
{
    public const int PerTile = 16, Pier = 1, FirstTerrace = 2;
    /// <summary>A lawn on which people walk: tufts between bare spots.</summary>
    public const byte Trodden = 48;

    const float DrySand = 15;

    // What a step to a neighbouring texel costs, straight and across.
    const int Straight = 5, Across = 7;

    readonly Map _map;
    readonly Relief _relief;

    public int Width { get; }
    public int Depth { get; }
    public Rgba[] Texels { get; }
    /// <summary>The heights that B stands for.</summary>
    public float[] Heights { get; }

    /// <summary>One that has been painted before.</summary>
    public LandPicture(Map map, Rgba[] texels)
    {
        (_map, _relief, Width, Depth, Texels) = (map, new(map), map.Width * PerTile, map.Depth * PerTile, texels);
        Heights = [0, Map.Deck, .. Enumerable.Range(0, Map.Terraces).Select(map.TerraceHeight)];
    }

    public LandPicture(Map map) : this(map, new Rgba[map.Width * map.Depth * PerTile * PerTile])
    {
        Parallel.For(0, map.Width * map.Depth, tile => Paint(tile % map.Width, tile / map.Width));
        Parallel.For(0, map.Width * map.Depth, tile => ShadeWalls(tile % map.Width, tile / map.Width));
        for (int tile = 0; tile < map.Width * map.Depth; tile++) ShadeFootOfStairs(tile % map.Width, tile / map.Width);
        PaintSea();
    }

    void Paint(int tileX, int tileZ)
    {
        bool even = _relief.IsEven(tileX, tileZ, sameGround: true);
        var lush = new Vector4(Lush(tileX, tileZ), Lush(tileX + 1, tileZ), Lush(tileX, tileZ + 1), Lush(tileX + 1, tileZ + 1));
        byte sea = (byte)(_map[tileX, tileZ].Cover == Cover.Planks ? Pier : 0);
        Rgba texel = default;
        for (int i = 0; i < PerTile * PerTile; i++)
        {
            int x = tileX * PerTile + i % PerTile, z = tileZ * PerTile + i / PerTile;
            if (i == 0 || !even)
            {
                var (terrace, height, land, lawn) = _relief.At(new Vector2(x + .5f, z + .5f) / PerTile);
                float dry = DrySand * Math.Clamp((land - .56f) / (.9f - .56f), 0, 1);
                texel = height > .015f ? new((byte)MathF.Max(dry, lawn * 127.4f), 255, (byte)(FirstTerrace + terrace), 0) : new(0, 0, sea, 0);
            }
            Texels[x + z * Width] = texel.R <= DrySand || texel.B < FirstTerrace ? texel : texel with { R = (byte)MathF.Max(DrySand, texel.R * Between(lush, i)) };
        }
    }

    // No lawn is the same all over: dry and green patches of a few tiles, as a corner of a tile has them.
    static float Lush(int x, int z) => .66f + .24f * Scatter.Soft(x / 7f, z / 7f, 91) + .1f * Scatter.Soft(x / 2.3f, z / 2.3f, 92);

    static float Between(Vector4 corners, int texel)
    {
        float east = (texel % PerTile + .5f) / PerTile, north = (texel / PerTile + .5f) / PerTile;
        return float.Lerp(float.Lerp(corners.X, corners.Y, east), float.Lerp(corners.Z, corners.W, east), north);
    }

    void ShadeWalls(int tileX, int tileZ)
    {
        if (_relief.IsEven(tileX, tileZ)) return;
        for (int i = 0; i < PerTile * PerTile; i++)
        {
            int x = tileX * PerTile + i % PerTile, z = tileZ * PerTile + i / PerTile;
            ref var texel = ref Texels[x + z * Width];
            float around = 0;
            foreach (var (dx, dz) in NavGrid.Directions)
            {
                int far = dx == 0 || dz == 0 ? 6 : 4;
                var other = Texels[Math.Clamp(x + dx * far, 0, Width - 1) + Math.Clamp(z + dz * far, 0, Depth - 1) * Width];
                around += Math.Clamp(Heights[other.B] - Heights[texel.B], 0, .6f);
            }
            texel = texel with { G = (byte)(255 * Math.Clamp(1 - around * .22f, .3f, 1)) };
        }
    }

    void ShadeFootOfStairs(int tileX, int tileZ)
    {
        const int reach = 6;
        if (!_map[tileX, tileZ].Stairs) return;
        var (dx, dz) = Map.Upwards(_map[tileX, tileZ].Cover);
        for (int i = 0; i < PerTile * reach; i++)
        {
            var (along, away) = (i % PerTile, i / PerTile);
            int x = tileX * PerTile + (dx == 0 ? along : dx > 0 ? -1 - away : PerTile + away);
            int z = tileZ * PerTile + (dz == 0 ? along : dz > 0 ? -1 - away : PerTile + away);
            if (x < 0 || z < 0 || x >= Width || z >= Depth) continue;
            ref var texel = ref Texels[x + z * Width];
            texel = texel with { G = (byte)(texel.G * (away + 1) / (reach + 1)) };
        }
    }

    void PaintSea()
    {
        const int farthest = 9 * PerTile * Straight;
        // With a margin of one texel all round.
        int row = Width + 2;
        var far = new ushort[row * (Depth + 2)];
        Array.Fill(far, (ushort)farthest);
        Sweep(1);
        Sweep(-1);
        Parallel.For(0, Depth, z =>
        {
            for (int x = 0; x < Width; x++)
            {
                ref var texel = ref Texels[x + z * Width];
                if (texel.B >= FirstTerrace) continue;
                float tiles = far[x + 1 + (z + 1) * row] / (float)(Straight * PerTile);
                // The open sea begins at the edge of the map at the latest.
                tiles = MathF.Max(tiles, 8 - Math.Min(Math.Min(x, Width - 1 - x), Math.Min(z, Depth - 1 - z)) * 3f / PerTile);
                texel = new((byte)(255 * MathF.Min(1, tiles / 8)), (byte)(255 * (1 - MathF.Min(1, tiles / 2))), texel.B, 0);
            }
        });

        void Sweep(int way)
        {
            for (int z = way > 0 ? 0 : Depth - 1; (uint)z < Depth; z += way)
                for (int x = way > 0 ? 0 : Width - 1; (uint)x < Width; x += way)
                {
                    int at = x + 1 + (z + 1) * row, before = at - way * row;
                    int reached = Math.Min(Math.Min(far[at - way], far[before]) + Straight, Math.Min(far[before - 1], far[before + 1]) + Across);
                    far[at] = (ushort)(Texels[x + z * Width].B >= FirstTerrace ? 0 : Math.Min(far[at], reached));
                }
        }
    }

    /// <summary>The least distance to the shore on the sea of a tile, up to 8 tiles; null when it has no sea.</summary>
    public float? SeaAt(int tileX, int tileZ)
    {
        int least = int.MaxValue;
        for (int z = tileZ * PerTile - 2; z < (tileZ + 1) * PerTile + 2; z += 2)
            for (int x = tileX * PerTile - 2; x < (tileX + 1) * PerTile + 2; x += 2)
                if (Texels[Math.Clamp(x, 0, Width - 1) + Math.Clamp(z, 0, Depth - 1) * Width] is { B: < FirstTerrace } sea)
                    least = Math.Min(least, sea.R);
        return least == int.MaxValue ? null : least * 8 / 255f;
    }
}
