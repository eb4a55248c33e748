using System.Collections;
using Engine;
using TOWN;

/// <summary>Fetches the linked pictures of players one by one while a town is shown, and keeps each on this machine for three days.</summary>
public class ProfileDownloader : Component
{
    sealed class ITEM(string player, string type, string local, string url, int photo)
    {
        public readonly string Player = player, Type = type, Url = url;
        public readonly int Photo = photo;
        /// <summary>Where its copy is kept; nowhere when the address does not say whose picture it is.</summary>
        public readonly string File = local == "" ? "" : $"save/profile/{local}.jpg";
        public Texture? Texture;
    }

    readonly Dictionary<string, ITEM> list = [];
    readonly Queue<ITEM> queue = [];

    public bool Contains(string id) => list.ContainsKey(id);
    public void Remove(string id) => list.Remove(id);
    public Texture? GetTexture(string id) => list.GetValueOrDefault(id)?.Texture;

    /// <summary>The picture when it is there; otherwise it is fetched, once. Who has linked another account has another picture.</summary>
    public Texture? LoadFromCacheOrDownload(string id, string local, string url, int profile_id, string type)
    {
        if (list.TryGetValue(id, out var known) && known.Type == type && known.Url == url) return known.Texture;
        queue.Enqueue(list[id] = new(id, type, local, url, profile_id));
        return null;
    }

    protected override void Start() => StartRoutine(Fetch());

    IEnumerator Fetch()
    {
        while (true)
        {
            if (!SceneTown.done || queue.Count == 0)
            {
                yield return 1f;
                continue;
            }
            var item = queue.Dequeue();
            if (list.GetValueOrDefault(item.Player) != item) continue;      // no longer wanted
            var loading = Load(item);
            yield return loading;
            item.Texture = loading.Result;
            if (item.Texture != null)
            {
                ProfileManager.Instance.SetImage(item.Player, item.Photo, item.Texture);
                GameEvent.onProfileDownloadCompleted.OnNext(item.Player);
            }
            else
            {
                // The next one to ask for it starts anew.
                list.Remove(item.Player);
                ProfileManager.Instance.Remove(item.Player);
            }
        }
    }

    static async Task<Texture?> Load(ITEM item)
    {
        if (FacebookManager.PassOf(item.Url) is { } pass) return FacebookManager.GetPicture(pass);
        try { return FromDisk(item) ?? await FromNet(item); }
        catch (Exception e) when (e is HttpRequestException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"No picture of {item.Player}: {e.Message}");
            return null;
        }
    }

    static Texture? FromDisk(ITEM item) =>
        item.File != "" && Storage.Load(item.File, notOlderThan: TimeSpan.FromDays(3)) is { } kept
            ? Texture.FromBytes(item.Player, kept) : null;

    static async Task<Texture?> FromNet(ITEM item)
    {
        var answer = await Http.Get(item.Url);
        // An animated picture is the network's silhouette for who has none: ours is nicer.
        if (answer.Address.Contains(".gif"))
            return GameDatabase.Instance.profile_photos.Find(row => row.id == 0) is { } blank ? ProfileManager.Instance.GetNativeTexture(blank.resource) : null;
        var texture = Texture.FromBytes(item.Player, answer.Data);
        if (texture != null && item.File != "") Storage.Save(item.File, answer.Data);
        return texture;
    }
}
