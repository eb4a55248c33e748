using USER;

namespace TOWN;

// What a voyage pays. The ship that nobody has sent posts it.
public partial class BuildingWorkCruise
{
    const int Sender = SceneTownNpc.LinaId, Letter = 10011;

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

    // What friends have brought lies beside the ship until the player takes it in. It goes along all the same, once: after an outage there may
    // still be calls of the voyage before.
    int FilledBoxes => Cargo.Index().Count(box => box.Item.item.total != 0 && (box.Item.item.complete
        || Service.cruise.Exists(help => help.help_index == box.Index && help.helper != null && help.expiry_time >= GetEndTime())));

    void LeaveUnsent()
    {
        if (Earned(FilledBoxes) is { Count: > 0 } earned) Post(GetEndTime(), earned);
        Depart();
    }

    /// <param name="left">When the ship left, in ticks of the server's clock: what it brings on one voyage arrives once.</param>
    static void Post(long left, List<Item> rewards)
    {
        var mails = GameSparksContents.Instance.mails;
        mails.Post([.. rewards.Select(item => mails.MakeRewardData(item.id, item.count, Sender, 0, 0, Letter, ""))], $"ship {left}");
    }

    /// <summary>Earlier versions kept them in the ship's own record until the mailbox had them.</summary>
    void PostFormerParcels()
    {
        if (User.me.work.Get(building.Index) is not { } record || record.GetDataList("parcels") is not { } parcels) return;
        foreach (var parcel in parcels) Post(parcel.GetLong("left") ?? 0, GuestOrder.Read(parcel.GetString("rewards")));
        record.BaseData.Remove("parcels");
        Save(false);
    }
}
