using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>A player whom the program plays: a row of content/neighbours/neighbours.tsv.</summary>
[Table("ID")]
sealed class Neighbour
{
    [Column("ID")] public int number = 0;
    [Column("Name")] public string name = "";
    [Column("Level")] public int level = 0;
    [Column("Photo")] public int photo = 0;
    [Column("Town_Rank")] public int town_rank = 0;
    [Column("Town_Rank2")] public int town_rank2 = 0;
    [Column("Town_Exp")] public int town_exp = 0;
    [Column("Town_Exp2")] public int town_exp2 = 0;
    /// <summary>The file of content/neighbours/towns that holds his saved parts.</summary>
    [Column("Town")] public string town = "";
    /// <summary>Those with the same number begin in one clan; 0 is none.</summary>
    [Column("Clan")] public int clan = 0;

    public string Id => field ??= $"{number:x24}";

    /// <summary>His friend code.</summary>
    public string Tag => Server.Hash(Id)[..8].ToUpperInvariant();

    /// <summary>Neighbours in the same kind of town enter different pictures of it.</summary>
    public string PictureFor(int theme) => ContestRules.PictureOf(town, theme, number % ContestRules.Views);

    /// <summary>A part of his record as if he had saved it; null when his town has none of that key.</summary>
    public JsonObject? Part(Call call, string key)
    {
        if (key == Records.Info) return Profile;
        var parts = call.Server.Content.NeighbourTown(town);
        if (parts[key]?.DeepClone() is not JsonObject part) return null;
        Festivals.Decorate(call, parts, key, part);
        return part;
    }

    JsonObject Profile => new()
    {
        ["player_id"] = Id,
        ["name"] = name,
        ["rank"] = level,
        ["photo"] = photo,
        ["town_rank"] = town_rank,
        ["town_rank2"] = town_rank2,
        ["town_exp"] = town_exp,
        ["town_exp2"] = town_exp2,
    };
}
