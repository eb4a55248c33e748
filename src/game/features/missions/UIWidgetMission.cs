using Engine;
using QelJSON.Convert;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The missions on the HUD. It also counts their progress and leads the way to their subjects.</summary>
public partial class UIWidgetMission : Component
{
    public const string key = "AccentQuest";

    /// <summary>The mission in the main entry; -1 for none.</summary>
    public static int MAIN_MISSION_ID = -1;
    /// <summary>Missions that the quest board has yet to show as new.</summary>
    public static List<int> AccentQuest = [];

    public LIST list = new();

    readonly List<GameEvent.BEHAVIOUR> wait_update_behaviours = [];
    readonly List<int> wait_update_id = [];
    readonly Subject<bool> onListUpdate = new();
    int MISSION_DOWN_TO_1, MISSION_DO_NOT_INCLUDE_RANDOMTYPE;

    /// <summary>The mission whose ending has been told.</summary>
    static int _told;

    /// <summary>Equals null until the HUD has been shown for the first time.</summary>
    public static UIWidgetMission Instance { get; private set; } = null!;

    static USER.Mission Missions => User.me.mission;

    protected override void Awake()
    {
        Instance = this;
        AccentQuest = Preferences.Has(key) ? JsonConverter.ToObject<List<int>>(Preferences.Text(key)) ?? [] : [];
        MISSION_DOWN_TO_1 = TownState.Instance.GetHandle(TownStateID.MISSION_DOWN_TO_1);
        MISSION_DO_NOT_INCLUDE_RANDOMTYPE =
            TownState.Instance.GetHandle(TownStateID.MISSION_DO_NOT_INCLUDE_RANDOMTYPE);

        GameEvent.onPageCenterOpen.Subscribe(_ => list.Refresh()).AddTo(this);
        onListUpdate.DebounceFrame(1).Subscribe(_ => UpdateWaiting()).AddTo(this);
        Broker.Receive<UIPopupStoryMissions.MISSION_LIST>().Subscribe(request => request.list = list.list).AddTo(this);
        MissionHelper.EventsOf(GameDatabase.Instance.missions.SelectMany(mission => mission.subjects),
            MISSION_UPDATE, MISSION_REWARD, MISSION_NEW, MISSION_REMOVE, BINGO_MISSION_UPDATE).Subscribe(Hear)
                .AddTo(this);
        Shortcuts();
        GameEvent.Receive(RANK_UP, CHAPTER_NEXT, CHANGE_LANGUAGE).Subscribe(_ => Wait(NONE)).AddTo(this);

        // The HUD first opens when the first town has been announced already.
        if (SceneTown.done && SceneTown.owner) MeasureAll();
        Wait(NONE);
        CheckState();
    }

    protected override void OnDestroy() => MAIN_MISSION_ID = -1;

    void Hear(GameEvent e)
    {
        if (e.behaviour == LOAD_COMPLETE && SceneTown.owner) MeasureAll();
        if (e.behaviour == MISSION_NEW) AccentQuest.Add(e.id);
        if (e.behaviour is MISSION_UPDATE or MISSION_REWARD or MISSION_NEW or MISSION_REMOVE or LOAD_COMPLETE)
            Wait(NONE);
        if (!MissionHelper.IsMissionNews(e.behaviour)) CheckMission(e);
        if (e.behaviour != BINGO_MISSION_UPDATE || wait_update_id.Contains(BuildingWorkDaily.MissionId)) return;
        wait_update_id.Add(BuildingWorkDaily.MissionId);
        ListUpdate();
    }

    /// <summary>The entries that count this kind are painted once the burst is over; for NONE the whole list.</summary>
    void Wait(GameEvent.BEHAVIOUR kind)
    {
        if (wait_update_behaviours.Contains(kind)) return;
        wait_update_behaviours.Add(kind);
        ListUpdate();
    }

    public void ListUpdate() => onListUpdate.OnNext(true);
    public void SelectUpdate(int id) => list.SelectUpdate(id);
    public static void SaveAccentQuest() => Preferences.Set(key, JsonConverter.ToJSON(AccentQuest));

    void UpdateWaiting()
    {
        foreach (var kind in wait_update_behaviours) list.Build(kind, GetMissionRank);
        foreach (int id in wait_update_id) list.SelectUpdate(id);
        list.Sort();
        wait_update_behaviours.Clear();
        wait_update_id.Clear();
        CheckState();
    }

    void CheckState()
    {
        int accepted = 0;
        bool chapter = false;
        foreach (var item in Missions.list)
        {
            if (item.reward || !item.accept) continue;
            accepted++;
            chapter = item.GetData()?.type == MissionData.TYPE.CHAPTER;
            if (chapter) break;
        }
        TownState.Instance.SetValue(MISSION_DOWN_TO_1, accepted < 2);
        TownState.Instance.SetValue(MISSION_DO_NOT_INCLUDE_RANDOMTYPE, !chapter);
    }

    public void OnLater()
    {
        if (Chapter.WaitsFor().Map is { } map) Maps.AskToGo(map);
        else UIToast.Message(Localization.Get("mission.later_how"));
    }

    /// <summary>A tap on an entry. An ending of several lines is told first, once: the popup has room for one.</summary>
    public static void OnSelect(int id)
    {
        var mission = User.current.own && _told != id && Missions.Find(id) is { } given && given.IsComplete() ? given.GetData() : null;
        if (MissionScript.Find(mission?.end_script ?? 0) is not { list.Count: > 1 } ending)
        {
            OnQuest(id);
            return;
        }
        _told = id;
        var dialogue = UIPopupRoot.Activate<MissionScript>("event")!;
        dialogue.OnComplete(() => OnQuest(id));
        dialogue.Open(ending.id);
    }

    /// <summary>Accepts a mission and opens the popup of its family.</summary>
    public static void OnQuest(int id)
    {
        if (!User.current.own) return;
        if (Missions.Find(id) == null)
        {
            UIToast.Message(Localization.Get("878 You do not have this mission."));
            return;
        }
        Missions.Accept(id, true);
        if (Instance != null) Instance.SelectUpdate(id);
        switch (MissionHelper.Family(id))
        {
            case MissionHelper.ClanFamily:
                if (UIPopupRoot.Instance.Open("town_club_mission") is { } tasks) tasks.Send("AutoTaskingSelect");
                break;
            case MissionHelper.BingoFamily:
                if (SceneTown.Instance.FindBuildingWorkDaily() is { } board) board.OpenPopup();
                else UIToast.Message(Localization.Get("1527 On Sunmere"));
                break;
            default:
                UIPopupRoot.Instance.Open(UIPopupStoryMissions.Popup, id);
                break;
        }
    }
}
