using System.Collections;
using Engine;
using R3;

/// <summary>A place in the game where advertisements of one kind are shown.</summary>
public class BaseAdvertisement : Component
{
    public virtual void Initialize() { }

    /// <summary>Loads once when wishes have come and then ceased for half a minute.</summary>
    protected void LoadWhenQuiet(Observable<bool> wishes, Action load)
    {
        const int QuietMilliseconds = 30_000;
        wishes.Bursts(QuietMilliseconds).Subscribe(_ => load()).AddTo(this);
    }
}

/// <summary>Starts the placements when the first town has loaded, one in each frame.</summary>
public class Advertisements : Component
{
    public List<BaseAdvertisement> items = [];

    bool isInitialize;

    protected override void Start() =>
        GameEvent.onLoadComplete.Where(_ => !isInitialize).Subscribe(_ => InitializeAdmob()).AddTo(this);

    // Postcards know nothing about the player, so there is no consent to pass on.
    void InitializeAdmob()
    {
        isInitialize = true;
        StartRoutine(_Initialize());
    }

    IEnumerator _Initialize()
    {
        foreach (var placement in items.Where(item => item != null))
        {
            placement.Initialize();
            yield return null;
        }
    }
}
