using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The day's four gifts for minutes played.</summary>
public class UIPopupPlayTimeReward : UIPopup
{
    [Record]
    public class TIME
    {
        public SceneObject next_main = null!;
        public Label next_label = null!;

        public void Update()
        {
            var next = Steps.Find(step => step.time > Played);
            next_main.Active = next != null;
            next_label.Text = $"{next?.time - Played}";
        }
    }

    [Record]
    public class REWARD
    {
        /// <summary>A cell for each step, its name ending in the step's place from 0.</summary>
        public SceneObject[] list = [];

        public void Build()
        {
            foreach (var (cell, step) in list.Zip(Steps))
            {
                cell.GetWidgetHelper().SetText("txt_name", AssetHelper.GetName(step.reward_id))
                    .SetAtlasImage("img_icon", AssetHelper.GetResource(step.reward_id))
                    .SetText("txt_count", Figures.Number(step.reward_count))
                    .SetText("txt_time", Localization.Format("play_time.minutes", step.time));
            }
        }

        public void Update()
        {
            for (int place = 0; place < Steps.Count; place++)
            {
                bool taken = IsTaken(place), reached = IsReached(place);
                list[place].GetWidgetHelper().SetImageVisible("img_rewardable", taken || reached)
                    .SetActive("img_button", reached && !taken).SetImageVisible("img_clear", taken);
            }
        }
    }

    public TIME time = new();
    public REWARD reward = new();

    static List<PlayTimeRewardData> Steps => TownGlobalSetting.Instance.play_time_reward_test.list;
    static long Played => User.me.play_time.value - User.me.play_time_reward.start;
    static bool IsTaken(int place) => User.me.play_time_reward.reward.Get(place) == 1;
    static bool IsReached(int place) => Played >= Steps[place].time;

    public static bool HasReward => Enumerable.Range(0, Steps.Count).Any(place => IsReached(place) && !IsTaken(place));

    protected override void Awake() => GameEvent
        .Receive(GameEvent.BEHAVIOUR.PLAY_TIME_UPDATE).Select(_ => 0).Merge(DayCount.onTurn)
        .Where(_ => Running).Subscribe(_ => Paint()).AddTo(this);

    public override void Open()
    {
        reward.Build();
        Paint();
        Begin();
    }

    void Paint()
    {
        PlayTimeReward.Setting();
        Widgets.SetCountdown("txt_end", Deadline.EndOfDay);
        time.Update();
        reward.Update();
    }

    public void OnReward(SceneObject cell)
    {
        int place = Array.IndexOf(reward.list, cell);
        if (Steps.Get(place) is not { } step || IsTaken(place) || !IsReached(place)) return;
        User.me.play_time_reward.SetReward(place);
        int id = AssetHelper.SelectID(UserHelper.GetRank(), step.reward_id);
        if (step.reward_id.Is(KZMType.Gacha))
        {
            GameEvent.Obtain(id, step.reward_count);
            UIPopupReward.Popup().SetBox(step.reward_id).Add(id, step.reward_count)
                .Open(true);
        }
        else MissionRewards.Pay([new(id, step.reward_count, 0)], cell);
        reward.Update();
        GameEvent.Publish(GameEvent.BEHAVIOUR.PLAY_TIME_GET_REWARD, step.reward_id, step.reward_count);
    }
}
