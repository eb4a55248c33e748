using System.Text.Json;
using System.Text.Json.Nodes;
using Common;
using static AttendanceAnswer;
using static Backend.Records;

namespace Backend;

/// <summary>
/// The attendance boards. A day counts once, and its reward stays owed until the game has saved it: a player whose reply was lost may
/// ask again, or finds the reward in the mailbox.
/// </summary>
static class Attendance
{
    const string Kind = "attendance", Checks = "checks", Renewed = "renew", Earlier = "earlier", Anniversary = "anniversary_3rd";
    const int Unavailable = -1;
    const int NewPlayers = 1, Returned = 2, Launch = 3, Daily = 4, MostKinds = 100;
    const long ReturnBoard = AttendanceRules.DaysOfReturn * Calendar.Day;
    const long HalfAYear = 26 * Calendar.Week;

    /// <summary>The boards that a player checks into one day after another, and their days.</summary>
    static readonly Dictionary<int, int> Boards = new() { [NewPlayers] = 7, [Returned] = 7, [Launch] = 3, [Daily] = AttendanceRules.DaysOfDailyBoard };

    sealed record RenewedBoard(int index, long time, int rank, int version);
    sealed record AnniversaryBoard(long time, bool check, int count);

    /// <summary>When a board's days were checked.</summary>
    static IEnumerable<long> Checked(JsonNode? board) => board == null ? [] : Periods.Read(board[Earlier]).Append(Value<long>(board["time"]));

    static bool IsCheckedToday(Call call, JsonNode? board) =>
        Checked(board).Any(time => Calendar.GameDay(time) == Calendar.GameDay(call.Date));
    static bool IsCheckedThisUtcDay(Call call, JsonNode? board) => Checked(board).Any(time => time / Calendar.Day == call.Date / Calendar.Day);

    static JsonObject After(JsonNode? before, JsonObject board)
    {
        board[Earlier] = Periods.Write(Checked(before));
        return board;
    }

    /// <summary>The daily board begins again on the day after its last, that of returning players whenever they return.</summary>
    static int CountOf(Call call, string type, JsonNode board)
    {
        int count = Value<int>(board["count"]);
        bool isOver = type == $"{Daily}" ? count >= Boards[Daily] && !IsCheckedToday(call, board)
            : type == $"{Returned}" && Value<long>(board["time"]) < Accounts.ReturnOf(call);
        return isOver ? 0 : count;
    }

    [Event("LOAD_ATTENDANCE")]
    static object Load(Call call)
    {
        var held = call.Doc(Kind) ?? [];
        return new
        {
            data = new
            {
                list = (held[Checks]?.AsObject() ?? []).Select(board => new
                {
                    type = int.Parse(board.Key),
                    check = IsCheckedToday(call, board.Value!),
                    count = CountOf(call, board.Key, board.Value!),
                }),
            },
            renew = Told(call, held[Renewed]),
            anniversary_3rd = Told(call, OfThisYear(call, held[Anniversary])),
        };
    }

    /// <summary>The game takes a board as checked today when its time is of today.</summary>
    static JsonNode? Told(Call call, JsonNode? board)
    {
        if (board == null) return null;
        var told = board.DeepClone().AsObject();
        told.Remove(Earlier);
        if (IsCheckedThisUtcDay(call, board)) told["time"] = call.Date;
        return told;
    }

    /// <summary>The anniversary's board of an earlier year is over.</summary>
    static JsonNode? OfThisYear(Call call, JsonNode? board) => call.Date - Value<long>(board?["time"]) < HalfAYear ? board : null;

    [Event("CHECK_ATTENDANCE")]
    static object Check(Call call, int _type)
    {
        bool isOpen = _type != Returned || call.Date - Accounts.ReturnOf(call) < ReturnBoard;
        if (!Boards.TryGetValue(_type, out int days) || !isOpen) return new { return_code = Unavailable };
        var held = call.Doc(Kind)?[Checks]?[$"{_type}"];
        int count = held == null ? 0 : CountOf(call, $"{_type}", held);
        if (held != null && IsCheckedToday(call, held))
            return new { return_code = Claims.IsOwed(call, ClaimOf($"attendance {_type}", count)) ? Accepted : CheckedToday };
        if (count >= days) return new { return_code = BoardFinished };
        Count(call, _type, count + 1);
        if (RewardsOf(call, _type).ElementAtOrDefault(count) is { } reward)
            Claims.Owe(call, ClaimOf($"attendance {_type}", count + 1), new(reward.id, reward.count));
        return new { return_code = Accepted };
    }

    /// <summary>Each day is owed by itself, so that the receipt of one never settles another whose reply was lost.</summary>
    static string ClaimOf(string board, int day) => $"{board} {day}";

    /// <summary>The player has seen today's notice of this kind. There is nothing to win.</summary>
    [Event("CHECK_ATTENDANCE2")]
    static void Seen(Call call, int _type)
    {
        Refused.Unless(_type is > 0 and < MostKinds && !Boards.ContainsKey(_type));
        Count(call, _type, Value<int>(call.Doc(Kind)?[Checks]?[$"{_type}"]?["count"]) + 1);
    }

