using System.Collections;
using System.Text;
using Common;
using Engine;

/// <summary>
/// Finds out which patch files have changed: it compares the list that a server offers with the one kept from the last time.
/// </summary>
public class DownLoader : Component
{
    const string fileListName = "file_list.txt";

    /// <summary>The hash of each file by its name.</summary>
    Dictionary<string, string> localFileList = [];

    /// <summary>Files that are new or differ, in the order of the list.</summary>
    public List<string> downloadPaths { get; } = [];

    protected override void Start() => ReadLocalFileList();

    void ReadLocalFileList()
    {
        if (Storage.Load(fileListName) is { } kept) localFileList = ReadFileList(kept);
    }

    /// <summary>A routine: gets the list, keeps it and fills <see cref="downloadPaths"/>.</summary>
    public IEnumerator DownLoadFileList(string url)
    {
        if (url == "") yield break;
        var loading = Http.Get(url);
        yield return loading;
        var newFileList = ReadFileList(loading.Result.Data);
        Storage.Save(fileListName, loading.Result.Data);
        CheckCRC(newFileList);
    }

    void CheckCRC(Dictionary<string, string> newFileList)
    {
        foreach (var (file, crc) in newFileList) if (localFileList.GetValueOrDefault(file) != crc) downloadPaths.Add(file);
    }

    static Dictionary<string, string> ReadFileList(byte[] list)
    {
        using var reader = new StreamReader(new MemoryStream(list), Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
        var hashes = new Dictionary<string, string>();
        foreach (var row in new FileTable(reader.ReadToEnd(), fileListName).Rows) hashes[row["file"]] = row["hash"];
        return hashes;
    }
}
