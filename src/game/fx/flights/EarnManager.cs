using System.Numerics;
using Engine;
using R3;

namespace UI;

/// <summary>
/// Shows a gain of a currency as a handful of icons that scatter and then fly to its counter, which rises by each one's share as it lands.
/// It stands on the pivot of <see cref="UIPosition"/>.
/// </summary>
public class EarnManager : Component
{
    const int MostIcons = 5;

    /// <summary>The idle icons; more are made when they run out.</summary>
    sealed class Icons(EarnManager manager) : ComponentPool<EarnBase>
    {
        protected override EarnBase CreateInstance() => manager.template.Copy(manager.Object).Get<EarnBase>()!;
    }

    public SceneObject template = null!;

    readonly Icons _icons;

    public EarnManager() => _icons = new(this);

    public static EarnManager Instance { get; private set; } = null!;

    protected override void Awake()
    {
        Instance = this;
        GameEvent.onLoadComplete.Subscribe(_ => Recall()).AddTo(this);
    }

    // The counters have just been taken from the record, which has what is still in the air.
    void Recall() => Flying.ForEach(_icons.Return);

    List<EarnBase> Flying => Object.GetAllBelow<EarnBase>();

    static string? PlaceOf(KZMType currency) => currency switch
    {
        KZMType.Exp => "exp",
        KZMType.BlueStone or KZMType.VipCoin => "cash",
        KZMType.Gold or KZMType.Bell => "coin",
        KZMType.Heart => "heart",
        KZMType.Clover or KZMType.Point or KZMType.ClubCoin => "clover",
        KZMType.DailyCoin => "side_menu",
        KZMType.TownExp => "town_rank",
        _ => null,
    };

    public static bool HasEarn(int id) => PlaceOf((KZMType)id) != null;

    /// <summary>
    /// Without a start (zero) nothing flies and the counter stays: the caller shows the gain in a way of its own.
    /// </summary>
    /// <param name="counts">False when the counter shows the gain already, and the icons only tell of it.</param>
    public static void Create(KZMType type, int count, int value, Vector3 start, Space start_space, bool counts = true)
    {
        if (PlaceOf(type) is not { } place || start == Vector3.Zero) return;
        if (Instance == null)
        {
            if (count > 0 && counts) Arrive(type, count);
            return;
        }
        int share = Math.Max(1, (int)Math.Ceiling(count / (double)MostIcons));
        for (int left = count; left > 0; left -= share)
        {
            var icon = Instance._icons.Rent().SetStart(start, start_space).SetStartEvent(Aim).SetWait(.1f).SetSpeed(640);
            icon.SetAmount(Math.Min(share, left)).SetResource(AssetHelper.GetResource((int)type)).SetComplete(Land).Play();
        }
        Tweens.After(1.7f, PlaySound).For(Instance.Object);

        // The window from which they come may have closed by now, and its purse with it.
        void Aim(EarnBase icon) => icon.SetEnd(UIPosition.Instance.GetLocalPosition(UIPosition.Instance[place]), Space.Self);

        void Land(EarnBase icon)
        {
            if (UIPosition.Instance.Shows(place)) BaseObjectMovement.Sparkle(Instance.Object, icon.Object.Position);
            Instance._icons.Return(icon);
            if (counts) Arrive(type, icon.amount);
        }
    }

    static void PlaySound() => SoundManager2.Instance.Play("pickup_6");

    // The two kinds of experience have bars that follow their own events.
    static void Arrive(KZMType type, int amount)
    {
        if (type is not (KZMType.Exp or KZMType.TownExp)) RaiseCounter(type, amount);
    }

    internal static void RaiseCounter(KZMType type, int amount)
    {
        if (TOWN.SceneTownCurrency.Instance != null) TOWN.SceneTownCurrency.Instance.Add((int)type, amount);
    }
}
