using System.Numerics;

namespace Engine;

public sealed partial class Map
{
    const int Largest = 240;
    // In the order of Cover.
    const string CoverLetters = ".pwajx^>v<";

    // Each may rely on what those before it have read.
    static readonly string[] Words = ["origin", "heights", "ground", "cover", "kinds", "parcels", "wild", "put"];

    /// <summary>Reads the text of a map file. What is wrong is noted in <see cref="Faults"/> and left out.</summary>
    public Map(string file, string text)
    {
        (Name, _key) = (Path.GetFileNameWithoutExtension(file), DiskCache.KeyOf(text));
        var all = TextLine.Read(file, text);
        foreach (var line in all.Children.OrderBy(line => Array.IndexOf(Words, line.Word))) Try(line, () => Read(line));
        if (_tiles.Length == 0) _faults.Add(all.Fault("a map needs 'ground' with rows of letters below it"));
        Top = _tiles.Select(tile => TerraceHeight(tile.Terrace)).Append(Deck).Max();
        foreach (var fault in _faults) Log.Warning(fault.ToString());
    }

    void Try(TextLine line, Action read)
    {
        try { read(); }
        catch (FormatException e) { _faults.Add(line.Fault(e.Message)); }
    }

    void Read(TextLine line)
    {
        if (line.Doubled is { } doubled) throw new FormatException($"'{doubled}' is given twice");
        switch (line.Word)
        {
            case "origin": Origin = new(TextLine.Parse(line.Arg(0)), TextLine.Parse(line.Arg(1))); break;
            case "heights": ReadHeights([.. line.Args.Select(TextLine.Parse)]); break;
            case "ground": ReadGround(line); break;
            case "cover": ReadGrid(line, ReadCover); break;
            case "kinds": ReadGrid(line, (x, z, letter) => this[x, z] with { Kind = NumberOf(line, letter) }); break;
            case "parcels": ReadGrid(line, (x, z, letter) => this[x, z] with { Parcel = NumberOf(line, letter) }); break;
            case "wild": ReadWild(line); break;
            case "put": ReadProps(line); break;
            default: throw new FormatException($"unknown word '{line.Word}'{Fault.Near(line.Word, Words)}");
        }
    }

    void ReadHeights(float[] heights)
    {
        if (heights.Length is 0 or > Terraces || heights[0] < .05f || heights.Zip(heights.Skip(1)).Any(pair => pair.Second < pair.First + .1f))
            throw new FormatException($"heights are up to {Terraces} numbers from .05 on, each at least .1 above the one before");
        for (int i = 0; i < Terraces; i++) _heights[i] = i < heights.Length ? heights[i] : _heights[i - 1] + .5f;
    }

    void ReadGround(TextLine line)
    {
        var (width, depth) = (line.Children.FirstOrDefault()?.Word.Length ?? 0, line.Children.Count);
        if (width > Largest || depth > Largest) throw new FormatException($"a map has at most {Largest} x {Largest} tiles");
        (Width, Depth, _tiles) = (width, depth, [.. Enumerable.Repeat(MapTile.Sea, width * depth)]);
        ReadGrid(line, static (_, _, letter) => letter switch
        {
            '~' => MapTile.Sea,
            '.' => MapTile.Sea with { Terrace = 0 },
            >= '0' and <= '9' => MapTile.Sea with { Terrace = letter - '0', Lawn = true },
            >= 'a' and <= 'j' => MapTile.Sea with { Terrace = letter - 'a' },
            _ => throw new FormatException($"'{letter}' is no ground: write ~ for sea, . for sand, 0 to 9 for lawn, a to j for sand on terraces"),
        });
    }

    // The first row is the northern one. A row tells only of its first wrong letter.
    void ReadGrid(TextLine grid, Func<int, int, char, MapTile> read)
    {
        if (grid.Children.Count != Depth) throw new FormatException($"'{grid.Word}' has {grid.Children.Count} rows, the ground has {Depth}");
        foreach (var (index, row) in grid.Children.Index())
        {
            int z = Depth - 1 - index;
            var wrong = row.Word.Length == Width ? null : $"this row has {row.Word.Length} letters, the first one of the ground has {Width}";
            for (int x = 0; x < Math.Min(Width, row.Word.Length); x++)
            {
                try { _tiles[x + z * Width] = read(x, z, row.Word[x]); }
                catch (FormatException e) { wrong ??= $"letter {x + 1}: {e.Message}"; }
            }
            if (wrong != null) _faults.Add(row.Fault(wrong));
        }
    }

    MapTile ReadCover(int x, int z, char letter)
    {
        if (!CoverLetters.Contains(letter)) throw new FormatException($"'{letter}' is no cover: write one of {CoverLetters}");
        var tile = this[x, z] with { Cover = (Cover)CoverLetters.IndexOf(letter) };
        if (tile.Water && tile.Cover is not (Cover.None or Cover.Planks or Cover.Blocked))
            throw new FormatException("only planks can lie on the sea");
        if (!tile.Stairs) return tile;
        var up = Upwards(tile.Cover);
        float rise = TerraceHeight(this[x + up.X, z + up.Z].Terrace) - TerraceHeight(tile.Terrace);
        if (rise <= 0) throw new FormatException("these stairs lead up to nothing: they stand on the lower tile and point at the higher one");
        return rise <= 2 * NavGrid.Climb ? tile : throw new FormatException($"nobody can climb {rise} on one tile of stairs");
    }

    static int NumberOf(TextLine grid, char letter) => grid.Options.TryGetValue(letter.ToString(), out var number) ? (int)TextLine.Parse(number)
        : letter == '.' ? 0
        : throw new FormatException($"'{letter}' has no number: add {letter}=... to the line '{grid.Word}'");

    void ReadWild(TextLine line)
    {
        var plants = line.Arg(0) switch
        {
            "lawn" => WildLawn,
            "sand" => WildSand,
            _ => throw new FormatException("write 'wild lawn' or 'wild sand'"),
        };
        foreach (var (model, share) in line.Options) plants.Add((Existing(model), TextLine.Parse(share)));
    }

    static string Existing(string model) =>
        ModelShape.Exists(model) ? model : throw new FormatException($"no model '{model}'{Fault.Near(model, ModelShape.Names)}");

    void ReadProps(TextLine line)
    {
        var model = Existing(line.Arg(0));
        if (line.Options.Keys.FirstOrDefault(key => key is not ("up" or "scale")) is { } odd) throw new FormatException($"unknown option '{odd}'");
        foreach (var place in line.Args.Skip(1))
        {
            if (TextLine.ParseList(place) is not [var x, var z, .. var turn])
                throw new FormatException($"'{place}' is no place: write x,z or x,z,turn");
            var at = new Vector3(x, 0, z);
            at.Y = line.Options.TryGetValue("up", out var up) ? TextLine.Parse(up) : HeightAt(at);
            _props.Add(new(model, at, turn.FirstOrDefault(), TextLine.Parse(line.Options.GetValueOrDefault("scale", "1"))));
        }
    }
}
