using System.Text.Json;
using System.Text.Json.Nodes;
using Backend;
using Engine;

namespace Sunmere;

static partial class BackendBench
{
    /// <summary>Spoilt and hostile requests over the socket. Each must be refused, and afterwards everything must be as it was.</summary>
    static void Attacks(string database, int count)
    {
        int faults = 0, accepted = 0;
        using var server = new Server(database, Resources.Root) { Report = _ => Interlocked.Increment(ref faults) };
        using var listener = new Listener(server);
        using var client = new HttpClient();
        var post = WirePlayer.Over(client, listener.Address, listener.Key);
        var attacker = new Attacker(new WirePlayer("victim", post).SignIn(), new WirePlayer("stranger", post).SignIn());
        var before = server.Fingerprint();
        for (int i = 0; i < count; i++)
        {
            var (eventKey, body) = attacker.Next();
            try { accepted += post(eventKey, body).Contains("\"error\":") ? 0 : 1; }
            catch (HttpRequestException) when (body.Length > Attacker.Huge) { }
        }
        Bench.Report("backend.hostile", count, "requests");
        Bench.Report("backend.hostile.accepted", accepted, "requests", atMost: 0);
        Bench.Report("backend.hostile.faults", faults, "requests", atMost: 0);
        Bench.Report("backend.hostile.changed", server.Fingerprint() == before ? 0 : 1, "databases", atMost: 0);
        attacker.Victim.Save(Harvest(0));
    }

    sealed class Attacker
    {
        public const int Huge = 4 << 20;

        static readonly string[] Kinds = ["7", "\"seven\"", "true", "[[7]]", "{\"7\":[]}", "1e999", "null"];

        readonly Random _chance = new(1);
        readonly WirePlayer _stranger;
        /// <summary>Each would change something, and needs every one of its attributes.</summary>
        readonly (string Key, object Attributes)[] _sound;
        readonly (string Key, object Attributes)[] _trespasses;
        readonly (string, string)[] _done;

        public Attacker(WirePlayer victim, WirePlayer stranger)
        {
            (Victim, _stranger) = (victim, stranger);
            victim.SendMail(1);
            victim.SendMail(2);
            var mails = victim.Mailbox().Select(mail => (string)mail!["rewardID"]!).ToArray();
            _done = [.. Sound(1, mails[0]).Select(request => (request.Key, victim.Body(request.Key, request.Attributes)))];
            if (_done.Any(request => victim.Reply(request.Item1, request.Item2)["error"] != null)) throw new Refusal("A sound request was refused.");
            var book = BookWithALine(victim);
            _sound = [.. Sound(2, mails[1]), .. SocialRequests(victim, stranger), .. VisitRequests(victim, stranger, book)];
            _trespasses =
            [
                ("REWARD_REMOVE_FROM_QUEUE", new { playerID = victim.Id, rewardID = mails }),
                ("REWARD_REMOVE_FROM_QUEUE", new { rewardID = new[] { "0' OR '1'='1" } }),
                ("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { new { itemID = 10002, value = 1, playerID = victim.Id } } }),
                ("REMOVE_USER", new { _auth_token = victim.Id }),
                ("ACCOUNT_DELETE", new { playerID = victim.Id }),
                .. SocialTrespasses(victim, stranger),
                .. VisitTrespasses(victim, stranger, book),
            ];
        }

        public WirePlayer Victim { get; }

        static (string Key, object Attributes)[] Sound(int n, string mail) =>
        [
            ("USER_SET", WirePlayer.Batch(Harvest(n))),
            ("USER_CHANGE_NAME", new { name = $"Mia {n}" }),
            ("REWARD_ADD_TO_QUEUE_02", new { rewards = new[] { new { itemID = 10001, value = n } } }),
            ("REWARD_REMOVE_FROM_QUEUE", new { rewardID = new[] { mail } }),
            ("TOWN_RANKING_UPDATE", new { map_id = 0, score = n }),
            ("AUTHENTIC_UPDATE", new { externalIDs = new { PF = $"account {n}" } }),
            ("BUILDING_SHARD", new { @operator = "changeCountList", data = new Dictionary<int, int> { [84105] = n } }),
        ];

        public (string, string) Next()
        {
            var (key, attributes) = Any(_sound);
            var body = Victim.Body(key, attributes);
            if (_chance.Next(2000) == 0) return (key, body.Insert(1, $"\"filler\":\"{new string('x', Huge)}\","));
            return _chance.Next(8) switch
            {
                0 => (key, body[.._chance.Next(body.Length)]),
                1 => (key, body.Insert(1, $"\"deep\":{Nested(_chance.Next(64, 3000))},")),
                2 => (key, Victim.Body(key, Mistyped(attributes))),
                3 => (key, body.Replace(Victim.Token!, Any(["", "0", Victim.Id, Victim.Secret, Victim.Token![1..]]))),
                4 => Trespass(),
                5 => Any(_done),
                6 => (key + "_", body.Replace(key, key + "_")),
                _ => (key, string.Concat(_chance.GetItems<char>("{}[]\",:\\ud80 NaN1e-\0é", _chance.Next(200)))),
            };
        }

        (string, string) Trespass()
        {
            var (key, attributes) = Any(_trespasses);
            return (key, _stranger.Body(key, attributes));
        }

        string Mistyped(object attributes)
        {
            var members = JsonSerializer.SerializeToNode(attributes)!.AsObject();
            var (name, value) = members.GetAt(_chance.Next(members.Count));
            string other;
            do other = Any(Kinds);
            while (other[0] is '7' or '"' && JsonNode.Parse(other)!.GetValueKind() == value!.GetValueKind());
            members[name] = JsonNode.Parse(other);
            return members.ToJsonString();
        }

        static string Nested(int depth) => new string('[', depth) + new string(']', depth);
        T Any<T>(T[] choices) => choices[_chance.Next(choices.Length)];
    }
}
