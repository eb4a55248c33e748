using System.Text;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Data.Sqlite;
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
            byte[]? data = form == null ? Give(name) : Take(name, form, contentType);
            return data == null ? (Missing, []) : (Found, data);
        }
        catch (Refused refused)
        {
            int status = refused.Message switch { Refused.TooLarge => TooLarge, Refused.Gone => Missing, _ => Malformed };
            return (status, []);
        }
        catch (SqliteException e) when (Store.IsBarred(e))
        {
            NoteTrouble(e.Message);
            return (Missing, []);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Report($"The back end could not hand out {name}: {e.Message}");
            return (Missing, []);
        }
    }

    byte[]? Give(string name) => InTurn(call => Files.Fetch(call, name)) ?? Downloads?.At(name)?.Data;

    byte[] Take(string name, byte[] form, string? contentType)
    {
        var (fileName, data) = FileIn(form, contentType);
        Refused.Unless(data.Length <= Files.Largest, Refused.TooLarge);
        Refused.Unless(Files.IsPlain(fileName));
        InTurn(call => Files.Expected(call, name));
        var picture = Apart(() => Pictures.Rewrite(data)) ?? throw new Refused(Refused.Malformed);
        Refused.Unless(picture.Length <= Files.Largest, Refused.TooLarge);
        return Encoding.UTF8.GetBytes(InTurn(call => Files.Receive(call, name, fileName, picture)));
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
        catch (Exception e) when (e is AggregateException or IOException or InvalidDataException or ArgumentException) { }       // no form: refused below
        throw new Refused(Refused.Malformed);
    }
}
