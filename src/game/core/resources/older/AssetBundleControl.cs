using System.Text;
using Engine;
using QelJSON.Convert;

/// <summary>A list of asset bundles and what each of them holds, kept as a JSON file in the player's folder.</summary>
public class AssetBundleControl
{
    public List<ASSETBUNDLE> assetbundle = [];

    public class ASSETBUNDLE
    {
        public string URL { get; set; } = "";
        public string File { get; set; } = "";
        public int Version { get; set; } = 1;
        public uint Crc { get; set; }
        public List<CONTENT> Contents { get; set; } = [];
    }

    public class CONTENT
    {
        public string File { get; set; } = "";
        public string Name { get; set; } = "";
    }

    public void Load(string path) =>
        assetbundle = Storage.Load(path) is { } kept ? JsonConverter.ToObject<List<ASSETBUNDLE>>(Encoding.UTF8.GetString(kept)) ?? [] : [];
    public void Save(string path) => Storage.Save(path, Encoding.UTF8.GetBytes(JsonConverter.ToJSON(assetbundle)));

    /// <summary>The first bundle with this file.</summary>
    public ASSETBUNDLE? Get(string name) => assetbundle.Find(bundle => bundle.File == name);
    public void Add(ASSETBUNDLE record) => assetbundle.Add(record);
}
