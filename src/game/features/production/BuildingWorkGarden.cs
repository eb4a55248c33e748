using Engine;
using USER;

namespace TOWN;

/// <summary>A bed of earth. One piece of a harvest is carried onto it and grows into three, which a basket brings in.</summary>
public class BuildingWorkGarden : BuildingWorkField
{
    const int Pieces = 3;
    /// <summary>It grows so many times as long as the harvest workshop takes.</summary>
    const int Slowness = 10;

    /// <summary>What stands in the bed while a crop grows, and when it is ripe.</summary>
    public SceneObject sprouts = null!, crops = null!;

    int _crop;
    long _time;
    bool _ripe;

    static long Now => SyncTimeControl.Instance.date_time_now;

    bool Growing => _crop > 0 && Now < _time;
    bool Ripe => _crop > 0 && Now >= _time;

    public override bool IsSerialize() => true;
    public override bool HoldsSomething => _crop > 0;
    public override void Save(IData stream) => stream.AddNumber("crop", _crop).AddNumber("time", _time);
    public override void Load(IData stream) => (_crop, _time) = (stream.GetInt("crop") ?? 0, stream.GetLong("time") ?? 0);

    public override void Load()
    {
        base.Load();
        Show();
    }

    public override void Visit() => Load();

    protected override void Update()
    {
        if (Ripe != _ripe) Show();
    }

    void Show()
    {
        _ripe = Ripe;
        (sprouts.Active, crops.Active) = (Growing, _ripe);
        if (_ripe && SceneTown.owner) SceneTownWidget.Instance.Add("building_check", Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
        else SceneTownWidget.Instance.Remove(Object);
    }

    public override SceneObject? OpenPopup()
    {
        if (Growing) return OpenWait();
        var board = UIPopupRoot.Activate<UIPopupField>("town_field")!;
        if (_ripe) board.OpenHarvest();
        else
        {
            board.SetList([.. ((BuildingProductData)building.data!).products.Select(Crop)]);
            board.onToolTip = ShowOrigin;
            board.OpenCrop();
        }
        return board.Object;
    }

    static void ShowOrigin(SceneObject slot)
    {
        int id = slot.GetBelow<UICropItem>()!.Object.Id();
        UIWidgetToolTip.Instance.ShowRecipe(id, slot);
        // Whoever has some may hold it for a while before he carries it.
        if (AssetHelper.GetCount(id) > 0) UIWidgetToolTip.Instance.ActiveGauge(false);
    }

    static UIPopupField.ITEM Crop(int id) =>
        new(id, AssetHelper.GetCount(id), AssetHelper.GetResource(id), @lock: UserHelper.GetRank() < AssetHelper.GetRank(id));

    SceneObject OpenWait()
    {
        var popup = UIPopupQuickTime.Popup();
        popup.Open(_time, TimeControl.Instance.toCash, Ripen, building.data!.name,
            Localization.Format("garden.grows", Pieces, AssetHelper.GetName(_crop)), AssetHelper.GetResource(_crop), 0,
            cash => Cash.Log(cash, "텃밭 즉시완료", _crop, this));
        return popup.Object;
    }

    void Ripen()
    {
        _time = Now;
        Save(true);
    }

    /// <summary>A crop of the board is over the bed.</summary>
    public void Plant(SceneObject item)
    {
        int id = item.Id();
        if (_crop > 0) return;
        if (AssetHelper.GetCount(id) < 1)
        {
            UIToast.Message(Localization.Get("mine.no_item"));
            return;
        }
        GameEvent.Use(id, 1);
        (_crop, _time) = (id, Now + GameDatabaseSearch.Recipe(id)!.make_time * Slowness * TimeSpan.TicksPerSecond);
        Change();
    }

    /// <summary>The basket is over the bed.</summary>
    public void Harvest(SceneObject basket)
    {
        if (!Ripe) return;
        if (User.me.barn.GetCount() >= User.me.info.GetBarnCapacity())
        {
            UIToast.Message(Localization.Get("374 The barn is full."));
            return;
        }
        int crop = _crop;
        _crop = 0;
        GameEvent.Obtain(crop, Pieces, UITools.GetPosition(Object));
        GameEvent.Publish(GameEvent.BEHAVIOUR.GOOD_OBTAIN_IN_FACTORY, count: 1);
        Change();
    }

    void Change()
    {
        Show();
        building.Object.PunchScale(new(.2f), .3f);
        SoundManager2.Instance.Play("upgrade_1");
        Save(true);
    }
}
