using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The older prompts, which no button leads to.</summary>
static class PromptSamples
{
    static T Show<T>(string name) where T : Component => UIPopupRoot.Activate<T>(name)!;

    [Sample("town_working")]
    static void Working() => Show<UIPopupWorking>("town_working").Open(AssetHelper.GetName(BuildingIds.JuiceBar), TimeControl.Now + TimeSpan.FromMinutes(12).Ticks, 0, null, null, null, default);

    [Sample("town_server_notice")]
    static void Server() => Show<UIPopupServerInspectionNotice>("town_server_notice").Open("14:30");

    [Sample("town_loading_tip")]
    static void Wait() => Show<UIPopupLoadingTip>("town_loading_tip");

    [Sample("town_enchant")]
    static void Enchant() => Show<UIPopupEnchant>("town_enchant").Open("Coral ring", 1200, 5300, null, "");

    [Sample("town_skill_info")]
    static void Skill()
    {
        var bubble = Show<UIPopupSkillInfo>("town_skill_info");
        bubble.Open(bubble.parent, "Catches twice as much\nin the evening");
    }

    [Sample("town_title_bar")]
    static void TitleBar()
    {
        var popup = Layouts.Show("town_title_bar")!;
        var bar = popup.GetBelow<UIPopupTitle>()!;
        bar.SetTitle("Summer fair");
        bar.SetResource(0, 2);
        bar.SetClose(() => popup.Active = false);
    }

    [Sample("town_help_book")]
    static void Book()
    {
        var popup = Show<UIPopupHelpBook>("town_help_book");
        popup.Open();
        World.Step();
        popup.Object.GetBelow<UIPopupHelp>()!.OnSelect(popup.Object.FindDeep("topics")!.Children[0]);
    }

    [Sample("town_mail")]
    static void Mailbox()
    {
        var mails = GameSparksContents.Instance.mail;
        mails.list =
        [
            new(new AzureClient.AZRequestData().AddNumber("_index", 1).AddNumber("_npc_id", 20101).AddNumber("_type", 10002)
                .AddNumber("_reward_id", 10002).AddNumber("_reward_count", 500).AddNumber("_time", SyncTimeControl.Instance.epoch_now)),
            new(new AzureClient.AZRequestData().AddNumber("_index", 2).AddNumber("_npc_id", 20201).AddNumber("_type", 10010)
                .AddNumber("_reward_id", 40101).AddNumber("_reward_count", 3).AddNumber("_time", 1)),
        ];
        UIPopupRoot.Instance.Open("town_mail");
    }
}
