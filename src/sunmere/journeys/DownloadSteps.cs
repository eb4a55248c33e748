using Backend;
using Engine;

namespace Sunmere;

/// <summary>The lines of a journey in which the operator of the back end offers newer tables, models and packs.</summary>
static class DownloadSteps
{
    static int _cut, _altered, _fetched;

    /// <summary>It stays over a restart.</summary>
    static string Folder => Storage.PathOf("downloads");

    public static Downloads Offered => new(Folder);
    public static string SettingsFolder => Storage.PathOf("operator");
    public static string[] HostsTables => Directory.Exists(SettingsFolder) ? Directory.GetFiles(SettingsFolder, "*.tsv") : [];

    /// <summary>The back end's answer, as it comes over a bad line.</summary>
    public static (int Status, byte[] Data) Transfer(string address, byte[]? form, string? type)
    {
        var (status, data) = BackendSteps.Server.Transfer(address[Server.FilesPrefix.Length..], form, type);
        if (form != null || status >= 400) return (status, data);
        _fetched++;
        if (_cut > 0 && _cut-- > 0) return (status, data[..(data.Length / 2)]);
        if (_altered > 0 && _altered-- > 0) data[data.Length / 2] ^= 1;
        return (status, data);
    }

    /// <summary>Offers what lies in a folder of tests/downloads.</summary>
    [Step("offer the downloads of _")]
    static void Offer(string name) => CopyAll(Path.Combine("downloads", name), Folder);

    /// <summary>Takes a folder of tests/operator for the host's own.</summary>
    [Step("the host's settings are those of _")]
    static void Set(string name) => CopyAll(Path.Combine("operator", name), SettingsFolder);

    static void CopyAll(string tests, string folder)
    {
        string from = Path.Combine(Session.Project, "tests", tests);
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            string to = Path.Combine(folder, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(to)!);
            File.Copy(file, to, overwrite: true);
        }
    }

    /// <summary>What the host of a shared back end types, its words separated by "|".</summary>
    [Step("the host orders _")]
    static void Order(string words)
    {
        string code = GameSparksContents.Instance.auth.private_tag;
        Log.Info(HostOrders.CarryOut(BackendSteps.Server, new(words.Split('|').Select(word => word == "<me>" ? code : word))));
        GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
    }

    /// <summary>A version of the tables in which one file of the content reads differently.</summary>
    [Step("offer tables _ with _ for _ in _")]
    static void OfferChange(int version, string now, string before, string file)
    {
        string text = File.ReadAllText(Path.Combine(Resources.Root, file)), to = Path.Combine(Folder, Downloads.Tables, $"{version}", file);
        (now, before) = (now.Replace("\\t", "\t"), before.Replace("\\t", "\t"));
        if (!text.Contains(before)) throw new Refusal($"{file} has no \"{before}\"");
        Directory.CreateDirectory(Path.GetDirectoryName(to)!);
        File.WriteAllText(to, text.Replace(before, now));
    }

    [Step("the line is mobile")]
    static void OnCarrier() => Device.CarrierOfHidden = true;

    [Step("the line is Wi-Fi")]
    static void OnWiFi() => Device.CarrierOfHidden = false;

    [Step("the next _ downloads arrive cut")]
    static void Cut(int count) => _cut = count;

    [Step("the next _ downloads arrive altered")]
    static void Alter(int count) => _altered = count;

    [Step("expect _ downloads")]
    static void Expect(int count)
    {
        if (_fetched != count) throw new Refusal($"there were {_fetched}");
    }
}
