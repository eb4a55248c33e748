using System.Text;
using Engine;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>What the player owns at one moment: currencies and goods by id, and how many buildings stand, or are stored or at work inside.</summary>
sealed record Holdings(Dictionary<int, int> Counts, int Standing, int Stored)
{
    /// <summary>The instance index of the first building that a player builds. What is below belongs to the scene.</summary>
    public const long FirstBuilt = 1206;

    const string NoteFile = "journey-note";

    /// <summary>Those with a counter of their own.</summary>
    static readonly KZMType[] Currencies = [KZMType.Gold, KZMType.BlueStone, KZMType.Bell, KZMType.Heart, KZMType.Clover, KZMType.VipCoin];
    static readonly KZMType[] Coins = [KZMType.DailyCoin, KZMType.ClubCoin, KZMType.Point];

    public static bool HasCounter(int id) => Currencies.Concat(Coins).Contains((KZMType)id);

    public static Holdings Now()
    {
        var me = User.me;
        var ids = Currencies.Concat(Coins).Select(currency => (int)currency).Concat(me.barn.data.Concat(me.barn2.data).Select(asset => asset.id))
            .Concat(ShardCard.All().Select(shard => shard.id));
        int stored = GameSparksContents.Instance.work_center.Own_count
            + me.building.data.Concat(me.building_storage.datas.Values.SelectMany(tab => tab.list)).Where(kind => !ComesForNothing(kind.id)).Sum(kind => kind.count);
        var counts = ids.Distinct().ToDictionary(id => id, id => AssetHelper.GetCount(id));
        return new(counts, Built(me.town2) + Built(me.town3), stored);
    }

    // Obstacles come and go by themselves, and a repaired building enters the record long after it was paid for.
    static int Built(Town2 town) => town.data.BaseData.Keys
        .Where(id => !ComesForNothing(int.Parse(id)))
        .Sum(id => town.data.GetData(id) is { } placed ? placed.BaseData.Keys.Count(IsBuilt) : town.data.GetIntList(id)!.Count);

    static bool IsBuilt(string index) => long.Parse(index) >= FirstBuilt;

    /// <summary>What the island itself leaves lying about, and what a tap makes of something broken.</summary>
    static bool ComesForNothing(int id) => GameDatabaseSearch.Building(id) is BuildingObstacleData || GameDatabase.Instance.building_systems
        .Exists(broken => broken.products.Contains(id) && broken.cost.count == 0 && broken.materials.Count == 0);

    public bool HasPaid(Holdings before) => Changes(before).Any(static change => change.By < 0);

    IEnumerable<(int Id, int By)> Changes(Holdings before) => Counts.Keys.Union(before.Counts.Keys)
        .Select(id => (Id: id, By: Counts.GetValueOrDefault(id) - before.Counts.GetValueOrDefault(id))).Where(change => change.By != 0);

    public string Since(Holdings before) => string.Join(' ', Changes(before).Select(change => (Name: $"{(KZMType)change.Id}", change.By))
        .Append((Name: "standing", By: Standing - before.Standing)).Append((Name: "stored", By: Stored - before.Stored))
        .Where(change => change.By != 0).Select(change => $"[{change.Name} {change.By:+0;-0}]"));

    /// <summary>Of a stored building that was sold, or brewed into coins or shards.</summary>
    static bool IsProceeds(int id) =>
        id is (int)KZMType.Clover or (int)KZMType.DailyCoin || IDHelper.GetType(id) == (int)KZMType.Shard;

    /// <summary>Refuses what no single action may do.</summary>
    public void Audit(Holdings before)
    {
        if (Counts.Values.Any(count => count < 0)) throw new Refusal("the player is in debt");
        bool changed = Stored < before.Stored && Changes(before).Any(change => change.By > 0 && IsProceeds(change.Id));
        if (Standing + Stored < before.Standing + before.Stored && !changed) throw new Refusal("a building is lost");
        if (Standing - before.Standing > Math.Max(0, before.Stored - Stored) && !HasPaid(before))
            throw new Refusal("a building was had for nothing");
    }

    /// <summary>The same where nothing is given away: every further building has been paid for.</summary>
    public void AuditWithoutGifts(Holdings before)
    {
        Audit(before);
        if (Standing + Stored > before.Standing + before.Stored && !HasPaid(before))
            throw new Refusal("a building has come out of nothing");
    }

    /// <summary>The record's lasting parts, and the town as it stands on the screen.</summary>
    static IEnumerable<string> Lines()
    {
        var me = User.me;
        ISaveable[] parts = [me.building, me.building_storage, me.build_limit, me.land, me.land2, me.construct];
        var standing = SceneTown.Instance.build.GetAllBelow<BuildingBase>()
            .Where(building => building.data is not BuildingObstacleData && building is not Building { OnceLanded: false })
            .Select(building => $"{NameOf(building)} at {(building is Building placed ? $"{placed.tilePos} {placed.direction}" : "its fixed place")}");
        return Now().Counts.Select(count => $"{count.Value} of {count.Key}").Concat(standing)
            .Concat(parts.Select(part => $"{part.key} {part.Serialize()}"))
            .Concat(BuffHelper.GetActivedBuffList().Select(buff => $"buff {buff.id} until {buff.time}"))
            .Append($"{me.info.Name}, level {me.info.Rank} with {me.info.Exp}, town rank {UserHelper.GetTownRank()} with {UserHelper.GetTownExp()}");
    }

    /// <summary>An event may begin or end between two sittings, and its island changes with it.</summary>
    static string NameOf(BuildingBase building) =>
        building.Index == EventSquare.Index ? "the event island" : $"{building.ID}";

    [Step("note holdings")]
    static void Note() => Storage.Save(NoteFile, Encoding.UTF8.GetBytes(string.Join('\n', Lines().Prepend($"{SceneTown.map_id}"))));

    [Step("expect holdings as noted")]
    static void ExpectNoted()
    {
        var noted = Encoding.UTF8.GetString(Storage.Load(NoteFile) ?? throw new Refusal("nothing has been noted")).Split('\n');
        if (int.Parse(noted[0]) != SceneTown.map_id)
        {
            Step.Play($"travel to map {noted[0]}");
            Journey.Until(() => SceneTown.map_id == int.Parse(noted[0]), "the other map did not load");
            TownSteps.WaitForTown();
        }
        var now = Lines().ToList();
        List<string> differences = [.. noted.Skip(1).Where(line => !now.Remove(line)).Select(line => $"gone: {line}")];
        differences.AddRange(now.Select(line => $"new: {line}"));
        if (differences.Count > 0) throw new Refusal(string.Join("\n  ", differences));
    }

    /// <summary>No gain is stuck in flight, and none has been counted twice.</summary>
    [Step("expect true counters")]
    static void ExpectCounters()
    {
        foreach (var currency in Currencies.Concat(Coins))
        {
            var counter = SceneTownCurrency.Instance.Counter(currency)!;
            Journey.Until(() => counter.Value == AssetHelper.GetCount((int)currency),
                () => $"the {currency} counter shows {counter.Value} of {AssetHelper.GetCount((int)currency)}");
        }
    }
}
