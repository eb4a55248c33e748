/*
 * Works out the bonus for a streak of days and plays it out: the parts appear one after another,
 * then the amount runs down while the gold runs up. The opener must fill in the three times and
 * prev_coin before Open, because Open calls Build at once. Build leaves the amount in
 * reward_value, where the coroutine picks it up after the items have appeared. isPlay holds the OK
 * button back until the count is over.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Shows a bonus that grows with the days in a row. Whoever opens it sets the days and the gold, and pays.
/// </summary>
public class UIPopupDailyBonus : UIPopupBase
{
    [Record]
    public class BONUS
    {
        public Label bonus_point = null!, bonus_multiple = null!, bonus_combo = null!;
        public Label prev_coin_label = null!, bonus_calc_label = null!;
        public SceneObject max_label = null!;
        public SceneObject[] tween_list = [];

        /// <summary>Ticks of the streak's first day, of the last bonus and of today.</summary>
        [Runtime] public long first_time, prev_time, now;
        [Runtime] public int prev_coin, reward_value;

        /// <summary>
        /// Whole days are compared, so ten to midnight and ten past are a day apart. A last bonus
        /// today or yesterday keeps the streak: first day 100, last 104 and today 105 give 6. A
        /// longer gap gives 1.
        /// </summary>
        public int Streak => Day(now) - Day(prev_time) is 0 or 1 ? (int)(Day(now) - Day(first_time)) + 1 : 1;

        static long Day(long ticks) => ticks / TimeSpan.TicksPerDay;

        public void Build()
        {
            var rules = TownGlobalSetting.Instance.mission;
            int points = UserHelper.GetRankData(UserHelper.GetRank()).daily_bonus;
            // Takes the last threshold reached: for days 1, 3, 7 a streak of 5 gives step 1. When
            // none is reached the -1 becomes 0.
            int step = Math.Max(0, rules.daily_mission_day.FindLastIndex(days => Streak >= days));
            float multiple = rules.daily_mission_multiple[step];
            bonus_point.Text = Localization.Format("bonus.points", points);
            bonus_multiple.Text = $"X{multiple}";
            bonus_combo.Text = Localization.Format("bonus.combo", multiple);
            max_label.Active = step == rules.daily_mission_multiple.Count - 1;
            Show(left: (int)(multiple * points), paid: 0);
        }

        public void Show(int left, int paid)
        {
            reward_value = left;
            bonus_calc_label.Text = $"{left}";
            prev_coin_label.Text = $"{prev_coin + paid:N0}";
        }
    }

    public BONUS bonus = new();
    public SceneObject current_coin_item = null!, button = null!;
    /// <summary>The wait before the first item, and after each.</summary>
    public float[] timer = [];
    public float punch_scale_duration, coin_transition_duration;

    bool isPlay;

    public void Open()
    {
        // A coroutine or count left from an earlier opening would write its old figures over the
        // new ones.
        StopRoutines();
        Object.KillTweens();
        bonus.Build();
        StartRoutine(_play());
        Begin();
    }

    IEnumerator _play()
    {
        isPlay = true;
        SceneObject[] items = [.. bonus.tween_list, current_coin_item];
        foreach (var item in items.Append(button)) item.Active = false;
        // timer needs one entry more than there are items: three in tween_list make four items and
        // five waits.
        yield return timer[0];
        foreach (var (index, item) in items.Index())
        {
            item.Active = true;
            item.CompleteTweens();
            item.PunchScale(new Vector3(.2f), punch_scale_duration);
            yield return timer[index + 1];
        }
        // Kept aside because each call of Show during the count overwrites reward_value with what
        // is left.
        int whole = bonus.reward_value;
        Tweens.Count(whole, 0, coin_transition_duration, left => bonus.Show((int)left, whole - (int)left)).For(Object);
        yield return coin_transition_duration;
        button.Active = true;
        isPlay = false;
    }

    public void OnOk()
    {
        if (!isPlay) Close();
    }

    public void Close() => End(true);
}
