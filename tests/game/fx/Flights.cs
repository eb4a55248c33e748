using System.Numerics;
using Engine;
using R3;
using UI;

namespace Game.Tests;

public class Flights
{
    static readonly Vector3 Middle = new(640, 360, 0);

    readonly TOWN.SceneTownCurrency _counters;

    public Flights()
    {
        World.Reset();
        SceneFiles.Place("scenes/ui", Scene.Active);
        _counters = new SceneObject("counters").Add<TOWN.SceneTownCurrency>();
        World.Step();
        BaseObjectMovement.Reset();
    }

    static void Run(float seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    [Theory]
    [InlineData(3, new[] { 1, 1, 1 })]
    [InlineData(6, new[] { 2, 2, 2 })]
    [InlineData(101, new[] { 17, 21, 21, 21, 21 })]
    [InlineData(0, new int[0])]
    public void A_counter_rises_by_the_shares_as_they_land(int gain, int[] shares)
    {
        var landed = new List<int>();
        _counters.coin.Pairwise().Subscribe(step => landed.Add(step.Current - step.Previous));
        EarnManager.Create(KZMType.Gold, gain, 0, Middle, Space.Self);
        Run(1);
        Assert.Empty(landed);
        Run(3);
        Assert.Equal(shares, landed.Order());
        Assert.Empty(World.FindAll<EarnBase>());
    }

    [Fact]
    public void A_gain_that_is_booked_first_and_shown_later_is_counted_once()
    {
        EarnManager.Create(KZMType.Gold, 40, 0, Vector3.Zero, Space.Self);
        Assert.Equal(0, _counters.coin.Value);
        EarnManager.Create(KZMType.Gold, 40, 0, Middle, Space.Self);
        Run(4);
        Assert.Equal(40, _counters.coin.Value);
    }

    [Fact]
    public void Goods_leave_one_after_another_and_are_told_when_they_land()
    {
        int good = GameDatabase.Instance.recipes.First(recipe => recipe.storage).id;
        var told = new List<string>();
        GameEvent.Receive().Subscribe(e => told.Add($"{Time.Now:0.0} {e.behaviour} {e.count}"));
        BaseObjectMovement.BARN_ANIM_USE = false;
        BaseObjectMovement.rewardCreate(KZMType.Recipe, 2, good, Middle, Space.Self);
        BaseObjectMovement.rewardCreate(KZMType.Recipe, 5, good, Middle, Space.Self);
        BaseObjectMovement.rewardCreate(KZMType.Recipe, 7, good, Vector3.Zero, Space.Self);
        Assert.Equal(["x2", "x5"], World.FindAll<ObtainObjectMovement>().Select(flight => flight.text.Text).Order());
        Run(.2f);
        BaseObjectMovement.rewardCreate(KZMType.Recipe, 4, good, Middle, Space.Self);       // of another deed
        Run(3);
        Assert.Equal(["0.0 GOODS_MOVE 0", "0.0 STORAGE_UPDATE 7", "0.2 GOODS_MOVE 0",
            "0.9 STORAGE_UPDATE 2", "1.1 STORAGE_UPDATE 4", "1.7 STORAGE_UPDATE 5"], told);
        Assert.Empty(World.FindAll<BaseObjectMovement>());
        // Those have left: a later one does not wait for them.
        BaseObjectMovement.rewardCreate(KZMType.Recipe, 3, good, Middle, Space.Self);
        Run(1);
        Assert.Empty(World.FindAll<BaseObjectMovement>());
        Assert.Equal((22, 0), (UI.GameObjectPool.Instance.pool.Count, Log.Errors));
    }

    [Fact]
    public void A_ticket_for_a_buff_flies_from_where_it_was_bought()
    {
        int ticket = GameDatabase.Instance.buffs[0].id;
        new SceneObject("receiver").Add<TOWN.GameEventReceive>();
        World.Step();
        GameEvent.Obtain(ticket, 2, Middle);
        Assert.Equal((2, "x2"), (AssetHelper.GetCount(ticket), World.FindAll<ObtainObjectMovement>().Single().text.Text));
        Run(3);
        Assert.Empty(World.FindAll<BaseObjectMovement>());
    }
}
