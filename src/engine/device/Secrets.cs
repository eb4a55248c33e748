using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Login secrets, apart from the preferences. The file is encrypted with a key made from this machine's identity and the player's name, and
/// readable by the player only. That keeps a secret from whoever gets hold of a copy or a backup of the file. It does not
/// keep it from other programs that the player runs on this machine: they can make the same key. Where the system tells no identity, the key
/// lies in a file beside it, which guards against a glance, not more.
/// </summary>
public static class Secrets
{
    static readonly Notebook Notes = new("secrets", Seal, Open);

    public static string Get(string name) => Notes[name] as string ?? "";

    /// <summary>Keeps a secret at once; an empty one is forgotten.</summary>
    public static void Set(string name, string secret)
    {
        Notes[name] = secret == "" ? null : secret;
        Notes.Flush();
    }

    /// <inheritdoc cref="Notebook.Load"/>
    public static void Load() => Notes.Load();

    const int Nonce = 12, Tag = 16;

    static byte[] Seal(byte[] text)
    {
        var data = new byte[Nonce + Tag + text.Length];
        RandomNumberGenerator.Fill(data.AsSpan(0, Nonce));
        using var cipher = new AesGcm(Key(), Tag);
        cipher.Encrypt(data.AsSpan(0, Nonce), text, data.AsSpan(Nonce + Tag), data.AsSpan(Nonce, Tag));
        return data;
    }

    static byte[]? Open(byte[] data)
    {
        if (data.Length < Nonce + Tag) return null;
        var text = new byte[data.Length - Nonce - Tag];
        try
        {
            using var cipher = new AesGcm(Key(), Tag);
            cipher.Decrypt(data.AsSpan(0, Nonce), data.AsSpan(Nonce + Tag), data.AsSpan(Nonce, Tag), text);
            return text;
        }
        catch (AuthenticationTagMismatchException)
        {
            Log.Info("The saved login secrets belong to another machine and are forgotten");
            return null;
        }
    }

    static byte[] Key()
    {
        var machine = Device.Machine is { Length: > 0 } id ? Encoding.UTF8.GetBytes(id + Environment.UserName) : OwnKey();
        return HKDF.DeriveKey(HashAlgorithmName.SHA256, machine, 32, info: "sunmere secrets"u8.ToArray());
    }

    static byte[] OwnKey()
    {
        if (Storage.Load("secrets.key") is { Length: 32 } known) return known;
        var made = RandomNumberGenerator.GetBytes(32);
        Storage.Save("secrets.key", made);
        return made;
    }

    internal static void Reset() => Notes.Forget();
}
