using Engine;
using TOWN;

namespace Game.Tests;

public sealed class Wardrobe
{
    [Fact]
    public void A_prop_replaces_what_a_figure_carries_also_after_a_change_of_clothes()
    {
        World.Reset();
        new SceneObject("pool").Add<GameObjectPool>();
        var figure = TOWN.Characters.Make("model_guest3", null);
        var accessory = figure.Get<NPCAccessory>()!;
        figure.Get<NPCCloth>()!.Change(NPCItem.NAME.SWIM_SUIT);
        Assert.Equal("model_guest3_swim", figure.Get<Model>()!.Src);
        figure.Get<NPCCloth>()!.Reset();

        accessory.Equip(NPCItem.PART.HAND_RIGHT, NPCItem.NAME.JUICE);
        var glass = Assert.Single(figure.FindDeep("HAND_RIGHT")!.Children);
        Assert.False(figure.FindDeep("OWN_HAND_RIGHT")!.Active);
        accessory.Unequip(NPCItem.PART.HAND_RIGHT);
        Assert.True(figure.FindDeep("OWN_HAND_RIGHT")!.Active);
        accessory.Equip(NPCItem.PART.HAND_LEFT, NPCItem.NAME.JUICE);
        Assert.Same(glass, Assert.Single(figure.FindDeep("HAND_LEFT")!.Children));
    }
}
