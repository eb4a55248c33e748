using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>The time that the neighbours catch up with, in epoch milliseconds.</summary>
sealed record Meanwhile(string Player, long From, long To)
{
    /// <summary>
    /// When something that happens once in each period fell due. The moments depend on the player and the keys, and not
    /// on how often he looks.
    /// </summary>
    public IEnumerable<long> Moments(long period, params object[] keys)
    {
        for (long start = From - From % period; start <= To; start += period)
        {
            long moment = start + Luck.Of([Player, start, .. keys]).Between(0, period - 1);
            if (moment > From && moment <= To) yield return moment;
        }
    }
}

/// <summary>One draw that depends on its keys alone, so that it is the same after a restart.</summary>
readonly record struct Luck(ulong Bits)
{
    /// <param name="keys">Texts and numbers; the first names the purpose.</param>
    public static Luck Of(params object[] keys)
    {
        string text = string.Join('/', keys.Select(key => Convert.ToString(key, CultureInfo.InvariantCulture)));
        return new(BitConverter.ToUInt64(SHA256.HashData(Encoding.UTF8.GetBytes(text))));
    }

    public int Below(int count) => (int)(Bits % (ulong)count);

    /// <summary>Both ends are possible.</summary>
    public long Between(long least, long most) => least + (long)(Bits % (ulong)(most - least + 1));

    public T Pick<T>(IReadOnlyList<T> choices) => choices[Below(choices.Count)];
}
