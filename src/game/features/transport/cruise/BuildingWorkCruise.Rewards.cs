using Engine;
using USER;

namespace TOWN;

// What a voyage pays. The ship that nobody has sent posts it.
public partial class BuildingWorkCruise
{
    const int Sender = SceneTownNpc.LinaId, Letter = 10011, MailDays = 30;
    const float RetrySeconds = 10;

    /// <summary>Rewards that the record keeps until the mailbox has them.</summary>
    /// <param name="Left">When the ship left, in ticks of the server's clock. It names the parcel, which therefore arrives once.</param>
    public readonly record struct Parcel(long Left, List<Item> Rewards);

    [Runtime] public List<Parcel> parcels = [];

    static IData Write(Parcel parcel) =>
        new GameSparksData().AddNumber("left", parcel.Left).AddString("rewards", GuestOrder.Write(parcel.Rewards));

    static Parcel Read(IData record) => new(record.GetLong("left") ?? 0, GuestOrder.Read(record.GetString("rewards")));

    /// <summary>The rewards of all tiers that so many boxes reach, each as its tier shows it.</summary>
    public static List<Item> RewardsOf(CruiseData voyage, int filled) => Item.Merge(
        [.. voyage.rewards.Take(voyage.reward_line.Count(needed => filled >= needed)).SelectMany(tier => tier.list).Select(Raised)]);

    /// <summary>A reward with what the running buffs add.</summary>
    public static Item Raised(Item reward) =>
        new(reward.id, BuffHelper.BonusItemCountInCruise(reward.count, BuffHelper.BonusItemRateInCruise(User.me, Now)));

    /// <summary>What so many full boxes earn.</summary>
    public List<Item> Earned(int filled) =>
        Data == null ? [] : Item.Merge([.. RewardsOf(Data, filled).SelectMany(Unpack)]);

    /// <summary>Each box gives one piece of what may lie in it.</summary>
    static List<Item> Unpack(Item reward) =>
        reward.id.Is(KZMType.Gacha) ? GachaHelper.MakeList(reward.id, reward.count) : [reward];

    // What friends have brought lies beside the ship until the player takes it in. It goes along all the same.
    int FilledBoxes => Cargo.Index().Count(box => box.Item.item.total != 0
        && (box.Item.item.complete || Service.cruise.Exists(help => help.help_index == box.Index && help.helper != null)));

    void LeaveUnsent()
    {
        if (Earned(FilledBoxes) is { Count: > 0 } earned) parcels.Add(new(GetEndTime(), earned));
        Depart();
    }

    void Post()
    {
        if (parcels is not [var next, ..]) return;
        var mails = GameSparksContents.Instance.mails;
        long expiry = SyncTimeControl.Calendar.epoch_now + MailDays * TimeControl.echoTickPerDay;
        mails.SendMail([.. next.Rewards.Select(item => mails.MakeRewardData(item.id, item.count, Sender, 0, expiry, Letter, ""))], sent =>
        {
            // The town may have been left meanwhile; the next one posts it again.
            if (this == null) return;
            if (sent)
            {
                parcels.RemoveAll(parcel => parcel.Left == next.Left);
                Save(false);
            }
            if (parcels.Count > 0) Tweens.After(sent ? 0 : RetrySeconds, Post).For(Object);
        }, $"ship {next.Left}");
    }
}
