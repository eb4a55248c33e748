using static GameEvent.BEHAVIOUR;

namespace Game.Tests;

public class Balances : PlayerFixture
{
    [Theory]
    [InlineData(10002, "USER_Info")]
    [InlineData(10009, "USER_Info")]
    [InlineData(10010, "USER_Info")]
    [InlineData(33018, "USER_Barn")]
    [InlineData(40308, "USER_Barn2")]
    [InlineData(73001, "USER_Barn2")]
    [InlineData(54108, "USER_Building")]
    public void A_count_stays_between_nothing_and_the_largest_number(int id, string holder)
    {
        int After(int change)
        {
            AssetHelper.AddCount(id, change);
            return AssetHelper.GetCount(id);
        }
        Cases.Hold((After(300), 300), (After(-100), 200), (After(int.MaxValue), int.MaxValue), (After(int.MinValue), 0));
        Assert.Equal([holder], Me.GetList().Where(part => part.isChanged).Select(part => part.GetKey()));
    }

    [Theory]
    [InlineData(10007)]
    [InlineData(1010002)]
    [InlineData(39999)]
    [InlineData(61001)]
    public void What_has_no_holder_is_ignored(int id)
    {
        AssetHelper.AddCount(id, 5);
        AssetHelper.SetCount(id, 5);
        Assert.Equal((0, false, true), (AssetHelper.GetCount(id), Me.HasChanged(), AssetHelper.CheckCurrency(id, 9)));
    }

    [Fact]
    public void Experience_carries_over_levels_and_stops_at_the_top()
    {
        (int, int) After(int exp)
        {
            AssetHelper.AddCount(KZMType.Exp, exp);
            return (Me.info.Rank, Me.info.Exp);
        }
        static int Step(int level) => UserHelper.GetRankData(level).exp_total;
        int top = UserHelper.GetRankMax();
        Cases.Hold((After(Step(1)), (2, 0)), (After(Step(2) + Step(3) + 3), (4, 3)), (After(int.MaxValue), (top, 0)), (After(5), (top, 0)));
    }

    [Fact]
    public void A_full_barn_refuses_goods_but_neither_materials_nor_the_mines_tools()
    {
        AssetHelper.SetCount(33018, Me.info.GetBarnCapacity() - 1);
        Assert.True(AssetHelper.CheckStorage(33001));
        AssetHelper.AddCount(33001, 1);
        Cases.Hold((AssetHelper.CheckStorage(33001), false), (AssetHelper.CheckStorage(40001), true),
            (AssetHelper.CheckStorage(40308), true), (AssetHelper.CheckStorage(10002), true));
        Me.info.Barn++;
        Assert.True(AssetHelper.CheckStorage(33001));
    }

    [Fact]
    public void An_exact_balance_pays()
    {
        Me.info.VipCoin = 3;
        Cases.Hold((AssetHelper.CheckCurrency(KZMType.VipCoin, 3), true), (AssetHelper.CheckCurrency(KZMType.VipCoin, 4), false));
    }

    [Fact]
    public void A_box_gives_only_what_suits_the_player()
    {
        GameDatabase.Instance.item_boxs =
            [.. new[] { 33018, 33005, 39999, 10002 }.Select(id => new ItemBoxData { id = 61001, item_id = id, rate = 10 })];
        Assert.Equal([10002, 33018], Enumerable.Range(0, 200).Select(_ => AssetHelper.SelectID(1, 61001)).Distinct().Order());
        Cases.Hold((AssetHelper.SelectID(1, 61001, [33018, 10002]), 0), (AssetHelper.SelectID(1, 33005), 33005));
    }

    [Fact]
    public void Ids_tell_what_they_are()
    {
        Cases.Hold((AssetHelper.GetBehaviour(10005, false), CLOVER_USE), (AssetHelper.GetBehaviour(120001, true), GOODS_OBTAIN),
            (AssetHelper.GetBehaviour(10009, true), NONE), (AssetHelper.GetCurrencyUpdateBehaviour(40001), STORAGE_UPDATE));
        Cases.Hold((AssetHelper.GetName(33018), "Coconut"), (AssetHelper.GetName(39999), ""), (AssetHelper.GetResource(52094), "building_52094"),
            (IDHelper.GetScreenShotID(" ABCDEFGHIJK "), "fghijkabcde"), (IDHelper.GetScreenShotOwnerID(IDHelper.GetScreenShotID("abc")), "abc"));
    }
}
