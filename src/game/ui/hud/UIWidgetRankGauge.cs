using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A gauge that runs after the record: it fills at a steady pace and stops at each new rank until that has been celebrated.</summary>
public abstract class UIWidgetRankGauge : Component
{
    const float RanksPerSecond = .5f;

    /// <summary>The rank less one, plus the share of the way to the next.</summary>
    protected double rank_value;

    (int Rank, int Exp) _seen;
    double _end;
    int _shownRank;
    /// <summary>Whose record it shows. Just after a journey that is still the map before.</summary>
    int _map;
    SceneObject? _celebration;

    /// <summary>What the record says. It is read in every frame.</summary>
    protected abstract (int Rank, int Exp) Record { get; }
    protected abstract double Progress { get; }
    protected virtual bool MayCelebrate => Quiet.MayOpen;
    /// <summary>It goes on in a friend's town.</summary>
    protected virtual bool Travels => false;
    /// <summary>The rank that the player has seen last. Those above it are still to be celebrated.</summary>
    protected virtual int Known => _shownRank;

    protected abstract void Show(int rank, float share);
    /// <summary>The popup that the gauge waits for, if there is one.</summary>
    protected abstract SceneObject? Celebrate(int rank);

    protected override void Awake()
    {
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => Return()).AddTo(this);
        GameEvent.Receive(CHANGE_LANGUAGE).Subscribe(_ => Paint()).AddTo(this);
        Reset();
    }

    /// <summary>At home again, or on the other map: what could not be celebrated before is celebrated now.</summary>
    void Return()
    {
        if (Record.Rank <= Known)
        {
            Reset();
            return;
        }
        (_seen, _end, _shownRank, _map) = (Record, Progress, Known, SceneTown.map_id);
        rank_value = Math.Clamp(rank_value, _shownRank - 1, _shownRank);
        Paint();
    }

    /// <summary>Shows the record at once.</summary>
    public void Reset()
    {
        (_seen, _map) = (Record, SceneTown.map_id);
        rank_value = _end = Progress;
        _shownRank = (int)rank_value + 1;
        Paint();
    }

    void Paint() => Show(_shownRank, (float)Math.Min(1, rank_value + 1 - _shownRank));

    protected override void Update()
    {
        if (!SceneTown.done || !Travels && !(SceneTown.owner && SceneTown.map_id == _map) || _celebration != null && _celebration.Active) return;
        _celebration = null;
        if (_seen != Record)
        {
            (_seen, _end) = (Record, Progress);
            if (_end <= rank_value && Record.Rank <= _shownRank) Reset();
        }
        if (rank_value >= _shownRank)
        {
            if (!MayCelebrate) return;
            _celebration = Celebrate(++_shownRank);
        }
        else if (rank_value < _end) rank_value = Math.Min(rank_value + RanksPerSecond * Time.Delta, Math.Min(_end, _shownRank));
        else return;
        Paint();
    }

    protected bool CaughtUp => rank_value >= _end;
}

/// <summary>The player's level and experience.</summary>
public class UIWidgetPlayerInfo : UIWidgetRankGauge
{
    public Label level = null!, exp_value = null!, player_name = null!;
    public Sprite exp_gauge = null!;
    public Slider bar = null!;

    protected override (int, int) Record => (User.me.info.Rank, User.me.info.Exp);
    protected override double Progress => GetPercent(User.me.info);
    protected override bool Travels => true;

    protected override void Awake()
    {
        base.Awake();
        GameEvent.Receive(EXP_UPDATE).Subscribe(_ => Reset()).AddTo(this);
        GameEvent.onPageCenterOpen.Subscribe(_ => player_name.Text = User.me.info.Name).AddTo(this);
    }

    public static double GetPercent(Info info) =>
        info.Rank - 1 + (UserHelper.GetRankData(info.Rank).exp_total is > 0 and var total ? Math.Clamp(info.Exp / (double)total, 0, .9999) : 0);

    protected override void Show(int rank, float share)
    {
        level.Text = $"{rank}";
        exp_value.Text = rank < UserHelper.GetRankMax() ? $"{share * 100:0.0}%" : Localization.Get("218 MAX");
        player_name.Text = User.me.info.Name;
        exp_gauge.Amount = bar.Value = share;
        if (CaughtUp) (Temp.me.info.Rank, Temp.me.info.Exp) = Record;
    }

