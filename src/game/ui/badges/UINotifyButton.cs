using Engine;

/// <summary>
/// A count on a button. This is the older kind of mark: none of them counts anything since there is a badge tree.
/// </summary>
public abstract class UINotifyButton : Component
{
    const int MostShown = 999;

    public SceneObject? badge;
    public Label? count;
    /// <summary>It refreshes whenever it appears.</summary>
    public bool onEnable;

    public abstract void OnNotify();

    protected override void OnEnable()
    {
        if (onEnable) OnNotify();
    }

    public void OnGameEventNotify(string tag, int id, int count, int[] args)
    {
        if (tag == GameEventTag.UPDATE_NOTIFY) OnNotify();
    }

    public void SetCount(int count)
    {
        if (badge == null) return;
        badge.Active = count > 0;
        if (count > 0 && this.count != null) this.count.Text = count > MostShown ? "..." : $"{count}";
    }
}

public class UINotifyShipUpgrade : UINotifyButton
{
    public int GetCount() => 0;
    public override void OnNotify() => SetCount(GetCount());
}

/// <summary>Refreshes whenever it appears, whatever <see cref="UINotifyButton.onEnable"/> says.</summary>
public class UINotifyBadge : UINotifyButton
{
    public int GetCount() => 0;
    public override void OnNotify() => SetCount(GetCount());
    protected override void OnEnable() => OnNotify();
}

public class UINotifyCrew : UINotifyBadge;
public class UINotifyTrainer : UINotifyBadge;
public class UINotifyUpgrade : UINotifyBadge;

/// <summary>Stays as its layout has it.</summary>
public class UINotifyActivity : UINotifyButton
{
    public override void OnNotify() { }
}

public class UINotifyMaster : UINotifyActivity;

public class UINotifyPlayAnimation : Component
{
    public void OnPlay()
    {
        if (Get<ClipPlayer>() is not { } player) return;
        player.Stop();
        player.Play();
    }
}
