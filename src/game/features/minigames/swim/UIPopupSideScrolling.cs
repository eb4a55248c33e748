using System.Numerics;
using Engine;
using MiniGame.SideScrolling;

namespace TOWN;

/// <summary>
/// The swim's missions, its display during a run, and the result. A run costs nothing and pays nothing.
/// </summary>
public class UIPopupSideScrolling : UIPopupBase
{
    const int Slots = 3;
    const float Noon = 12, Unseen = .001f, LowAir = .25f;

    public SceneObject main_ui_root = null!, game_ui_root = null!, result_popup = null!, pause_popup = null!;
    public Cheer cheer = null!;
    public int mission_count = 3;
    public float mission_complete_ani_time = .5f, mission_complete_ani_interval = .2f;
    public string label_point_format = "{0:0000000}", label_distance_format = "{0:000000} m";

    readonly List<Tweener> tweeners = [];
    SideScrollingGame game = null!;
    List<MISSION> mission_datas = [];
    MISSION?[] mission_selected = [];
    /// <summary>What the display shows; -1 before the first frame of a run.</summary>
    int point, distance;
    /// <summary>The town's hour before the run.</summary>
    float restore_day = -1;
    bool is_inited;

    UIWidgetHelper Result => result_popup.GetWidgetHelper();

    public void Open(int page) => Open();

    public void Open()
    {
        Init();
        OpenMainPopup();
        Begin();
    }

    void Init()
    {
        game = MinigameManager.Instance.Find<SideScrollingGame>("minigame_ted_swim")!.Init();
        StopAnimations();
        if (is_inited) return;
        is_inited = true;
        mission_datas = GameDatabase.Instance.minigame_sidescrolling_mission.ConvertAll(row => row.Copy());
        MakeNewMissionList();
        game.SetOnBegine(OnBegin);
        game.SetOnUpdate(OnUpdate);
        game.SetOnEnd(OnResult);
    }

    void MakeNewMissionList()
    {
        mission_datas.Shuffle();
        mission_selected = [.. Enumerable.Range(0, Slots).Select(slot => mission_datas.Get(slot)?.Copy())];
        foreach (var mission in mission_selected) mission?.Init();
    }

    static string NameOf(MISSION mission) => Localization.Get(mission.name);

    /// <summary>"3/12" on the way to a goal; "1, at most 2" where less is better.</summary>
    static string Progress(MISSION mission) => mission.@operator is MISSION_OPERATOR.LESS_THAN_OR_EQUAL or MISSION_OPERATOR.LESS_THAN
        ? Localization.Format("swim.at_most", mission.score, mission.goal) : Figures.Progress((long)mission.score, (long)mission.goal);

    void OpenMainPopup()
    {
        LeaveWater();
        main_ui_root.Active = true;
        for (int i = 0; i < mission_count; i++)
        {
            var mission = mission_selected.Get(i);
            string line = mission == null ? "NO_MISSION (0/0)" : $"{NameOf(mission)} ({Progress(mission)})";
            Widgets.SetText("txt_mission_", i, line).SetAtlasImage("img_mission_", i, mission?.resource);
        }
    }

    /// <summary>Gives the town back its picture and its hour.</summary>
    void LeaveWater()
    {
        StopAnimations();
        game_ui_root.Active = game.Object.Active = false;
        MinigameManager.Instance.ReactivateDisturbers();
        if (SceneTownTimeOfDay.Instance == null || SceneTownTimeOfDay.Instance.run) return;
        if (restore_day > 0) SceneTownTimeOfDay.value = restore_day;
        SceneTownTimeOfDay.Instance.run = true;
    }

    public void GameStart()
    {
        main_ui_root.Active = false;
        game_ui_root.Active = game.Object.Active = true;
        game.Begin(mission_selected);
        MinigameManager.Instance.DeactivateDisturbers();
        if (!SceneTownTimeOfDay.Instance.run) return;
        restore_day = SceneTownTimeOfDay.value;
        SceneTownTimeOfDay.Instance.run = false;
        SceneTownTimeOfDay.value = Noon;
    }

    public void Resetart()
    {
        MakeNewMissionList();
        GameStart();
    }

    public void GameEnd() => OpenMainPopup();

