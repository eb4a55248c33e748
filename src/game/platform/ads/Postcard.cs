using R3;

/// <summary>Our advertisement: a few seconds of a postcard from the island. It is loaded, then shown once.</summary>
public class Postcard(bool rewarded)
{
    static readonly TimeSpan LoadTime = TimeSpan.FromSeconds(1);

    public Action? Loaded, Opening, FailedToShow, EarnedReward, Closed;
    /// <summary>Follows a close after which no reward can come.</summary>
    public Action? Skipped;
    public Action<string>? FailedToLoad;

    IDisposable? loading;

    public bool Rewarded => rewarded;
    public bool IsLoaded { get; private set; }

    public void Load() => loading = Observable.Timer(LoadTime).Subscribe(_ =>
    {
        IsLoaded = PostcardScreen.Instance != null && PostcardScreen.Instance.views.Count > 0;
        if (IsLoaded) Loaded?.Invoke();
        else FailedToLoad?.Invoke("No fill");
    });

    public void Show()
    {
        IsLoaded = false;
        if (PostcardScreen.Instance.Show(this)) Opening?.Invoke();
        else FailedToShow?.Invoke();
    }

    public void Destroy()
    {
        loading?.Dispose();
        IsLoaded = false;
        if (PostcardScreen.Instance != null) PostcardScreen.Instance.HideStrip(this);
    }
}
