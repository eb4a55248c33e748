using Engine;

namespace TOWN;

/// <summary>Finds a figure's props and outfits. Of several variants it keeps the first that it has drawn.</summary>
public class NPCItem : Component
{
    public enum PART
    {
        ROOT, HEAD, FACE, BODY_FRONT, BODY_BACK, HAND_LEFT, HAND_RIGHT, FOOT_LEFT, FOOT_RIGHT, ITEM_0, ITEM_1, ITEM_2,
        PELVIS, NUM,
    }

    /// <summary>Tables name them by number: add new ones at the end.</summary>
    public enum NAME
    {
        NONE, SUNGLASS, JUICE, FLIPPER, MAGAZINE, TUBE, SWIM_SUIT, SWIM_HAT, FORK, SPOON, FOOD, BREAD, CARRIER, PHONE,
        SUIT, BALL, KAYAK_BOAT, KAYAK_STICK, SHOWER, FLOWER_NECKLACE, CAMERA, SURFBOARD, SNORKELING_MASK,
        SNORKELING_VEST, COFFEE, COCKTAIL, MUD_SUIT, WEDDING_SUIT, GATEBALL_STICK, GATEBALL_BALL, GATEBALL_SUIT, COIN,
        GUITAR, MARSHMALLOW, ICE_GLOVE_L, ICE_GLOVE_R, ICE_ITEMSHOE_L, ICE_ITEMSHOE_R, SNOWBOARD, FIREWORKS, DRUM_STICK,
        ELECT_GUITAR, FLYBOARD_BOARD, BEER, SNOW_BALL, SNOW_BIG_BALL, ICECREAM_CORN, GOLF_CLUB, GOLF_BALL, EGG_BALL_0,
        EGG_BALL_1, HAMMER, TOMATO, SNOWBOARD_a, SNOWBOARD_b, FIGHTSTICK_a, FIGHTSTICK_b, STAGE_HAT, STAGE_SUIT,
        STAGE_BALL, STAGE_BIKE, SAXOPHONE, PIPING_BAG, WATERGUN_MINT, WATERGUN_PINK, RACKET,
    }

    public NPCItemCommon? common;
    /// <summary>Its own, which go before the common ones.</summary>
    public List<ITEM> list = [];

    readonly Dictionary<NAME, SceneObject> selected = [];

    [Record]
    public class ITEM
    {
        public NAME name;
        public SceneObject[] objects = [];
    }

    public SceneObject? Get(NAME name)
    {
        if (selected.TryGetValue(name, out var chosen)) return chosen;
        var entry = Find(list, name) ?? (common != null ? Find(common.list, name) : null);
        return entry == null ? null : selected[name] = CommonUtility.RandomSelect(entry.objects);
    }

    static ITEM? Find(List<ITEM> items, NAME name) => items.Find(item => item.name == name);
}

/// <summary>The props that every figure can carry: content/character/props.xml.</summary>
public class NPCItemCommon : Component
{
    public List<NPCItem.ITEM> list = [];
}
