using Engine;
using R3;

namespace TOWN;

/// <summary>The buffs of each day of the week, with today marked.</summary>
public class UIPopupWeeklyBuff : UIPopup
{
    const int BuffsADay = 2, ScriptHeight = 30, NoScriptHeight = 2;

    public UIRepeater list = null!;

    protected override void Awake() => DayCount.onTurn.Where(_ => Running).Subscribe(_ => Build()).AddTo(this);

    public override void Open()
    {
        GameSparksContents.Instance.attendance.OnCheck(KZMEvent.DAY_BUFF);
        Build();
        Begin();
    }

    public void Build() => list.Show(GameDatabase.Instance.weekly_buffs, FillData);

    static void FillData(UIWidgetHelper item, WeeklyBuffData row)
    {
        item.Name = $"day_{row.id}";
        item.SetText("txt_day", Localization.Get($"weekday.{row.id}"))
            .SetActive("img_clear", row.id == BuffHelper.Weekday)
            .SetCountdown("txt_left", Deadline.EndOfDay, wording: left => Localization.Format("191 {0} left", UICountdown.TwoUnits(left)));
        for (int k = 0; k < BuffsADay; k++)
        {
            item.SetActive("img_icon_", k, k < row.lists.Count);
            if (row.lists.Get(k) is not { } pair || BuffHelper.Find(pair.id) is not { } buff) continue;
            item.SetAtlasImage("img_icon_", k, buff.resource).SetText("txt_desc_", k, buff.script)
                .SetText("txt_title_", k, StringUtility.ComplexFormat(buff.desc, pair.count))
                .Get<Label>($"txt_desc_{k}").Height = buff.script == "" ? NoScriptHeight : ScriptHeight;
        }
    }
}
