using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>
/// Earlier versions kept in the preferences what the back end had still to be told of shards and scrolls, and the mail of a pass that was
/// bought late. An island that has no <see cref="Outbox"/> yet begins with that.
/// </summary>
static class FormerOutbox
{
    const int LargestBatch = 50;
    const string PassMail = "pass_rewards_parcel", PassMailCode = "pass_rewards_code", PassOwes = "pass_rewards_owed";

    static string Shards => $"unsent_shards_{GameSparksHelpers.GetPlayerID()}";
    static string Scrolls => $"clan_scrolls.{GameSparksHelpers.GetPlayerID()}";

    public static Outbox Read()
    {
        var outbox = new Outbox();
        var shards = new GameSparksData(Preferences.Text(Shards, "{}"));
        // The first may have been carried out under its number.
        AddBatch(shards.GetDataList("batch") ?? [], shards.GetString("batch_number"));
        foreach (var changes in (shards.GetDataList("queue") ?? []).Chunk(LargestBatch)) AddBatch(changes, null);
        var scrolls = new GameSparksData($$"""{"list": {{Preferences.Text(Scrolls, "[]")}}}""");
        foreach (var scroll in scrolls.GetDataList("list") ?? [])
            outbox.Add(GameSparksClans.ScrollRequest(scroll.GetInt("id") ?? 0), scroll.GetString("code"));
        // The first may have arrived under its code.
        AddMail(PassMail, Preferences.Text(PassMailCode, ""));
        AddMail(PassOwes, null);
        return outbox;

        void AddBatch(IList<IData> changes, string? code)
        {
            var counts = new AZRequestData();
            foreach (var change in changes) counts.AddNumber($"{change.GetInt("id")}", change.GetInt("count") ?? 0);
            if (changes.Count > 0) outbox.Add(GameSparksBuildingShard.GetRequest("changeCountList", counts).request, code);
        }

        void AddMail(string key, string? code)
        {
            var goods = GuestOrder.Read(Preferences.Text(key, ""));
            if (goods.Count > 0) outbox.Add(GameSparksMails.PostRequest(LatePassRewards.Letters(goods)), code);
        }
    }

    public static void Forget()
    {
        foreach (string key in new[] { Shards, Scrolls, PassMail, PassMailCode, PassOwes }) Preferences.Delete(key);
    }
}
