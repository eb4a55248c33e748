using System.Text;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Backend;

public sealed partial class Server
{
    public const string FilesPrefix = "files/";

    const int Found = 200, Malformed = 400, Missing = 404, TooLarge = 413;

    /// <summary>What the operator offers for download. A game's own back end has nothing that the game lacks.</summary>
    public Downloads? Downloads { get; set; }

    /// <summary>Answers the address of a file: with the file, or with a word about the one that was sent.</summary>
    /// <param name="form">The body of an upload, which is a form with one file.</param>
    public (int Status, byte[] Data) Transfer(string name, byte[]? form = null, string? contentType = null)
    {
        try
        {
            lock (_turn) return Store.Transact(() => form == null ? Give(name) : (Found, Take(name, form, contentType)));
        }
        catch (Refused refused)
        {
            int status = refused.Message switch { Refused.TooLarge => TooLarge, Refused.Gone => Missing, _ => Malformed };
            return (status, []);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Report($"The back end could not hand out {name}: {e.Message}");
            return (Missing, []);
        }
    }

    (int, byte[]) Give(string name) => Files.Fetch(new Call(this, Store), name) is { } data ? (Found, data) : (Missing, []);

    byte[] Take(string name, byte[] form, string? contentType)
    {
        var (fileName, data) = FileIn(form, contentType);
        return Encoding.UTF8.GetBytes(Files.Receive(new Call(this, Store), name, fileName, data));
    }

    static (string Name, byte[] Data) FileIn(byte[] form, string? contentType)
    {
        Refused.Unless(MediaTypeHeaderValue.TryParse(contentType, out var type) && type.Boundary.HasValue);
        try
        {
            var parts = new MultipartReader(HeaderUtilities.RemoveQuotes(type!.Boundary).ToString(), new MemoryStream(form));
            while (parts.ReadNextSectionAsync().Result is { } part)
            {
                if (part.GetContentDispositionHeader()?.FileName.Value is not { } name) continue;
                var data = new MemoryStream();
                part.Body.CopyTo(data);
                return (HeaderUtilities.RemoveQuotes(name).ToString(), data.ToArray());
            }
        }
        catch (Exception e) when (e is AggregateException or IOException or InvalidDataException) { }       // no form: refused below
        throw new Refused(Refused.Malformed);
    }
}
