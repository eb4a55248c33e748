using Engine;

namespace Sunmere;

static class KitSamples
{
    const int Gold = (int)KZMType.Gold, Cash = (int)KZMType.BlueStone, MapPiece = 40101;

    static UIWidgetHelper Widgets => UIPopupRoot.Instance.Find("kit_sampler")!.GetWidgetHelper();

    [Sample("kit_sampler")]
    static void Sampler()
    {
        UIPopupRoot.Instance.Open("kit_sampler");
        var tabs = Widgets.Get<UITabs>("wdg_tabs");
        tabs.SetMark(1, true);
        tabs.SetLock(2, Localization.Format("220", 12).Trim());
        tabs.Select(0);
        ListPlayers();

        var length = TimeSpan.FromMinutes(5);
        Widgets.SetRewards("wdg_rewards", [new(Gold, 1500), new(Cash, 5), new(MapPiece, 3)])
            .SetCountdown("slider_time", Deadline.DeviceTicks(TimeControl.Instance.AddMinute(2), length));
        Widgets.Get<UIModelView>("tex_model").Show("lobby");
        ShowTrack([new(10, new(Gold, 200), true), new(30, new(MapPiece, 2), false), new(100, new(Cash, 5), false)]);
    }

    [Sample("kit_sampler:heights")]
    static void Heights()
    {
        Sampler();
        Widgets.Get<UITabs>("wdg_tabs").Select(1);
        var grid = Widgets.Get<ReuseGrid>("grid_letters");
        var list = new TypedList<int>(grid, (row, number) => row.SetText("txt_line", number))
        {
            Height = number => 60 + number % 3 * 30,
        };
        list.Show(Enumerable.Range(0, 30));
    }

    [Sample("kit_sampler:question")]
    static void Question()
    {
        Sampler();
        Widgets.SetActive("wdg_question", true).SetItem("wdg_asked", MapPiece, 3);
    }

    static void ListPlayers()
    {
        var players = new TypedList<PlayerCard>(Widgets.Get<ReuseGrid>("grid_players"), (row, player) =>
            row.SetPlayer("wdg_player", player).SetPrice("btn_buy", Gold, (player.Level - 3) * 50))
        {
            Order = all => all.OrderByDescending(player => player.Level),
            SearchText = player => player.Name,
        };
        players.Show([new("Otto", 3, 0, ""), new("Mia", 42, 1001, "", 7, [1, 1, 1, 0]), new("Leo", 17, 1002, "", 2)]);
        var search = Widgets.GetObject("wdg_side")!.GetBelow<InputField>()!;
        search.Change.Set(() => players.Search(search.Text));
    }

    static void ShowTrack(RewardStep[] steps) => Widgets.Get<UIRewardTrack>("wdg_track").Show(steps, 65, index =>
    {
        steps[index] = steps[index] with { Taken = true };
        ShowTrack(steps);
    });
}
