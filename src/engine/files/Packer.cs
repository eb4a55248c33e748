using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Puts arrays one after the other, as <see cref="DiskCache"/> keeps what is made of several.</summary>
sealed class Packer
{
    readonly MemoryStream _stream = new();

    public void Put<T>(ReadOnlySpan<T> all) where T : unmanaged
    {
        _stream.Write(BitConverter.GetBytes(all.Length));
        _stream.Write(MemoryMarshal.AsBytes(all));
    }

    public byte[] ToArray() => _stream.ToArray();
}

/// <summary>Takes them out in the same order.</summary>
sealed class Unpacker(byte[] packed)
{
    int _at;

    public T[] Take<T>() where T : unmanaged
    {
        var all = new T[BitConverter.ToInt32(packed, _at)];
        var bytes = MemoryMarshal.AsBytes(all.AsSpan());
        packed.AsSpan(_at += sizeof(int), bytes.Length).CopyTo(bytes);
        _at += bytes.Length;
        return all;
    }
}
