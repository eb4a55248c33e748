using Engine;

namespace Game.Tests;

public class ClanTasks : OnlineFixture
{
    const int Scroll = 99001, Mission = 400100, Count = 6;

    static GameSparksClans Clans => Services.clans;

    public ClanTasks()
    {
        Me.info.Rank = 20;
        Clans.Init();
        Clans.Load();
        Until(() => Clans.IsLoadComplete && Clans.IsWait());
    }

    [Fact]
    public void A_scroll_won_in_an_outage_arrives_once_also_when_its_reply_is_lost()
    {
        int tries = 0;
        Line = (key, body) =>
        {
            if (key == "USER_SET" || !body.Contains("change_count")) return Deliver(key, body);
            // At first nothing gets through, then only the way there.
            tries++;
            if (tries == 2) Deliver(key, body);
            return tries <= 2 ? Lost : Deliver(key, body);
        };
        AssetHelper.AddCount(Scroll, 1);
        Until(() => Clans.box_storage.boxs.Count > 0);
        Assert.Equal(3, tries);
        Clans.LOAD_CLAN_BOX_STORAGE(load_quest: false, view: false);
        Until(Clans.IsWait);
        Assert.Equal(Scroll, Assert.Single(Clans.box_storage.boxs).id);
    }

    [Theory]
    [InlineData(.26f, null, 2)]
    [InlineData(.26f, 3, 3)]
    public void A_held_task_without_its_mission_gets_it_back(float progress, int? kept, int value)
    {
        string backup = TOWN.TownGlobalSetting.Instance.clan.task_mission_backup_count_key;
        if (kept is { } count) PlayerPrefsEx.SetLong(backup, count);
        var slot = Clans.quest.slots[0];
        (slot.id, slot.indexs, slot.expiry_time) = (Scroll, [0], long.MaxValue);
        slot.tasks.Add(new() { token = Services.auth.token, progress = progress });
        Clans.MissingMissionCheck();
        Assert.Equal((Mission, value), (Me.mission.GetClubMission()!.id, Me.mission.GetValue(Mission, 0)));
        Assert.Equal(Count, Me.mission.GetClubMission()!.GetData()!.subjects[0].count);
        Assert.False(Preferences.Has(backup));
    }
}
