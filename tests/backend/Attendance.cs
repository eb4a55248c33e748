using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Attendance : Host
{
    const int NewPlayers = 1, Daily = 4;

    readonly WirePlayer _mia;

    public Attendance()
    {
        Board("attendance_new", "10002,icon_coin,500", "10005,icon_clover,10");
        Board("attendance_daily", "10001,icon_cash,3");
        Write("tables/attendance_renew_rewards.tsv",
            "Int32\tString\nRank\tReward\n" + string.Concat(Enumerable.Range(1, 14).Select(day => $"1\t10002,{day},10001,1\n")));
        _mia = Player();
    }

    void Board(string name, params string[] days) =>
        Write($"tables/{name}.tsv", "Int32\tString\nID\tReward\n" + string.Concat(days.Select(day => $"1\t{day}\n")));

    int Check(int board) => (int)_mia.Ask("CHECK_ATTENDANCE", new { _auth_token = _mia.Id, _type = board })["return_code"]!;
    /// <summary>As the game does with a scroll.</summary>
    void MailFirstDay() => _mia.Ask("REWARD_ADD_TO_QUEUE_02", new { code = "attendance 4 1", rewards = new[] { new { itemID = 10001, value = 3 } } });
    void Receipt(string claim) => _mia.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = claim });

    JsonNode Loaded(int board) => _mia.Ask("LOAD_ATTENDANCE", new { _auth_token = _mia.Id })["data"]!["list"]!.AsArray()
        .First(info => (int)info!["type"]! == board)!;

    IEnumerable<string> Owed()
    {
        _mia.Part("USER_Info");
        return _mia.Mailbox().Select(mail => $"{mail!["value"]} of {mail["itemID"]}");
    }

    [Fact]
    public void A_day_counts_once_and_its_reward_stays_owed_until_it_is_saved()
    {
        Lead = TimeSpan.FromDays(2);            // the machine's date has been put back
        Assert.Equal(0, Check(NewPlayers));
        Assert.Equal(0, Check(NewPlayers));     // the first reply was lost
        Receipt("attendance 1 1");
        Assert.Equal(2, Check(NewPlayers));
        Assert.Equal((true, 1), ((bool)Loaded(NewPlayers)["check"]!, (int)Loaded(NewPlayers)["count"]!));
        Now = Now.AddHours(5);                  // 15:00 UTC
        Assert.False((bool)Loaded(NewPlayers)["check"]!);
        Assert.Equal(0, Check(NewPlayers));
        Assert.Equal(["10 of 10005"], Owed());

        // A reward that the game itself puts into the mailbox is not owed on top of that.
        Assert.Equal(0, Check(Daily));
        MailFirstDay();
        Assert.Equal(["10 of 10005", "3 of 10001"], Owed());
    }

    [Fact]
    public void The_first_week_ends_and_the_ten_days_begin_again()
    {
        for (int day = 0; day < 10; day++, Now = Now.AddDays(1))
        {
            Assert.Equal((day < 7 ? 0 : 1, 0), (Check(NewPlayers), Check(Daily)));
            if (day == 0) MailFirstDay();
        }
        Assert.Equal(0, (int)Loaded(Daily)["count"]!);
        Assert.Equal(0, Check(Daily));
        Assert.Equal(1, (int)Loaded(Daily)["count"]!);
        MailFirstDay();
        Assert.Equal(2, _mia.Mailbox().Count);
    }

    [Fact]
    public void Who_comes_back_after_weeks_gets_a_board_each_time()
    {
        const int Returned = 2;
        Board("attendance_return", "10002,icon_coin,900");
        Assert.Equal(-1, Check(Returned));
        foreach (int time in (int[])[1, 2])
        {
            Now = Now.AddDays(30);
            _mia.SignIn();
            Assert.Equal(0, Check(Returned));
            Assert.Equal(1, (int)Loaded(Returned)["count"]!);
        }
        Now = Now.AddDays(10);
        Assert.Equal(-1, Check(Returned));
    }

    [Fact]
    public void The_fortnight_cannot_be_claimed_twice_a_day()
    {
        object Claim(int index, long? time = null) =>
            new { data = new { type = "renew", data = new { index, time = time ?? Epoch, rank = 1, version = 2 } } };
        _mia.Ask("ATTENDANCE_UPDATE", Claim(1));
        _mia.Ask("ATTENDANCE_UPDATE", Claim(1));
        Receipt("renew 1");
        Assert.Equal("gone", _mia.Error("ATTENDANCE_UPDATE", Claim(2)));
        Now = Now.AddDays(1);
        Assert.Equal("gone", _mia.Error("ATTENDANCE_UPDATE", Claim(0)));            // the last day, and the best
        _mia.Ask("ATTENDANCE_UPDATE", Claim(0, time: 0));
        Assert.Equal("gone", _mia.Error("ATTENDANCE_UPDATE", Claim(2, Epoch + 2 * (long)TimeSpan.FromDays(1).TotalMilliseconds)));
        _mia.Ask("ATTENDANCE_UPDATE", Claim(2));
        Now = Now.AddDays(1);
        _mia.Ask("ATTENDANCE_UPDATE", Claim(3));
        Receipt("renew 3");                                                         // the reply of the day before was lost
        Assert.Equal(["2 of 10002", "1 of 10001"], Owed());
    }

    [Fact]
    public void Each_date_brings_one_gift_though_the_date_is_set_forth_and_back()
    {
        var first = Now;
        int taken = 0;
        foreach (var (day, isNew) in (IEnumerable<(int, bool)>)[(0, true), (40, true), (0, false), (40, false), (1, true), (400, true), (1, false), (2, true)])
        {
            Now = first.AddDays(day);
            Assert.Equal(isNew ? 0 : 2, Check(NewPlayers));
            var claim = new { data = new { type = "renew", data = new { index = taken + 1, time = Epoch, rank = 1, version = 2 } } };
            bool isOffered = (long?)_mia.Ask("LOAD_ATTENDANCE", new { _auth_token = _mia.Id })["renew"]?["time"] != Epoch;
            Assert.Equal(isNew, isOffered);
            if (!isNew)
            {
                Assert.Equal("gone", _mia.Error("ATTENDANCE_UPDATE", claim));
                continue;
            }
            _mia.Ask("ATTENDANCE_UPDATE", claim);
            taken++;
            Receipt($"attendance 1 {taken}");
            Receipt($"renew {taken}");
        }
    }
}
