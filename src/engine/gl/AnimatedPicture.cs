namespace Engine;

/// <summary>Writes frames of one size as a GIF that runs for ever. All frames share the 256 colours that suit them best.</summary>
public static class AnimatedPicture
{
    const int Colours = 256, Bits = 8;
    /// <summary>Colours are told apart by the upper five bits of red, green and blue.</summary>
    const int Kept = 5, Kinds = 1 << 3 * Kept;
    const int MostCodes = 4096, LongestBlock = 255;

    /// <summary>What is added before a colour is rounded, so that a sky has no steps.</summary>
    static readonly int[] Grain = [-3, 1, -2, 2, 3, -1, 2, -2, -2, 2, -3, 1, 2, -2, 3, -1];

    /// <param name="frames">Pixels in RGBA, the top row first.</param>
    /// <param name="hundredths">How long each is shown, in hundredths of a second.</param>
    /// <param name="progress">Told of the part that is done, 0 to 1, on the caller's thread.</param>
    public static byte[] Encode(IReadOnlyList<byte[]> frames, int width, int height, int hundredths, Action<float>? progress = null)
    {
        var palette = Palette.Of(frames);
        using var file = new MemoryStream();
        file.Write("GIF89a"u8);
        Word(width);
        Word(height);
        file.Write([0xF7, 0, 0]);       // 256 colours for all frames
        file.Write(palette.Table);
        file.Write([0x21, 0xFF, 11, .. "NETSCAPE2.0"u8, 3, 1, 0, 0, 0]);        // for ever
        for (int i = 0; i < frames.Count; i++)
        {
            file.Write([0x21, 0xF9, 4, 4]);
            Word(hundredths);
            file.Write([0, 0, 0x2C, 0, 0, 0, 0]);
            Word(width);
            Word(height);
            file.Write([0, Bits]);
            Pack(palette.Indices(frames[i], width), file);
            progress?.Invoke((i + 1f) / frames.Count);
        }
        file.WriteByte(0x3B);
        return file.ToArray();

        void Word(int value) => file.Write([(byte)value, (byte)(value >> 8)]);
    }

    static int KindOf(int red, int green, int blue) => Upper(red) << 2 * Kept | Upper(green) << Kept | Upper(blue);
    static int Upper(int value) => Math.Clamp(value, 0, 255) >> 8 - Kept;

    /// <summary>The compression of the format: rows of colours that have come before are named by a code.</summary>
    static void Pack(byte[] indices, Stream file)
    {
        const int clear = Colours, end = Colours + 1;
        var codes = new Dictionary<int, int>();
        var block = new List<byte>(LongestBlock);
        int size = Bits + 1, next = end + 1, pending = 0, held = 0;
        Put(clear);
        int row = indices[0];
        foreach (byte colour in indices.AsSpan(1))
        {
            int longer = row << Bits | colour;
            if (codes.TryGetValue(longer, out int known))
            {
                row = known;
                continue;
            }
            Put(row);
            row = colour;
            if (next == MostCodes)
            {
                Put(clear);
                codes.Clear();
                (size, next) = (Bits + 1, end + 1);
                continue;
            }
            if (next == 1 << size) size++;
            codes[longer] = next++;
        }
        Put(row);
        if (next == 1 << size && next < MostCodes) size++;
        Put(end);
        if (held > 0) Add((byte)pending);
        Flush();
        file.WriteByte(0);

        void Put(int code)
        {
            pending |= code << held;
            for (held += size; held >= 8; held -= 8, pending >>= 8) Add((byte)pending);
        }

        void Add(byte value)
        {
            block.Add(value);
            if (block.Count == LongestBlock) Flush();
        }

        void Flush()
        {
            if (block.Count == 0) return;
            file.WriteByte((byte)block.Count);
            file.Write([.. block]);
            block.Clear();
        }
    }

    /// <summary>Found by halving the most crowded box of colours until there are enough boxes.</summary>
    sealed class Palette
    {
        readonly byte[] _nearest = new byte[Kinds];
        public readonly byte[] Table = new byte[Colours * 3];

        public static Palette Of(IReadOnlyList<byte[]> frames)
        {
            const int step = 4 * 7;     // a seventh of the pixels is enough to know the colours
            var counts = new int[Kinds];
            foreach (var frame in frames)
                for (int i = 0; i < frame.Length; i += step) counts[KindOf(frame[i], frame[i + 1], frame[i + 2])]++;
            return new(counts);
        }

        Palette(int[] counts)
        {
            var boxes = new List<int[]> { Enumerable.Range(0, Kinds).Where(kind => counts[kind] > 0).ToArray() };
            while (boxes.Count < Colours && boxes.Where(box => box.Length > 1).MaxBy(Weight) is { } crowded)
            {
                int channel = Enumerable.Range(0, 3).MaxBy(one => crowded.Max(kind => Part(kind, one)) - crowded.Min(kind => Part(kind, one)));
                Array.Sort(crowded, (a, b) => Part(a, channel).CompareTo(Part(b, channel)));
                int cut = Middle(crowded);
                boxes.Remove(crowded);
                boxes.Add(crowded[..cut]);
                boxes.Add(crowded[cut..]);
            }
            foreach (var (index, box) in boxes.Index())
                for (int channel = 0; channel < 3; channel++)
                    Table[index * 3 + channel] = (byte)(box.Sum(kind => (long)counts[kind] * Part(kind, channel)) / Math.Max(1, Weight(box)) * 255 / 31);
            for (int kind = 0; kind < Kinds; kind++) _nearest[kind] = Nearest(kind, boxes.Count);

            long Weight(int[] box) => box.Sum(kind => (long)counts[kind]);

            // Where half of a box's pixels have passed; neither side is left empty.
            int Middle(int[] box)
            {
                long left = Weight(box) / 2;
                int cut = 0;
                while (cut < box.Length - 1 && left > 0) left -= counts[box[cut++]];
                return Math.Max(1, cut);
            }
        }

        static int Part(int kind, int channel) => kind >> (2 - channel) * Kept & (1 << Kept) - 1;

        byte Nearest(int kind, int count)
        {
            int best = 0, least = int.MaxValue;
            for (int index = 0; index < count; index++)
            {
                int away = 0;
                for (int channel = 0; channel < 3; channel++)
                {
                    int apart = Part(kind, channel) * 255 / 31 - Table[index * 3 + channel];
                    away += apart * apart;
                }
                if (away < least) (best, least) = (index, away);
            }
            return (byte)best;
        }

        public byte[] Indices(byte[] frame, int width)
        {
            var indices = new byte[frame.Length / 4];
            for (int i = 0; i < indices.Length; i++)
            {
                int grain = Grain[i / width % 4 * 4 + i % width % 4], at = i * 4;
                indices[i] = _nearest[KindOf(frame[at] + grain, frame[at + 1] + grain, frame[at + 2] + grain)];
            }
            return indices;
        }
    }
}