    protected override SceneObject? Celebrate(int rank) => UIPopupRankup2.Execute(rank);

    /// <summary>What a position of the gauge is in experience, and how much the next level takes, both counted from the first.</summary>
    public static void GetExpValue(double value, out int exp, out int total)
    {
        var level = UserHelper.GetRankData((int)value + 1);
        exp = level.exp + (int)(value % 1 * level.exp_total);
        total = level.exp + level.exp_total;
    }

    public void OnViewLevelDetail(SceneObject target)
    {
        UIWidgetToggleViewer.Instance.Open(target, new(0, -52, 0));
        UIWidgetToggleViewer.Instance.view_level_exp();
    }
}

/// <summary>The rank of the town on this map, which grows with what stands in it.</summary>
public class UIWidgetTownRank : UIWidgetRankGauge
{
    const float Grown = 1.1f, GrowSeconds = .3f, RestBeforeShrinking = 1;

    /// <summary>Stands out while it fills.</summary>
    public SceneObject gauge = null!;

    bool _isGrown;

    static List<DecoScoreData> Ranks => GameDatabase.Instance.deco_scores;

    protected override (int, int) Record => (UserHelper.GetTownRank(), UserHelper.GetTownExp());
    protected override bool MayCelebrate => base.MayCelebrate || Quiet.IsFree && !UI.Flights.UnderWay && Chapter.AwaitsTownRank;
    protected override int Known => Math.Max(1, UserHelper.GetTownRank(Temp.me.info, null));

    // A rank once reached is kept, although its buildings have gone into storage.
    protected override double Progress => Ranks.FindLast(static row => row.rank <= UserHelper.GetTownRank()) is not { } row ? 0
        : row.rank - 1 + (row.exp_total > 0 ? Math.Clamp((UserHelper.GetTownExp() - row.exp) / (double)row.exp_total, 0, .9999) : 0);

    protected override void Show(int rank, float share)
    {
        if (Ranks.Find(row => row.rank == rank) is not { } row) return;
        int total = row.exp + row.exp_total, exp = CaughtUp ? UserHelper.GetTownExp() : row.exp + (int)(share * row.exp_total);
        Object.GetWidgetHelper().SetAtlasImage("img_icon_back", row.back_resource).SetAtlasImage("img_icon_front", row.front_resource)
            .SetText("txt_rank", row.name).SetSlider("slider_style", row.exp_total > 0 ? (float)exp / total : 1)
            .SetText("txt_value", row.exp_total > 0 ? $"{exp:N0}/{total:N0}" : Localization.Get("218 MAX"))
            .SetAtlasImage("img_map", $"icon_map{SceneTown.map_id}");
        if (_isGrown == CaughtUp) GrowGauge(!CaughtUp);
        UserHelper.SetTownExp(Temp.me.info, exp, null);
        UserHelper.SetTownRank(Temp.me.info, rank, null);
    }

    void GrowGauge(bool grow)
    {
        _isGrown = grow;
        gauge.KillTweens();
        gauge.ScaleTo(grow ? Grown : 1, GrowSeconds).Eased(Ease.OutQuad).Delayed(grow ? 0 : RestBeforeShrinking);
    }

    protected override SceneObject? Celebrate(int rank) => UIPopupRoot.Instance.Open("town_next_styleup", rank);

    /// <summary>The badge shows how far the town has come, and what lies ahead.</summary>
    public void OnViewTownRankDetail(SceneObject target)
    {
        if (!SceneTown.owner || UIPopupRoot.Instance.IsOpen()) return;
        if (SceneTown.Instance.IsPlacing) UIToast.Message(Localization.Get("435 This is not possible now."));
        else UIPopupRoot.Instance.Open(UIPopupTownRank.Layout);
    }

    public void OnPopupOpen()
    {
        if (SceneTown.owner && !UIPopupRoot.Instance.IsOpen()) OnPopupOpenFoced();
    }

    public void OnPopupOpenFoced() => UIPopupRoot.Instance.Open("town_map_change");
}
