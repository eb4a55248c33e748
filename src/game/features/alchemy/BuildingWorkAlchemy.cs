using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>A building of Mao's in which something is brewed while the player looks on from close by.</summary>
public abstract class BuildingWorkBrewing : BuildingWorkFeature
{
    const float CloseUp = 16, GlideSeconds = .3f;

    /// <summary>The town camera's distance before the close-up; null while there is none.</summary>
    float? _distance;

    /// <summary>Where it bubbles.</summary>
    public SceneObject Brew => Object.FindDeep("brew")!;

    protected abstract string Popup { get; }

    public override bool IsSerialize() => true;

    public override SceneObject? OpenPopup()
    {
        if (HasCompletedWork()) return Announce();
        UIPageBase.fast = true;
        var popup = UIPopupRoot.Instance.Open(Popup, this);
        UIPageBase.fast = false;
        return popup;
    }

    public void TurnOnCamera()
    {
        var view = SceneTown.Instance.camera;
        _distance ??= view.ZoomAbsolute;
        view.overlay.Active = view.world_ui.Active = false;
        view.SetZoom(-CloseUp);
        // The view aims at the ground; the brew stands above it.
        var aim = Brew.WorldPosition - view.GetCameraDirection() * (Brew.WorldPosition.Y - Object.WorldPosition.Y);
        view.MoveTo2(aim, GlideSeconds);
    }

    public void TurnOffCamera()
    {
        if (_distance is not { } distance || SceneTown.Instance == null) return;
        _distance = null;
        var view = SceneTown.Instance.camera;
        view.overlay.Active = view.world_ui.Active = true;
        view.SetZoom(-distance);
    }

    /// <summary>An effect that is made when it is first needed, and begins anew.</summary>
    protected Particles Play(ref Particles? kept, string effect)
    {
        if (kept == null) kept = Particles.Make(effect, Brew);
        kept.Object.Active = true;
        kept.Play();
        return kept;
    }

    protected static void Stop(Particles? effect)
    {
        if (effect != null) effect.Stop();
    }
}

/// <summary>Mao's tent turns stored buildings into daily coins. Its rank is also the pot's and the shop's.</summary>
public class BuildingWorkAlchemy : BuildingWorkBrewing
{
    const int FewestToSpecial = 3, MostToSpecial = 6;

    /// <summary>Of a small, a middling and a rich brew.</summary>
    public Color[] colors = [];

    [Runtime] public int rank = 1, exp;
    /// <summary>Rolls of a rich brew that are left until the one sure prize.</summary>
    [Runtime] public int special_limit;

    Model? plane;
    Particles? step, click, idle;

    public AlchemyRankData RankData => RankAt(rank);
    public bool IsTopRank => rank >= Ranks[^1].rank;

    protected override string Popup => "town_alchemy";

    static List<AlchemyRankData> Ranks => GameDatabase.Instance.alchemy_ranks;

    public static AlchemyRankData RankAt(int rank) => Ranks.FindLast(row => row.rank <= rank) ?? Ranks[0];

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        special_limit = Dice.Range(FewestToSpecial, MostToSpecial + 1);
        plane = Model.Make("alchemy_brew", Brew);
        plane.Object.Layer = Object.Layer;
        SetPlaneColor(1);
    }

    public override void Load()
    {
        base.Load();
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => PlayIdleParticle()).AddTo(this);
        PlayIdleParticle();
    }

    public override void Save(IData stream) =>
        stream.AddNumber("rank", rank).AddNumber("exp", exp).AddNumber("special_limit", special_limit);

    public override void Load(IData stream)
    {
        rank = stream.GetInt("rank") ?? 1;
        exp = stream.GetInt("exp") ?? 0;
        special_limit = stream.GetInt("special_limit") ?? 0;
    }

    /// <summary>What is beyond a rank carries into the next; at the top a full gauge begins anew.</summary>
    public void AddExp(int points)
    {
        exp += points;
        while (!IsTopRank && exp >= RankData.exp_max)
        {
            exp -= RankData.exp_max;
            rank = Ranks.Find(row => row.rank > rank)!.rank;
        }
        if (exp >= RankData.exp_max) exp = 0;
    }

    public override void Select()
    {
        base.Select();
        Stop(idle);
    }

    public override void Unselect() => PlayIdleParticle();

    public void PlayIdleParticle()
    {
        if (HasCompletedWork()) Stop(idle);
        else Play(ref idle, "brew_idle").Colors = [GetColor(1), Color.White];
    }

    public Color GetColor(int value) => value is >= 1 and <= 3 ? colors[value - 1] : Color.White;
    public void SetPlaneColor(int value) => plane!.Tint = GetColor(value);
    public void PlayStepParticle(int value) =>
        Play(ref step, "brew").Colors = [GetColor(value), GetColor(value), Color.White];
    public void StopStepParticle() => Stop(step);
    public void PlayClickParticle() => Play(ref click, "brew_burst");
}

/// <summary>Mao's pot, which turns shards into other things. It keeps nothing of its own.</summary>
public class BuildingWorkMaoPot : BuildingWorkBrewing
{
    const string Boil = "pot_boil";

    Particles? steam, burst;

    protected override string Popup => "town_alchemy_pot";

    ClipPlayer Player => Object.GetOrAdd<ClipPlayer>();

    public void PotStart()
    {
        Player.Play(Boil);
        Play(ref steam, "brew");
    }

    public void PotStop()
    {
        Player.Show(Boil, 0);
        Stop(steam);
        Play(ref burst, "brew_burst");
    }

    /// <summary>A puff where Mao vanishes, and one where he turns up again.</summary>
    public void PlaySmoke(System.Numerics.Vector3 from, System.Numerics.Vector3 to)
    {
        foreach (var place in new[] { from, to })
        {
            var puff = Particles.Make("dust", Object).Object;
            puff.WorldPosition = place;
            puff.Destroy(delay: 1);
        }
    }
}

/// <summary>Mao stands by his pot in Sunmere from the level at which his tent opens, whatever the story has said.</summary>
public class NPCMao : NPC
{
    protected override bool IsThere =>
        base.IsThere || SceneTown.map_id == Maps.Sunmere && UserHelper.GetRank() >= BuildingHelper.GetLevel(BuildingIds.AlchemyTent);
}
