using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// What an operator may change without a new version: the calendar, notices, addresses and other groups of content/remote/operator. The host's
/// files of the same names take their place, and count as soon as they are saved.
/// </summary>
sealed class OperatorSettings(string content, string? own, Action<string> report)
{
    /// <summary>The host's files with their dates when they were read; null to read them again.</summary>
    string? _known;
    /// <summary>What has been said of a file that cannot be opened, for as long as it cannot.</summary>
    string _closed = "";

    /// <summary>By their keys: the game's own, over them the operator's, and over them the host's.</summary>
    public JsonObject Groups => Current.Groups;
    public EventCalendar Calendar => Current.Calendar;

    sealed record Read(JsonObject Groups, EventCalendar Calendar);

    Read Current
    {
        get
        {
            try
            {
                string present = own != null && Directory.Exists(own)
                    ? string.Join('\n', Directory.GetFiles(own).Select(file => $"{file} {File.GetLastWriteTimeUtc(file).Ticks}")) : "";
                if (field != null && present == _known) return field;
                _known = present;
                field = ReadAll(own);
                _closed = "";
            }
            // Whatever is wrong with a host's file, it keeps nobody out.
            catch (Exception e) when (own != null)
            {
                // One that another program holds is tried again: it will not change when that lets go.
                bool isClosed = e is IOException or UnauthorizedAccessException;
                if (isClosed) _known = null;
                // With the time, since a log that has said so before would pass over the same slip in a later file.
                if (!isClosed || e.Message != _closed)
                    report($"{(field == null ? "The game's own settings serve" : "The host's settings stay as they were")}. {e.Message} ({DateTime.UtcNow:u})");
                _closed = isClosed ? e.Message : "";
                field ??= ReadAll(null);
            }
            return field;
        }
    }

    Read ReadAll(string? host)
    {
        JsonObject groups = [];
        foreach (string folder in new[] { Path.Combine(content, "remote"), Path.Combine(content, "remote", "operator"), host }.OfType<string>()
            .Where(Directory.Exists))
            foreach (string file in Directory.GetFiles(folder, "*.json").Order())
            {
                string key = Path.GetFileNameWithoutExtension(file);
                var group = Parse(file);
                // Who names only the begin of a maintenance announces it in the game's own words.
                if (key == Events.Maintenance && group is JsonObject plan && groups[key] is JsonObject shipped)
                    foreach (var (part, value) in shipped) plan[part] ??= value?.DeepClone();
                groups[key] = group;
            }
        var calendar = new EventCalendar(content, host);
        calendar.Validate();
        Try(Events.Maintenance, () => Events.AddMaintenance([], groups));
        Try(Offer.OperatorGroup, () => Offer.OfSales(groups).Count());
        return new(groups, calendar);
    }

    static void Try(string group, Action read)
    {
        try { read(); }
        catch (Exception e) { throw new InvalidDataException($"{group}.json: {e.Message}"); }
    }

    // A name that stands twice would else be found by whoever reads the object first: in the middle of a request.
    static readonly JsonDocumentOptions Strict = new() { AllowDuplicateProperties = false };

    static JsonNode? Parse(string file)
    {
        try { return JsonNode.Parse(File.ReadAllText(file), documentOptions: Strict); }
        catch (JsonException e) { throw new InvalidDataException($"{file}: {e.Message}"); }
    }
}
