using System.Collections;
using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>The mission board: a row for each open mission, which plays its dialogue and then shows it.</summary>
public class Mission : Component
{
    const float CameraSpeed = 20;

    [Record]
    public class LIST
    {
        const float EmptyFill = .28f, FillRange = .63f;

        public UIRepeater grid = null!;

        List<SceneObject> list = [];

        public SceneObject? GetItem(int id) => list.Find(row => row.Id() == id);

        public void Build()
        {
            Missions.list.Sort((a, b) => (b.GetData()?.type, a.id).CompareTo((a.GetData()?.type, b.id)));
            Refresh();
            grid.Rewind();
        }

        public void Refresh() => list = grid.Show(
            Missions.list.Where(item => !item.reward && item.GetData() is { type: not MissionData.TYPE.CHAPTER }),
            item => item.id, Fill);

        static void Fill(UIWidgetHelper row, USER.Mission.ITEM item)
        {
            var data = item.GetData()!;
            bool done = item.IsComplete(),
                daily = GameDatabase.Instance.mission_dailys.Exists(day => day.id == item.id);
            row.SetAtlasImage("img_cha", Portrait.IconOf(data.npc)).SetText("txt_name", data.title)
                .SetImageFill("img_progress", EmptyFill + FillRange * item.GetAchieve()).SetActive("img_clear", done)
                .SetActive("wdg_opening", !item.accept && !done)
                .SetActive("wdg_complete", done && item.id is >= 10001 and <= 10003).SetActive("txt_daily_time", daily);
            if (daily)
            {
                row.SetCountdown("txt_daily_time", Deadline.EndOfDay,
                    wording: left => Localization.Format("mission.less_than", StringUtility.toTimeSimple(left.Ticks)));
            }
        }
    }

    public LIST list = new();

    bool update = true;

    static USER.Mission Missions => User.me.mission;

    protected override void Start()
    {
        GameEvent.Receive(MISSION_UPDATE, MISSION_REWARD, MISSION_NEW, MISSION_REMOVE, LOAD_COMPLETE).Subscribe(e =>
        {
            update |= e.behaviour is MISSION_NEW or MISSION_REMOVE;
            Refresh();
        }).AddTo(this);
        // Beside the HUD's widget it would count everything a second time.
        GameEvent.Receive().Where(e => UIWidgetMission.Instance == null && !MissionHelper.IsMissionNews(e.behaviour))
            .Subscribe(CheckMission).AddTo(this);
        Refresh();
    }

    public void Refresh()
    {
        if (update) list.Build();
        else list.Refresh();
        update = false;
    }

    public bool LimitMap(MissionData.SUBJECT s) => MissionHelper.LimitMap(s);

    public void CheckMission(GameEvent e)
    {
        foreach (var item in Missions.list.ToArray())
            if (!item.reward && item.GetData() is { } data)
                MissionHelper.Count(item, data, e, subject => UIPanelNotification.Instance.Register(subject.title));
    }

    public void OnSelect(SceneObject btn) => OnSelectId(btn.Id());

    public void OnSelectId(int id)
    {
        if (Missions.Find(id) is not { } item || item.GetData() is not { } data) return;
        int script = item.accept ? 0 : item.IsComplete() && data.end_script > 0 ? data.end_script : data.@event;
        Missions.Accept(id, true);
        if (script < 1)
        {
            OnSelectMission(id);
            return;
        }
        var dialogue = UIPopupRoot.Activate<MissionScript>("event")!;
        dialogue.OnComplete(() => OnSelectMission(id));
        dialogue.CloseOtherPopup(true);
        dialogue.Open(script);
    }

    public void OnSelectMission(int id)
    {
        UIPopupRoot.Instance.Open("town_mission", id);
        list.Refresh();
    }

    public IEnumerator WaitForCameraMoveToBuilding(int id) => Approach(SceneTown.Instance.FindBuilding(id));
    public IEnumerator WaitForCameraMoveToBuildingIndex(long index) => Approach(SceneTown.Instance.FindBuilding(index));

    public IEnumerator WaitForCameraMoveTo(System.Numerics.Vector3 position, float speed) =>
        UIWidgetMission.Glide(position, speed, forced: true);

    IEnumerator Approach(BuildingBase? building)
    {
        if (building != null)
            yield return WaitForCameraMoveTo(building.Object.WorldPosition with { Y = 1 }, CameraSpeed);
    }
}
