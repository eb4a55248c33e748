using System;
using System.IO;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Requests;

/// <summary>
/// Writes an event request and a challenge request for each line of requests.tsv, or the classes of a leaderboard. All go into one
/// file, since some keys differ only in case.
/// </summary>
[Generator(LanguageNames.CSharp)]
public sealed class TypedRequests : IIncrementalGenerator
{
    const string HandlerOf = "handler of ", WithPlayer = "with player", BoardOf = "board of ";

    static readonly DiagnosticDescriptor BadLine =
        new("SUN003", "A line of the request table is wrong", "{0}", "Correctness", DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context) => context.RegisterSourceOutput(
        context.AdditionalTextsProvider.Where(file => Path.GetFileName(file.Path) == "requests.tsv"), Write);

    static void Write(SourceProductionContext context, AdditionalText file)
    {
        var table = file.GetText(context.CancellationToken)!;
        var code = new StringBuilder("#nullable enable\nnamespace AzureClient;\n");
        foreach (var line in table.Lines.Where(line => line.Span.Length > 0 && table[line.Start] != '#'))
        {
            var cells = (line + "\t\t").Split('\t');
            try
            {
                if (cells[2].StartsWith(BoardOf)) code.Append(Leaderboard(cells[0], cells[2].Substring(BoardOf.Length)));
                else
                {
                    code.Append(Class(cells[0], cells[1], cells[2], challenge: false));
                    code.Append(Class(cells[0], cells[1], cells[2], challenge: true));
                }
            }
            catch (FormatException fault)
            {
                var place = Location.Create(file.Path, line.Span, table.Lines.GetLinePositionSpan(line.Span));
                context.ReportDiagnostic(Diagnostic.Create(BadLine, place, fault.Message));
            }
        }
        context.AddSource("TypedRequests.g.cs", SourceText.From(code.ToString(), Encoding.UTF8));
    }

    static string Class(string key, string attributes, string way, bool challenge)
    {
        string family = challenge ? "LogChallengeEvent" : "LogEvent", name = $"{family}Request_{key}";
        var setters = attributes.Split([' '], StringSplitOptions.RemoveEmptyEntries).Select(Setter).ToList();
        if (challenge) setters.Add("SetChallengeInstanceId(string? value) => Set(\"challengeInstanceId\", value);");
        return $$"""

            public sealed class {{name}} : AZTypedRequest<{{name}}, {{family}}Response>
            {
                public {{name}}() : base("{{family}}Request") => {{FirstKeys(key, way, challenge)}};
            {{string.Concat(setters.Select(setter => $"    public {name} {setter}\n"))}}
                protected override AZTypedResponse BuildResponse(AZObject response) => new {{family}}Response(response);
            }

            """;
    }

    static string Leaderboard(string board, string number)
    {
        string row = $"_LeaderboardEntry_{board}";
        return $$"""

            public sealed class LeaderboardDataRequest_{{board}}
                : LeaderboardPageRequest<LeaderboardDataRequest_{{board}}, LeaderboardDataResponse_{{board}}>;
            public sealed class AroundMeLeaderboardRequest_{{board}}
                : LeaderboardRequest<AroundMeLeaderboardRequest_{{board}}, AroundMeLeaderboardResponse_{{board}}>;
            public sealed class AroundMeLeaderboardResponse_{{board}}(AZData data) : LeaderboardDataResponse_{{board}}(data);

            public class LeaderboardDataResponse_{{board}}(AZData data) : AroundMeLeaderboardResponse(data)
            {
                public AZEnumerable<{{row}}> Data_{{board}} => Records<{{row}}>("data");
                public AZEnumerable<{{row}}> First_{{board}} => Records<{{row}}>("first");
                public AZEnumerable<{{row}}> Last_{{board}} => Records<{{row}}>("last");
            }

            public sealed class {{row}}(AZData data) : _LeaderboardData(data)
            {
                public long? {{number.Replace('-', '_')}} => GetNumberValue("{{number}}");
            }

            """;
    }

    static string FirstKeys(string key, string way, bool challenge)
    {
        if (way.StartsWith(HandlerOf))
            return $"Set(\"eventKey\", \"{way.Substring(HandlerOf.Length)}\").Set(\"handler\", \"{key}\")";
        if (way is not ("" or WithPlayer)) throw new FormatException($"\"{way}\" is no way to send a request");
        string player = way == WithPlayer && !challenge ? ".Set(\"playerID\", GameSparksHelpers.GetPlayerID())" : "";
        return $"Set(\"eventKey\", \"{key}\"){player}";
    }

    static string Setter(string attribute)
    {
        var parts = attribute.Split(':');
        string type = parts.Last() switch
        {
            "text" => "string?",
            "number" => "long",
            "object" => "AZData",
            _ => throw new FormatException($"\"{attribute}\" is not name:text, name:number or name:object"),
        };
        return $"Set_{parts[0]}({type} value) => Set(\"{parts[0]}\", value);";
    }
}
