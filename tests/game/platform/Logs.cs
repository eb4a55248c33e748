using AzureClient;
using Engine;
using LogEventSystem;

namespace Game.Tests;

/// <summary>From the front through the sinks into the journal and to the back end.</summary>
public sealed class Logs : OnlineFixture
{
    readonly List<List<AZData>> _batches = [];

    public Logs()
    {
        var sinks = new SceneObject("analytics");
        foreach (var sink in (Component[])[new AnalyticsJournal(), new FirebaseManager(), new FirebaseLogEvent(),
            new AdjustLogEvent(), new GamesparksLogEvent(), new StackLogEvent()]) sinks.Add(sink);
        Line = (key, body) =>
        {
            if (key == "LOG_SEND") _batches.Add(AZObject.FromJson(body)!.GetGSDataList("list")!);
            return Deliver(key, body);
        };
        Frames(1);
        Until(() => SyncTimeControl.Instance.IsConnected);
    }

    static List<AZObject> Journal => [.. AnalyticsJournal.Instance.Lines.Select(line => AZObject.FromJson(line)!)];
    static string Names(string kind) => string.Join(' ', Journal.Select(line => line.GetString(kind)).OfType<string>());

    static string LastDetails =>
        Journal.Last(line => line.ContainsKey("event")).GetObject("details")!.JSON.Replace('"', '\'');

    [Fact]
    public void A_log_item_keeps_first_values_and_the_true_level_and_starts_afresh()
    {
        List<string> heard = [];
        LogEvent.Subscribe(item => heard.Add(AZJson.To(item.values).Replace('"', '\'')), new SceneObject("listener"));
        LogEvent.GetCachedLogItem("A").AddID(1).AddID(2).Add("rank", 99).Add("id", "x", 0)
            .Add("goods", ["ab", null, "cd", "e", "skip"], text => text.Length, text => text, text => text == "skip")
                .Send();
        LogEvent.GetCachedLogItem("B").Add("reward", 7, 1).Add("reward", 7, 2).Add("reward", 8, 3).Send();
        LogEvent.Send("RankUp", "rank", 99);
        Assert.StartsWith("{'id':1,'rank':2,'goods':{'2':'ab','1':'e'},'playTime'", heard[0]);
        Assert.StartsWith("{'reward':{'7':1,'8':3},'playTime'", heard[1]);
        Assert.Equal(("level_reached", "{'level':2}"), (Names("event"), LastDetails));
        Assert.Equal("A B RankUp", Names("milestone"));
    }

    [Theory]
    [InlineData(9, 0, "kpi_rank_up_9", "ky9wfu")]
    [InlineData(10, 71, "kpi_rank_up_10_in_2days kpi_rank_up_10", "px2gvs")]
    [InlineData(10, 72, "kpi_rank_up_10", "")]
    public void Only_an_action_with_a_code_is_a_milestone(int level, int hoursOld, string events, string milestones)
    {
        Me.info.create_time = TimeControl.GetUtcNow() - hoursOld * 3600;
        LogEventHelper.KPI_Rankup(level);
        Assert.Equal((events, milestones), (Names("event"), Names("milestone")));
    }

    [Fact]
    public void An_event_names_its_parameters_with_the_numbers_first()
    {
        LogEventHelper.StorageFull("p", 8, 3);
        Assert.Equal("{'player_rank':8,'player_barn_rank':3,'player_id':'p'}", LastDetails);
    }

    [Fact]
    public void Game_logs_leave_together_after_a_quiet_second()
    {
        for (int i = 0; i < 3; i++)
        {
            LogEvent.GetGameLogItem().AddString("count", "lost").AddNumber("count", i).Send(immediate: true);
            Frames(50);
        }
        Assert.Empty(_batches);
        Frames(60);
        Assert.Equal([0, 1, 2], Assert.Single(_batches).Select(log => log.GetInt("count")!.Value));
        Assert.All(_batches[0], log => Assert.True(log.GetString("id") == "" && log.GetNumber("ts") > 0));
    }

    [Theory]
    [InlineData("CASH_USE", 50, true, false)]
    [InlineData("CASH_USE", 49, true, true)]
    [InlineData("CASH_OBTAIN", 50, true, true)]
    [InlineData("CASH_USE", 50, false, true)]
    public void Cash_that_no_log_accounts_for_is_logged_as_unknown(string type, int count, bool immediate, bool unknown)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: 50);
        LogEvent.GetGameLogItem().AddString("type", type).AddNumber("count", count).Send(immediate);
        Frames(300);
        var logged = _batches.SelectMany(batch => batch).Where(log => log.GetString("event") == "Unknown");
        Assert.Equal(unknown ? ["CASH_USE 50"] : [],
            logged.Select(log => $"{log.GetString("type")} {log.GetInt("count")}"));
        Assert.Equal(immediate ? 0 : 1, StackLogEvent.stack.Count);
    }

    [Fact]
    public void The_purse_is_summed_up_once_a_day()
    {
        foreach (int hours in (int[])[0, 1, 24])
        {
            SyncTimeControl.Instance.SetTime(SyncTimeControl.Instance.AddEpochMinute(hours * 60));
            GameEvent.onLoadComplete.OnNext(0);
        }
        Assert.Equal("BackupUserData BackupUserData", Names("event"));
    }

    [Fact]
    public void The_file_keeps_the_newest_lines_and_no_secret()
    {
        for (int i = 0; i <= AnalyticsJournal.MostLines; i++)
            AnalyticsEvent.SendCustomEvent($"e{i}",
                new() { ["receip"] = "s3cret", ["accessToken"] = "s3cret", ["n"] = i });
        World.Quit();
        string file = System.Text.Encoding.UTF8.GetString(Storage.Load(AnalyticsJournal.FileName)!);
        Assert.Equal(AnalyticsJournal.MostLines, file.Count('\n'));
        Assert.Contains("\"n\":1}", file.Split('\n')[0]);
        Assert.DoesNotContain("s3cret", file);
    }

    [Fact]
    public void The_tally_adds_up_the_counts_of_its_own_kinds()
    {
        foreach (int count in (int[])[1, 1, 5]) GameEvent.Publish(GameEvent.BEHAVIOUR.MINE_BLOCK_BREAK, count: count);
        Assert.Equal([7, 0, 0], Services.game_events.data_list.Select(data => data.count));
        Assert.Null(Services.game_events.FindData(GameEvent.BEHAVIOUR.CASH_USE));
    }

    [Fact]
    public void Signing_in_registers_once_and_refuses_a_wrong_password()
    {
        var manager = FirebaseManager.Instance;
        List<bool> outcomes = [];
        R3.ObservableSubscribeExtensions.Subscribe(manager.firebaseAuthComplete, outcomes.Add);
        manager.FirebaseID = "p1";
        manager.GamesparkLoginComplete();
        Frames(2);
        manager.ExecuteFirebaseAuthWithEmailAndPassword(manager.FirebaseID, "guess", isRegister: true);
        Frames(2);
        manager.GamesparkLoginComplete();
        Frames(2);
        Assert.Equal([true, false, true], outcomes);
        Assert.Equal(manager.FirebaseID, manager.user!.Email);
    }
}
