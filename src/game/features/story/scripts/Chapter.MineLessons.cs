using System.Collections;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// The lessons of the mine: the first steps, what stops the miner, and the tools as the player comes to own them.
public partial class Chapter
{
    [WidgetPaths]
    static class Mine
    {
        public const string
            Down = "town_mine/player/Container/arrow_D",
            Left = "town_mine/player/Container/arrow_L",
            Tool0 = "town_mine/ITEM/0/img_icon",
            Tool1 = "town_mine/ITEM/1/img_icon",
            Tool2 = "town_mine/ITEM/2/img_icon";
    }

    sealed record MineTool(TRIGGER Trigger, int Script, string Icon, int Id);

    static readonly MineTool[] MineTools =
    [
        new(TRIGGER.MINE_ITEM_CHECK_0, 40021, Mine.Tool0, 40308),
        new(TRIGGER.MINE_ITEM_CHECK_1, 40023, Mine.Tool1, 40309),
        new(TRIGGER.MINE_ITEM_CHECK_2, 40025, Mine.Tool2, 40310),
    ];

    IEnumerator MineOpen()
    {
        const float StepSeconds = 1.5f;
        TriggerStart(TRIGGER.MINE_OPEN);
        yield return TriggerSkipCheck(TRIGGER.MINE_OPEN);
        yield return WaitForLines(40009);
        yield return WaitForWidgetSelect(Mine.Down, Text("MINE_OPEN_0"), Bottom);
        yield return WaitForSecond(StepSeconds);
        yield return WaitForWidgetSelect(Mine.Down, Text("MINE_OPEN_1"), Bottom);
        yield return WaitForSecond(StepSeconds);
        yield return WaitForWidgetSelect(Mine.Left, Text("MINE_OPEN_2"), Bottom);
        yield return WaitForSecond(StepSeconds);
        yield return WaitForLines(40010);
        yield return WaitForWidgetSelect(Mine.Left, Text("MINE_OPEN_3"), Bottom);
        yield return WaitForSecond(1);
        yield return ExplainWidget(Mine.Left, 40011);
        GameEvent.Publish(APP_RATE_US_CHECK);
        TriggerEnd(TRIGGER.MINE_OPEN);
    }

    IEnumerator MineUseItem0() => Explain(TRIGGER.MINE_USE_ITEM_0, 40022);
    IEnumerator MineUseItem1() => Explain(TRIGGER.MINE_USE_ITEM_1, 40024);
    IEnumerator MineUseItem2() => Explain(TRIGGER.MINE_USE_ITEM_2, 40026);
    IEnumerator MineUnBrokenAttack() => ExplainInTurn(TRIGGER.MINE_UNBROKEN_ATTACK, 40019);
    IEnumerator MineLackOxygen() => ExplainInTurn(TRIGGER.MINE_LACK_OXYGEN, 40020);

    // Both can happen in the middle of another lesson.
    IEnumerator ExplainInTurn(TRIGGER trigger, int script)
    {
        while (isPlay) yield return null;
        yield return Explain(trigger, script);
    }

    /// <summary>Watches for the tools that the player brings into the mine, until each has been explained.</summary>
    IEnumerator MineItemCheck() => WatchTools(POPUP_MINE_OPEN_ITEM_CHECK,
        () => IsCompleteNormalTrigger(TRIGGER.MINE_OPEN), tool => tool.Trigger);

    /// <summary>The same for tools that are bought inside.</summary>
    IEnumerator MineItemCheck2() => WatchTools(BUY_ITEM_AMOUNT,
        () => Popups.IsOpen("town_mine"), static _ => TRIGGER.MINE_ITEM_CHECK_2);

    IEnumerator WatchTools(GameEvent.BEHAVIOUR moment, Func<bool> fits, Func<MineTool, TRIGGER> lessonOf)
    {
        while (Array.Exists(MineTools, tool => !IsCompleteNormalTrigger(tool.Trigger)))
        {
            var counter = new SUBJECT { behaviour = moment, count = 1 };
            subjects.Add(counter);
            try
            {
                while (counter.value < 1) yield return null;
            }
            finally { subjects.Remove(counter); }
            if (!fits()) continue;
            foreach (var tool in MineTools)
            {
                while (isPlay) yield return null;
                if (IsCompleteNormalTrigger(tool.Trigger) || AssetHelper.GetCount(tool.Id) < 1) continue;
                if (!Popups.IsOpen("town_mine")) break;
                var lesson = lessonOf(tool);
                TriggerStart(lesson);
                yield return TriggerSkipCheck(lesson);
                yield return ExplainWidget(tool.Icon, tool.Script, "center");
                User.me.tutorial.Trigger |= 1L << (int)tool.Trigger;
                TriggerEnd(lesson);
            }
        }
    }
}
