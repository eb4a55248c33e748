using System.Numerics;
using Engine;

/// <summary>
/// Shows one <see cref="Postcard"/> at a time over the whole game, until its time is up or it is skipped.
/// </summary>
public class PostcardScreen : Singleton<PostcardScreen>
{
    public float seconds = 6;
    public SceneObject screen = null!, promise = null!;
    /// <summary>The pictures, which take turns.</summary>
    public List<SceneObject> views = [];
    public Sprite time_bar = null!;
    public Widget strip = null!;

    Postcard? shown, inStrip;
    int nextView;
    float watched;

    protected override void Begin() => BackKey.Locks.Add(() => shown != null);

    /// <returns>False while another is shown.</returns>
    public bool Show(Postcard card)
    {
        if (shown != null) return false;
        shown = card;
        watched = time_bar.Amount = 0;
        for (int i = 0; i < views.Count; i++) views[i].Active = i == nextView;
        nextView = (nextView + 1) % views.Count;
        promise.Active = card.Rewarded;
        screen.Active = true;
        return true;
    }

    public void ShowStrip(Postcard card, Vector2 size)
    {
        inStrip = card;
        strip.Size = size;
        strip.Object.Active = true;
    }

    public void HideStrip(Postcard card)
    {
        if (card == inStrip) strip.Object.Active = false;
    }

    protected override void Update()
    {
        if (shown == null) return;
        watched += Time.Step;
        time_bar.Amount = watched / seconds;
        if (watched < seconds) return;
        shown.EarnedReward?.Invoke();
        Close();
    }

    void OnStrip() => inStrip?.Show();

    void Skip()
    {
        var card = shown;
        Close();
        card?.Skipped?.Invoke();
    }

    void Close()
    {
        var card = shown;
        shown = null;
        screen.Active = false;
        card?.Closed?.Invoke();
    }
}
