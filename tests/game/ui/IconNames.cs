namespace Game.Tests;

public sealed class IconNames
{
    [Fact]
    public void By_rarity_level_and_currency()
    {
        Assert.Equal("e d c b a s d", string.Join(' ', new[] { 0, 150, 200, 399, 400, 599, 600 }.Select(UIIconHelper.GetRare)));
        Assert.Equal("icon_rank_1", UIIconHelper.Level(0));
        Assert.Equal("icon_coin", UIIconHelper.Cost(KZMType.Gold, 0));
        Assert.Equal("", UIIconHelper.Cost(KZMType.Buff, 0));
        var names = Enumerable.Range(1, 6).SelectMany(n => (string[])[UIIconHelper.Level(n), UIIconHelper.FIsh(n)])
            .Concat(Enum.GetValues<KZMType>().Select(type => UIIconHelper.Cost(type, 30001))).Where(name => name != "");
        Assert.All(names, name => Assert.True(Engine.Atlas.Main.Has(name), name));
    }
}
