using AzureClient;
using Engine;

namespace TOWN;

/// <summary>
/// What a pass that was bought late still pays: for the stages that are done, and for the days that have passed. It is
/// kept on the machine until the mailbox has taken it.
/// </summary>
static class LatePassRewards
{
    /// <summary>What is owed becomes a parcel when it is first sent. That never changes, and goes out until an answer has come.</summary>
    const string Bought = "pass_bought_for", Owed = "pass_rewards_owed", Parcel = "pass_rewards_parcel", Code = "pass_rewards_code";
    const int Sender = 20101, Letter = 10010;

    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static bool IsWaiting => Preferences.Has(Owed) || Preferences.Has(Parcel);

    /// <summary>A purchase begins: should the game end before it is settled, the next town settles it.</summary>
    public static void Expect(int event_id) => Preferences.Set(Bought, event_id);

    /// <summary>At a town's load: finishes what an earlier purchase has left undone.</summary>
    public static void Resume()
    {
        int id = Preferences.Int(Bought);
        if (id > 0 && GameSparksContents.Instance.purchase.pass.HasUpgradeablePass(id)) Settle(id);
        if (IsWaiting) Send(null);
    }

    /// <summary>Notes what is due. False when that is nothing.</summary>
    public static bool Settle(int event_id)
    {
        Preferences.Delete(Bought);
        var due = Due(event_id);
        if (due.Count == 0) return IsWaiting;
        Preferences.Set(Owed, GuestOrder.Write(Item.Merge([.. GuestOrder.Read(Preferences.Text(Owed, "")), .. due])));
        Preferences.Flush();
        return true;
    }

    static List<Item> Due(int event_id)
    {
        List<Item> due = [];
        // Another island may still wait for its settlement. The days are due all the same.
        if (EventSquare.Stage is { } next && next.event_id == event_id && !EventSquare.IsLate)
            due.AddRange(IslandStages.Of(event_id).TakeWhile(stage => EventSquare.IsComplete || stage.id < next.id)
                .Select(stage => new Item(stage.pass_reward.id, stage.pass_reward.count)));
        if (EventManager.Instace.GetEvent(event_id) is { } run
            && GameDatabase.Instance.pass_packages.Find(row => row.event_id == event_id) is { } package)
        {
            int days = (int)((Clock.DateTimeUtc - run.begin) / TimeSpan.TicksPerDay);
            due.AddRange(package.daily_values.Select(item => new Item(item.id, item.count * days)));
        }
        return due.FindAll(item => item.count > 0);
    }

    public static void Send(Action<bool>? answered)
    {
        if (!Preferences.Has(Parcel)) Pack();
        var mails = GameSparksContents.Instance.mails;
        long expiry = Clock.epoch_now + TownGlobalSetting.Instance.purchase.gamepass_mail_life_day * TimeControl.echoTickPerDay;
        List<AZData> letters = [.. GuestOrder.Read(Preferences.Text(Parcel, "")).Select(item =>
            mails.MakeRewardData(item.id, item.count, Sender, 0, expiry, Letter, ""))];
        mails.SendMail(letters, sent =>
        {
            if (sent) Preferences.Delete(Parcel);
            if (sent && Preferences.Has(Owed)) Send(answered);
            else answered?.Invoke(sent);
        }, code: Preferences.Text(Code, ""));
    }

    static void Pack()
    {
        Preferences.Set(Parcel, Preferences.Text(Owed, ""));
        Preferences.Set(Code, $"pass {Clock.epoch_now}");
        Preferences.Delete(Owed);
        Preferences.Flush();
    }
}