    public void OnPause()
    {
        if (game.data.end) return;
        game.OnPause();
        pause_popup.Active = true;
    }

    public void OnUnpause()
    {
        game.OnUnpause();
        pause_popup.Active = false;
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused && game_ui_root.ActiveInTree) OnPause();
    }

    public void OnClose() => Close();

    public void Close()
    {
        if (Object.Active) End(true);
    }

    public override void Esc()
    {
        if (!game_ui_root.Active) Close();
        else if (game.data.end) OpenMainPopup();
        else if (game.data.pause) OnUnpause();
        else OnPause();
    }

    public override void OnEnd() => base.Esc();

    // However the popup goes, also in the middle of a run.
    protected override void OnDisable()
    {
        if (game != null && MinigameManager.Instance != null) LeaveWater();
    }

    void OnBegin(GameData data)
    {
        StopAnimations();
        point = distance = -1;
        result_popup.Active = pause_popup.Active = false;
        for (int i = 0; i < Slots; i++)
        {
            var mission = data.missions.Get(i);
            Widgets.SetActive("wdg_task_", i, mission != null).SetActive("wdg_result_", i, mission != null);
            if (mission == null) continue;
            Widgets.SetText("txt_mission_ingame_", i, NameOf(mission)).SetAtlasImage("img_task_", i, mission.resource);
        }
        Widgets.SetActive("wdg_advice", true);
        SoundManager2.Instance.Play("water_1");
        OnUpdate(data);
    }

    void OnUpdate(GameData data)
    {
        float air = Math.Clamp(data.oxygen / data.oxygen_max, 0, 1);
        Widgets.SetImageFill("img_oxygen_progress", air).SetActive("img_low_air", air < LowAir && !data.end);
        if (data.is_clicked) Widgets.SetActive("wdg_advice", false);
        int swum = (int)MathF.Round(data.distance);
        if (distance != swum) Widgets.SetText("txt_distance", string.Format(label_distance_format, swum));
        if (point != data.point) Widgets.SetText("txt_score", string.Format(label_point_format, data.point));
        (distance, point) = (swum, data.point);
        for (int i = 0; i < data.missions.Count; i++)
            if (data.missions[i].isChanged) ShowProgress(i, data.missions[i]);
    }

    void ShowProgress(int slot, MISSION mission)
    {
        mission.isChanged = false;
        Widgets.SetText("txt_mission_current_", slot, Progress(mission))
            .SetActive("img_done_", slot, mission.isCompleted);
        if (mission.isCompleted) SoundManager2.Instance.Play("win_small");
    }

    void OnResult(GameData data)
    {
        result_popup.Active = true;
        SoundManager2.Instance.Play("swim_end");
        StopAnimations();
        int total = data.point;
        Result.SetText("txt_score", Figures.Number(total)).SetText("txt_distance", Figures.Metres(data.distance));
        foreach (var (i, mission) in data.missions.Index())
        {
            var stamp = Result.SetText("txt_mission_result_", i, $"{NameOf(mission)} ({Progress(mission)})")
                .SetText("txt_mission_score_", i, Figures.Gain(mission.reward))
                .SetTextAlpha("txt_mission_score_", i, mission.isCompleted ? 1 : .4f)
                .GetObject("img_mission_complete_", i)!;
            stamp.Scale = new(Unseen);
            if (mission.isCompleted)
                tweeners.Add(stamp.ScaleTo(1, mission_complete_ani_time).Eased(Ease.OutElastic)
                    .Delayed(mission_complete_ani_time * i + mission_complete_ani_interval * (i + 1))
                    .OnFinished(() => ShowTotal(total += mission.reward)));
        }
        MakeNewMissionList();
    }

    void ShowTotal(int total)
    {
        var score = Result.SetText("txt_score", Figures.Number(total)).GetObject("txt_score")!;
        score.KillTweens();
        score.Scale = new Vector3(1.5f, .5f, 1);
        score.ScaleTo(1, mission_complete_ani_interval).Eased(Ease.InOutBack);
        SoundManager2.Instance.Play("pickup_2");
        cheer.Play();
    }

    void StopAnimations()
    {
        tweeners.ForEach(tweener => tweener.Kill());
        tweeners.Clear();
    }
}
