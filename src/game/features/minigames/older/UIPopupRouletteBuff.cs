using Engine;

namespace TOWN;

/// <summary>The wheel of buffs when it was free: it gives tickets, and keeps nothing.</summary>
public class UIPopupRouletteBuff : UIPopupBuffWheel
{
    const float RewardSeconds = 1;

    public void Open(BuildingWorkRouletteBuff work) => Open();

    public void Open()
    {
        if (rouletteData.Count == 0) MakeWheel();
        Begin();
    }

    public override void MakeWheel()
    {
        var wheel = rouletteGame.Begin();
        foreach (var grade in item_table) wheel.Add((int)grade, false);
        ShowWheel(wheel.End());
    }

    public void test_MakeDisplayingItem() => ShowWheel(rouletteData);

    protected override void FillSlot(UIWidgetHelper slot, BuffData buff, bool wins) =>
        slot.SetAtlasImage("img_icon", buff.resource)
        .SetText("txt_effect", buff.value + (wins ? "[!]%" : "%")).SetText("txt_time", Duration(buff));

    protected override bool Admit() => true;

    protected override void OnStopped()
    {
        AssetHelper.AddCount(rouletteData.SelectedItem.id, rouletteData.SelectedItem.count);
        Tweens.After(RewardSeconds, () =>
        {
            MakeWheel();
            isPlay = false;
        }).For(Object);
    }
}

/// <summary>A board that tells of the daily wheel.</summary>
public class UIPopupDailyCoinRoulette : UIPopup;
