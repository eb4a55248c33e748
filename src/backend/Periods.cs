using System.Text.Json;
using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>The days or weeks that have brought what comes once in each. A machine's date can be set forth and back, and none brings it twice.</summary>
static class Periods
{
    const int Remembered = 100;

    /// <param name="length">That of a period, where older documents hold a moment of the last one instead of a list.</param>
    public static IEnumerable<long> Read(JsonNode? stored, long length = 1) =>
        stored is JsonArray list ? list.Select(Value<long>) : stored == null ? [] : [Value<long>(stored) / length];

    public static JsonNode? Write(IEnumerable<long> periods) => JsonSerializer.SerializeToNode(periods.Distinct().TakeLast(Remembered));
}
