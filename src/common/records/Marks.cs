/// <summary>This text is that of an id in the player's language: one id, or a list of ids for a list of texts.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LocalizedAttribute(string id) : Attribute
{
    public string Id => id;
}

/// <summary>The number, or the numbers of this list, name rows of these lists by their key. 0 names nothing.</summary>
[AttributeUsage(AttributeTargets.Field)]
public class IdAttribute(params string[] lists) : Attribute
{
    public string[] Lists => lists;
}

/// <summary>Names anything that a player can own or meet: see <see cref="KZMType"/>.</summary>
public sealed class AssetAttribute() : IdAttribute(
    "currencies", "npcs", "items", "buildings", "item_boxs", "buffs", "building_shards", "club_scrolls", "building_lobbys");

/// <summary>The name of a picture, or what comes after a prefix in it: "icon_cha_".</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class IconAttribute(string prefix = "") : Attribute
{
    public string Prefix => prefix;
}

/// <summary>The name of a template in a folder, "building/", or of a model.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ModelAttribute(string prefix) : Attribute
{
    public string Prefix => prefix;
}

/// <summary>Set at the start to records of other lists.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkAttribute : Attribute;