    static void Count(Call call, int type, int count) => call.Change(Kind, held =>
    {
        held[Checks] ??= new JsonObject();
        held[Checks]![$"{type}"] = After(held[Checks]![$"{type}"], new() { ["time"] = call.Date, ["count"] = count });
    });

    /// <summary>The game moves these two boards on by itself, and sends them whole. They move by one day, and once a day.</summary>
    [Event("ATTENDANCE_UPDATE")]
    static void Update(Call call, Change data)
    {
        if (data.type == Renewed) Renew(call, Read<RenewedBoard>(data.data));
        else if (data.type == Anniversary) Celebrate(call, Read<AnniversaryBoard>(data.data));
        else throw new Refused(Refused.Malformed);
    }

    sealed record Change(string type, JsonObject data);

    static void Renew(Call call, RenewedBoard board)
    {
        Refused.Unless(board.rank >= 0);
        int before = Value<int>(call.Doc(Kind)?[Renewed]?["index"]);
        if (!IsNewDay(call, Renewed, board.time, board.index, before, (before + 1) % RenewedDay.DaysOfBoard)) return;
        var rows = call.Server.Content.Table<RenewedDay>("attendance_renew_rewards");
        int rank = rows.Where(row => row.rank <= board.rank).Select(row => row.rank).DefaultIfEmpty().Max();
        int day = (board.index + RenewedDay.DaysOfBoard - 1) % RenewedDay.DaysOfBoard;
        var rewards = rows.Where(row => row.rank == rank).ElementAtOrDefault(day)?.Items ?? [];
        Keep(call, Renewed, new() { ["index"] = board.index, ["time"] = board.time, ["rank"] = board.rank, ["version"] = board.version },
            board.index, rewards);
    }

    static void Celebrate(Call call, AnniversaryBoard board)
    {
        Refused.Unless(board.count <= AttendanceRules.DaysOfAnniversary);
        int before = Value<int>(OfThisYear(call, call.Doc(Kind)?[Anniversary])?["count"]);
        if (!IsNewDay(call, Anniversary, board.time, board.count, before, before + 1)) return;
        var rewards = Rewards(call, "attendance_anniversary").Skip(board.count - 1).Take(1);
        if (board.count == AttendanceRules.DaysOfAnniversary) rewards = rewards.Append(new(KZMType.BlueStone, AttendanceRules.LastAnniversaryCash));
        Keep(call, Anniversary, new() { ["time"] = board.time, ["check"] = board.check, ["count"] = board.count }, board.count, rewards);
    }

    /// <returns>False for a board that is sent as it stands, and when a day is asked for again because its first reply was lost.</returns>
    static bool IsNewDay(Call call, string kind, long time, int day, int before, int next)
    {
        if (time == 0) return false;
        if (IsCheckedThisUtcDay(call, call.Doc(Kind)?[kind]))
        {
            Refused.Unless(day == before && Claims.IsOwed(call, ClaimOf(kind, day)), Refused.Gone);
            return false;
        }
        Refused.Unless(day == next && time / Calendar.Day == call.Date / Calendar.Day, Refused.Gone);
        return true;
    }

    static void Keep(Call call, string kind, JsonObject board, int day, IEnumerable<Item> rewards)
    {
        call.Change(Kind, held => held[kind] = After(held[kind], board));
        foreach (var reward in rewards) Claims.Owe(call, ClaimOf(kind, day), new(reward.id, reward.count));
    }

    static IEnumerable<Item> RewardsOf(Call call, int type) => type switch
    {
        NewPlayers => Rewards(call, "attendance_new"),
        Returned => Rewards(call, "attendance_return"),
        Daily => Rewards(call, "attendance_daily"),
        _ => call.Server.Content.TableRecord("attendance_launch")["list"]![0]!["rewards"].Deserialize<Item[]>(Wire.Options)!,
    };

    static IEnumerable<Item> Rewards(Call call, string table) =>
        call.Server.Content.Table<AttendanceDay>(table).Select(day => day.Item);
    static T Read<T>(JsonObject data) => data.Deserialize<T>(Wire.Options)!;
}

/// <summary>One day of a board.</summary>
[Table("ID", Every = true)]
sealed class AttendanceDay
{
    [Column("ID")] public int id = 0;
    [Column("Reward")] public string reward = "";

    /// <summary>Written "id,picture,count".</summary>
    public Item Item => field ??= reward.Split(',') is [var what, _, var count] ? new(int.Parse(what), int.Parse(count)) : new();
}

/// <summary>One day of the renewed board at a player level.</summary>
[Table("Rank", Every = true)]
sealed class RenewedDay
{
    public const int DaysOfBoard = AttendanceRules.DaysOfBoard;

    [Column("Rank")] public int rank = 0;
    [Column("Reward")] public string reward = "";

    /// <summary>Written "id,count,id,count".</summary>
    public IEnumerable<Item> Items =>
        reward.Split(',').Select(int.Parse).Chunk(2).Select(pair => new Item(pair[0], pair[1]));
}
