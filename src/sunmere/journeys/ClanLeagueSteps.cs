namespace Sunmere;

static class ClanLeagueSteps
{
    const int BestScroll = 99004, Tasks = 6;

    /// <summary>Another member does every task himself. Each scroll is worth a hundred points.</summary>
    [Step("_ finishes _ scrolls")]
    static void FinishScrolls(string player, int count)
    {
        var member = OtherPlayerSteps.Joined(player);
        for (int scroll = 0; scroll < count; scroll++)
        {
            member.Ask("CLAN_TASK_EVENTS", new { handler = "CLAN_TASK_USER", @operator = "change_count", itemID = BestScroll, count = 1, state = 0 });
            var hung = member.Ask("CLAN_TASK_EVENTS", new
            {
                handler = "CLAN_TASK",
                @operator = "add",
                index = -1,
                box_id = BestScroll,
                selected_indexs = Enumerable.Range(0, Tasks),
            });
            int index = (int?)hung["index"] ?? throw new Refusal($"{player} found no place for a scroll: {hung.ToJsonString()}");
            foreach (int task_index in Enumerable.Range(0, Tasks))
                foreach (string deed in (string[])["take", "finish"])
                    member.Ask("CLAN_TASK_EVENTS", new
                    {
                        handler = "CLAN_TASK",
                        @operator = deed,
                        index,
                        task_index,
                        data = new { item_id = $"{hung["item_id"]}", is_use_cash = true },
                    });
        }
        GameSparksContents.Instance.clans_league.Expire();
    }
}
