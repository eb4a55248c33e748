using AzureClient;
using Engine;
using R3;

namespace TOWN;

/// <summary>What a pass that was bought late still pays, by mail: for the stages that are done, and for the days that have passed.</summary>
static class LatePassRewards
{
    const string Bought = "pass_bought_for";
    const int Sender = 20101, Letter = 10010;

    static SyncTimeControl Clock => SyncTimeControl.Calendar;

    /// <summary>A purchase begins. Until its mail has arrived, each town settles it again.</summary>
    public static void Expect(int event_id) => Preferences.Set(Bought, event_id);

    /// <summary>At a town's load.</summary>
    public static void Resume()
    {
        int id = Preferences.Int(Bought);
        if (id > 0 && GameSparksContents.Instance.purchase.pass.HasUpgradeablePass(id)) Settle(id);
    }

    /// <returns>Whether anything was due.</returns>
    public static bool Settle(int event_id)
    {
        var run = EventManager.Instace.GetEvent(event_id);
        var due = Due(event_id, run);
        if (due.Count == 0)
        {
            Preferences.Delete(Bought);
            return false;
        }
        string code = $"pass {event_id} {run?.Run}";
        var mails = GameSparksContents.Instance.mails;
        mails.Post(Letters(due), code);
        GameSparksContents.Instance.outbox.onAnswered.Where(told => told.Parcel.Code == code).Take(1)
            .Subscribe(static _ => Preferences.Delete(Bought)).AddTo(mails);
        return true;
    }

    public static List<AZData> Letters(List<Item> goods)
    {
        long expiry = Clock.epoch_now + TownGlobalSetting.Instance.purchase.gamepass_mail_life_day * TimeControl.echoTickPerDay;
        return goods.ConvertAll(item => GameSparksContents.Instance.mails.MakeRewardData(item.id, item.count, Sender, 0, expiry, Letter, ""));
    }

    static List<Item> Due(int event_id, EventManager.EVENT? run)
    {
        List<Item> due = [];
        // Another island may still wait for its settlement. The days are due all the same.
        if (EventSquare.Stage is { } next && next.event_id == event_id && !EventSquare.IsLate)
            due.AddRange(IslandStages.Of(event_id).TakeWhile(stage => EventSquare.IsComplete || stage.id < next.id)
                .Select(stage => new Item(stage.pass_reward.id, stage.pass_reward.count)));
        if (run != null && GameDatabase.Instance.pass_packages.Find(row => row.event_id == event_id) is { } package)
        {
            int days = (int)((Clock.DateTimeUtc - run.begin) / TimeSpan.TicksPerDay);
            due.AddRange(package.daily_values.Select(item => new Item(item.id, item.count * days)));
        }
        return Item.Merge(due.FindAll(item => item.count > 0));
    }
}
