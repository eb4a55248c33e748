using Engine;

/// <summary>
/// A set of the flags 0 to 63, kept in two words of 32. What guests wish for and what dishes are lies below 32: there
/// <see cref="Contains(Bits)"/> is the plain "has all of these".
/// </summary>
[Record]
public class Bits
{
    public int SIZE = 32;
    public long[] values = new long[2];

    public Bits() { }
    public Bits(params IEnumerable<int> indices) => AddRange(indices);

    public Bits Add(int index)
    {
        if (Fits(index)) values[index / SIZE] |= 1L << index % SIZE;
        return this;
    }

    public Bits Remove(int index)
    {
        if (Fits(index)) values[index / SIZE] &= ~(1L << index % SIZE);
        return this;
    }

    public Bits AddRange(IEnumerable<int> list)
    {
        foreach (int index in list) Add(index);
        return this;
    }

    public Bits RemoveRange(IEnumerable<int> list)
    {
        foreach (int index in list) Remove(index);
        return this;
    }

    public bool Contains(int index) => Fits(index) && (values[index / SIZE] >> index % SIZE & 1) != 0;
    bool Fits(int index) => index >= 0 && index < SIZE * values.Length;

    /// <summary>Whether one word has all flags that the other set has in it; a word that is empty in either set does not count.</summary>
    public bool Contains(Bits other)
    {
        for (int w = 0; w < values.Length; w++)
            if (other.values[w] != 0 && (values[w] & other.values[w]) == other.values[w]) return true;
        return false;
    }

    public bool Overlap(Bits other)
    {
        for (int w = 0; w < values.Length; w++) if ((values[w] & other.values[w]) != 0) return true;
        return false;
    }

    public bool IsEmpty() => values[0] == 0 && values[1] == 0;
}
