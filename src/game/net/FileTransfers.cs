using System.Text;
using Engine;

namespace AzureClient;

/// <summary>Posts forms with files to the addresses that the back end gives.</summary>
public static class AzureFormUpload
{
    /// <summary>Seconds after which a file counts as lost on its way. Whoever sends one may be waiting behind a blocked screen.</summary>
    const int Patience = 60;

    static readonly Encoding encoding = Encoding.UTF8;

    /// <summary>A file in a form. Without a name it is called like its field.</summary>
    public sealed class FileParameter(byte[] file, string? filename = null, string? contenttype = null)
    {
        public byte[] File => file;
        public string? FileName => filename;
        public string? ContentType => contenttype;
    }

    /// <summary>Gives the text of the answer.</summary>
    public static Task<string> MultipartFormDataPost(string postUrl, IReadOnlyDictionary<string, object> postParameters)
    {
        string boundary = $"----------{Dice.Secret().Replace("-", "")}";
        return PostForm(postUrl, "multipart/form-data; boundary=" + boundary, GetMultipartFormData(postParameters, boundary));
    }

    static async Task<string> PostForm(string postUrl, string contentType, byte[] formData)
    {
        if (new Uri(postUrl).Scheme is not ("http" or "https")) throw new ArgumentException("request is not a http request");
        return encoding.GetString(await Http.Post(postUrl, formData, contentType, Patience));
    }

    internal static byte[] GetMultipartFormData(IReadOnlyDictionary<string, object> postParameters, string boundary)
    {
        var form = new MemoryStream();
        foreach (var (key, value) in postParameters)
        {
            if (form.Length > 0) Write("\r\n");
            Write($"--{boundary}\r\nContent-Disposition: form-data; name=\"{key}\"");
            if (value is FileParameter file)
            {
                Write($"; filename=\"{file.FileName ?? key}\";\r\nContent-Type: {file.ContentType ?? "application/octet-stream"}\r\n\r\n");
                form.Write(file.File);
            }
            else Write($"\r\n\r\n{value}");
        }
        Write($"\r\n--{boundary}--\r\n");
        return form.ToArray();

        void Write(string text) => form.Write(encoding.GetBytes(text));
    }
}

/// <summary>Sends a file to the address of a reply.</summary>
public sealed class FileUploader(byte[] file, string fileName)
{
    /// <summary>Puts the answer into the reply, as "uploadResponse", and tells those who wait for finished uploads.</summary>
    /// <exception cref="HttpRequestException">The back end has not taken it.</exception>
    public async Task Upload(GetUploadUrlResponse getUploadUrlResponse, params (string Key, object Value)[] fields)
    {
        if (getUploadUrlResponse.Url is not { Length: > 0 } url) return;
        var form = new OrderedDictionary<string, object>(fields.Select(field => KeyValuePair.Create(field.Key, field.Value)))
        {
            ["file"] = new AzureFormUpload.FileParameter(file, fileName, fileName.EndsWith(".png") ? "image/png" : "image/jpg"),
        };
        var answer = AZObject.FromJson(await AzureFormUpload.MultipartFormDataPost(url, form));
        getUploadUrlResponse.JSONData["uploadResponse"] = answer?.BaseData;
        if (answer?.Type == "." + nameof(UploadCompleteMessage)) UploadCompleteMessage.Create(answer).NotifyListeners();
    }
}

/// <summary>Fetches the file behind the address of a reply.</summary>
public sealed class FileDownloader
{
    const int Patience = 120;

    /// <summary>Puts the file into the reply, as "bytes"; nothing when it does not come in two minutes.</summary>
    public async Task GetFileBytesFromUrl(AZTypedResponse reply)
    {
        if (AzureSettings.AddressOf(reply.BaseData.GetString("url")) is not { Length: > 0 } url) return;
        try { reply.JSONData["bytes"] = (await Http.Get(url, timeout: Patience)).Data; }
        catch (HttpRequestException e) { Log.Warning($"A file did not come: {e.Message}"); }
    }
}
