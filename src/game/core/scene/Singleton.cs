using Engine;

/// <summary>
/// A component of which there is one for the whole run: the first to wake stays, also when scenes change; every later one destroys its
/// object.
/// </summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    /// <summary>Equals null before the first has woken.</summary>
    public static T Instance { get; private set; } = null!;

    protected sealed override void Awake()
    {
        if (Instance != null)
        {
            Object.Destroy();
            return;
        }
        Instance = (T)this;
        CommonUtility.DontDestroyOnLoad(Object);
        Begin();
    }

    /// <summary>Runs once, when this is the one that stays.</summary>
    protected virtual void Begin() { }
}
