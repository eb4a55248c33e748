using System.Text.RegularExpressions;
using AzureClient;
using Engine;

namespace Game.Tests;

public sealed class TypedRequests : IDisposable
{
    const string Address = "http://localhost/fn/";

    string _wire = "";

    public TypedRequests()
    {
        World.Reset();
        AzureSettings.ApiDomain = Address;
        Http.Serve(Address, (_, body) =>
        {
            _wire = body;
            string id = AZObject.FromJson(body)!.GetString("requestId")!;
            return Task.FromResult(new HttpAnswer(200, $$"""{"@class":".LogEventResponse","requestId":"{{id}}"}"""));
        });
        new SceneObject("client").Add<AzureVexa>();
        GameSparksContents.Instance.auth.token = "me";
        World.Step();
    }

    public void Dispose()
    {
        World.Reset();
        AzureSettings.SetInstance(null);
    }

    [Theory]
    [InlineData("LogEvent")]
    [InlineData("LogChallengeEvent")]
    public void Every_request_of_the_table_puts_its_key_and_attributes_on_the_wire(string family)
    {
        string table = Path.Combine(Resources.Root, "../src/game/net/requests.tsv");
        foreach (var cells in File.ReadLines(table)
            .Where(line => line[0] != '#' && !line.Contains("board of")).Select(line => (line + "\t").Split('\t')))
        {
            var type = typeof(LogEventRequest).Assembly
                .GetType($"AzureClient.{family}Request_{cells[0]}", throwOnError: true)!;
            object request = Activator.CreateInstance(type)!;
            string expected = $"{{'@class':'.{family}Request',{FirstKeys(cells[0], family)}";
            // Backwards, since the order on the wire is that of the calls.
            foreach (var attribute in cells[1].Split(' ', StringSplitOptions.RemoveEmptyEntries).Reverse())
            {
                string name = attribute.Split(':')[0];
                var (value, json) = Sample(attribute.Split(':')[1]);
                Assert.Same(request, type.GetMethod("Set_" + name)!.Invoke(request, [value]));
                expected += $",'{name}':{json}";
            }
            if (type.GetMethod("SetChallengeInstanceId")?.Invoke(request, ["c"]) != null)
                expected += ",'challengeInstanceId':'c'";

            Assert.Equal(family + "Response", Send((dynamic)request));
            Assert.Equal(expected, Regex.Replace(_wire, ",\"requestId\".*", "").Replace('"', '\''));
            Assert.Equal(family == "LogChallengeEvent", expected.Contains("challengeInstanceId"));
        }
    }

    static string FirstKeys(string key, string family) => (key, family) switch
    {
        ("CLAN_ASSIST_GOODS", _) => "'eventKey':'CLAN_ASSIST_GOODS_EVENTS','handler':'CLAN_ASSIST_GOODS'",
        ("AUTHENTIC_COMPLETE" or "PRIVATEPOLICY_AGREE", "LogEvent") => $"'eventKey':'{key}','playerID':'me'",
        _ => $"'eventKey':'{key}'",
    };

    static (object Value, string Json) Sample(string kind) => kind switch
    {
        "text" => ("섬", @"'\uc12c'"),
        "number" => (long.MinValue, "-9223372036854775808"),
        _ => (new AZRequestData().AddObject("in", new()), "{'in':{}}"),
    };

    /// <returns>The class of the reply.</returns>
    static string? Send<IN, OUT>(AZTypedRequest<IN, OUT> request)
        where IN : AZTypedRequest<IN, OUT> where OUT : AZTypedResponse
    {
        OUT? reply = null;
        request.Send(answer => reply = answer, null);
        for (int frame = 0; reply == null && frame < 600; frame++) World.Step();
        return reply?.GetType().Name;
    }
}
