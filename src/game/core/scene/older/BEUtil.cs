using System.Security.Cryptography;
using System.Text;
using Engine;

namespace BE;

/// <summary>Small helpers for scenes and texts that came with the tile path finder.</summary>
public class BEUtil : Component
{
    /// <summary>The object at a path, whose first name may stand anywhere; null when a name is missing.</summary>
    public static SceneObject? GetObject(string path)
    {
        var names = path.Split('/', 2);
        return World.FindNamed(names[0]) is { } first ? GetObject(first, names.ElementAtOrDefault(1) ?? "") : null;
    }

    public static SceneObject? GetObject(SceneObject go, string path) => path == "" ? go : go.Find(path);

    public static void SetObjectColor(SceneObject? go, Color color)
    {
        if (go != null && go.Get<Model>() is { } model) model.Tint = color;
    }

    public static void SetObjectChildColor(SceneObject go, Color color)
    {
        foreach (var model in go.GetAllBelow<Model>()) model.Tint = color;
    }

    public static string pathForDocumentsFile(string filename) => DirectoryHelper.pathForDocumentsFile(filename);

    /// <summary>Enciphers a text with a key of 32 digits. Equal texts give equal ciphers, so it only keeps curious eyes away.</summary>
    public static string Encrypt(string toEncrypt, string key)
    {
        using var aes = CipherOf(key);
        return Convert.ToBase64String(aes.EncryptEcb(Encoding.UTF8.GetBytes(toEncrypt), PaddingMode.PKCS7));
    }

    public static string Decrypt(string toDecrypt, string key)
    {
        using var aes = CipherOf(key);
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromBase64String(toDecrypt), PaddingMode.PKCS7));
    }

    static Aes CipherOf(string key)
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes;
    }
}
