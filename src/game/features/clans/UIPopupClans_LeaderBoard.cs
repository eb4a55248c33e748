using System.Collections;
using Engine;
using USER;
using static GameSparksClans;

namespace TOWN;

/// <summary>Who of the clan has done most: last week's leaders, and how this week stands.</summary>
public class UIPopupClans_LeaderBoard : UIPopupClans.MENU
{
    const float Admiration = 2;

    /// <summary>One card for each ranking, with its leader and its first three.</summary>
    public UIRepeater cards = null!;
    public CELEBRATE celebrate = new();

    readonly NextLook _others = new();

    static readonly LEADER_BOARD_RANK_TYPE[] Types = [LEADER_BOARD_RANK_TYPE.TOTAL, LEADER_BOARD_RANK_TYPE.MISSION, LEADER_BOARD_RANK_TYPE.HELP];

    UIWidgetHelper Widgets => Object.GetWidgetHelper();
    static LEADER_BOARD Board => Services.clans.leader_board;
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public override string TitleKey => "clans.leaders";

    /// <summary>Shows new leaders once.</summary>
    [Record]
    public class CELEBRATE
    {
        public SceneObject main = null!, end_button = null!;
        public UIRepeater list = null!;
    }

    public override void Open()
    {
        celebrate.main.Active = false;
        Widgets.SetText("txt_refresh", Figures.UpdatedEvery(1)).SetActive("txt_offline", false);
        base.Open();
        cards.Object.Active = false;
        if (!Board.IsOver)
        {
            _others.Hurry();
            Build();
            return;
        }
        _others.Note();
        Services.clans.LOAD_CLAN_LEADER_BOARD(Build, failed: () => Widgets.SetActive("txt_offline", true));
    }

    /// <summary>What is held shows meanwhile. The page may also be open when the week ends, and the clan asks for other things, too.</summary>
    protected override void Update()
    {
        if (!main.Active || !Board.IsOld || !_others.TakeTurn(Services.clans)) return;
        Services.clans.RENEW_CLAN_LEADER_BOARD(Build);
    }

    public override bool Esc()
    {
        if (!Services.clans.IsWait()) return false;
        if (!celebrate.main.Active) return true;
        OnCheckCelebrate();
        return false;
    }

    public override void UpdateProfile()
    {
        Build();
        if (celebrate.main.Active) celebrate.list.Show(Types, PaintLeader);
    }

    void Build()
    {
        if (!main.Active) return;
        cards.Object.Active = true;
        Widgets.SetActive("txt_offline", false);
        cards.Show(Types, Paint);
        if (!Board.is_new) return;
        StopRoutines();
        StartRoutine(Celebrate());
        Services.clans.CLAN_LEADER_RANKER_VIEW();
    }

    static void Paint(UIWidgetHelper card, LEADER_BOARD_RANK_TYPE type)
    {
        PaintLeader(card, type);
        var users = Board.FindList(type)?.users ?? [];
        var mine = users.Find(user => user.player_id == GameSparksHelpers.GetPlayerID());
        // This week's list is an hour old at most, but nobody goes by an old name.
        for (int place = 0; place < LeagueRules.OnPodium; place++)
        {
            var user = users.Find(user => user.rank == place + 1);
            PaintUser(card, $"wdg_place_{place}", user == null ? null : NameNow(user.player_id, user.name), user?.score);
        }
        PaintUser(card, "wdg_place_me", User.me.info.Name, mine?.score ?? 0);
        bool onPodium = mine?.rank <= LeagueRules.OnPodium;
        card.SetText("txt_my_rank", mine == null ? "-" : $"{mine.rank}").SetActive("txt_my_rank", !onPodium)
            .SetActive("img_my_rank", onPodium);
        if (onPodium) card.SetAtlasImage("img_my_rank", $"top_rank_{mine!.rank}");
    }

    static string NameNow(string player, string then) => Services.clans.clan_info.FindMember(player)?.name ?? then;

    static void PaintUser(UIWidgetHelper card, string key, string? name, int? score) => card.GetObject(key)!.GetWidgetHelper()
        .SetText("txt_user", name ?? "").SetText("txt_score", $"{score:N0}");

    static void PaintLeader(UIWidgetHelper card, LEADER_BOARD_RANK_TYPE type)
    {
        var activity = Tables.club_activity.Find(row => row.id == (int)type + 1);
        var leader = Board.rankers.Find(ranker => ranker.type == type);
        card.SetAtlasImage("img_mark", activity?.resource)
            .SetText("txt_mark", int.TryParse(activity?.string_id, out int text) ? Tables.language[text] : "")
            .SetActive("wdg_user", leader != null).SetActive("txt_empty", leader == null);
        if (leader == null) return;
        var grade = Services.clans.clan_info.GetGrade(leader.player_id);
        card.SetPhoto("tex_profile", new Info { player_id = leader.player_id, photo = leader.photo, photo_url = leader.photo_url })
            .SetText("txt_level", leader.level).SetText("txt_name", NameNow(leader.player_id, leader.name)).SetText("txt_leader_score", $"{leader.score:N0}")
            .SetActive("img_grade", grade != GRADE.NONE).SetAtlasImage("img_grade", $"icon_grade{Math.Max(1, (int)grade / 10)}")
            .SetText("txt_grade", Services.clans.GetGradeName(grade));
    }

    IEnumerator Celebrate()
    {
        celebrate.main.Active = true;
        celebrate.end_button.Active = false;
        celebrate.list.Show(Types, PaintLeader);
        yield return Admiration;
        celebrate.end_button.Active = true;
    }

    public void OnCheckCelebrate()
    {
        if (celebrate.end_button.Active) celebrate.main.Active = false;
    }
}
