using System.Collections;
using Engine;
using QelJSON.Convert;
using TOWN.ALCHEMY;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The tent: stored buildings become daily coins and one prize.</summary>
public class UIPopupAlchemyBuilding : UIPopupBrewing
{
    const int DailyCoin = (int)KZMType.DailyCoin;

    public UIAlchemyIngotSelector ingot = null!;
    public SceneObject light_object = null!;

    protected override int BuildingId => BuildingIds.AlchemyTent;
    protected override GameEvent.BEHAVIOUR Opened => POPUP_POND_OPEN;
    protected override string Icon => "icon_GuideMao1_01";
    protected virtual IEnumerable<Shelf> Shelves => [Shelf.Normal];

    protected override IEnumerable<ITEM_DATA> MakeDataList() => Shelves.SelectMany(shelf =>
        shelf.Buildings.Select(data => new ITEM_DATA(data.id, shelf.Count(data.id), data, shelf.Key)));

    protected override int PointsOf(DATA pick) => AlchemyRoll.GetBuildingExp(pick.id, pick.count);
    protected override Color ColorOf(List<DATA> picks) =>
        Tent.GetColor(AlchemyRoll.RowOf(picks.Sum(PointsOf)).resource);

    protected override string Outlook(List<DATA> picks) =>
        Localization.Format("alchemy.brings", WithBuffs(AlchemyRoll.CoinsFor(picks.Sum(PointsOf), ingot.Bonus)));

    protected override bool CheckCount(List<DATA> picks) =>
        base.CheckCount(picks) && (ingot.IngotID == 0 || AssetHelper.GetCount(ingot.IngotID) > 0);

    public override void OnReset()
    {
        base.OnReset();
        ingot.ReleaseIngot();
    }

    protected override bool CloseOwnPanel() => !OPTION.OptionFlow.CloseFirst(ingot.main);

    protected override void Pay(CostData price)
    {
        base.Pay(price);
        LogChange(GOLD_USE, (int)price.type, price.count);
    }

    protected override IEnumerator Settle(List<DATA> picks, bool force_perpect)
    {
        GameEvent.Publish(ALCHEMY_PLAY, count: 1);
        var roll = AlchemyRoll.Draw(picks.Sum(PointsOf), force_perpect, ingot.Bonus, ref Tent.special_limit);
        int drawn = roll.Coins;
        roll = roll with { Coins = WithBuffs(drawn) };
        bool withIngot = ingot.IngotID > 0;
        if (withIngot) Change(ingot.IngotID, 1, obtained: false);
        GameEvent.Publish(roll.IsPerfect ? ALCHEMY_RESULT_PERPECT : ALCHEMY_RESULT_NORMAL, count: 1);
        TakeMaterial(picks);
        Change(DailyCoin, roll.Coins, obtained: true);
        Change(roll.Prize.id, roll.Prize.count, obtained: true);
        Tent.AddExp(roll.Points);
        return Show(roll, raised: withIngot || roll.Coins > drawn);
    }

    void Change(int id, int count, bool obtained)
    {
        var behaviour = AssetHelper.GetBehaviour(id, obtained);
        GameEvent.Publish(behaviour, id == DailyCoin ? 0 : id, count);
        LogChange(behaviour, id, count);
    }

    void LogChange(GameEvent.BEHAVIOUR behaviour, int id, int count) => Log(Entry($"{behaviour}")
        .AddNumber("count", count).AddNumber("total", AssetHelper.GetCount(id)).AddClass(this).AddID(id));

    void TakeMaterial(List<DATA> picks)
    {
        foreach (var pick in picks) new Shelf(pick.key).Add(pick.id, -pick.count);
        UIPopupShopStorage.ForgetDeparted();
        var used = picks.GroupBy(pick => pick.id).ToDictionary(kind => kind.Key, kind => kind.Sum(pick => pick.count));
        Log(Entry("BUILDING_USE").AddString("data", JsonConverter.ToJSON(used))
            .AddString("total", JsonConverter.ToJSON(used.Keys.ToDictionary(id => id, AssetHelper.GetCount))));
    }

    IEnumerator Show(AlchemyRoll roll, bool raised)
    {
        UIAlchemyMergeAnimation.PlayNpcAni(Tent);
        Tent.SetPlaneColor(roll.Row.resource);
        Tent.PlayStepParticle(roll.Row.resource);
        yield return 1.5f;
        SoundManager2.Instance.Play("vortex_1");
        Tent.PlayClickParticle();
        yield return 2.5f;
        light_object.Active = true;
        SoundManager2.Instance.Play("brew_light");
        yield return .5f;
        Tent.SetPlaneColor(1);
        Tent.StopStepParticle();
        UIAlchemyMergeAnimation.PlayNpcRewardAni();
        yield return 1.5f;
        light_object.Active = false;
        var dialog = UIPopupReward.Popup().Add(DailyCoin, roll.Coins).Add(roll.Prize)
            .SetAdditionalTextEffect(roll.Praise);
        yield return ShowRewards(raised ? dialog.AddBuffMark(DailyCoin) : dialog);
        UIAlchemyMergeAnimation.StopNpcAni();
        yield return Reopen();
    }

    protected virtual IEnumerator Reopen()
    {
        Open(work);
        yield break;
    }
}
