using Engine;

/// <summary>A buff with its icon, how long it lasts and how much it gives.</summary>
public class BuffIcon : Component
{
    public int id;
    public string format_for_time = "{0:d2}:{1:d2}", format_for_effect = "{0}%";
    public Label time = null!, effect = null!;
    public Sprite icon = null!;

    protected override void OnEnable() => Refresh();

    public void Refresh() => Refresh(id);

    public void Refresh(int id)
    {
        this.id = id;
        if (GameDatabaseSearch.Buff(id) is not { } buff) return;
        time.Text = string.Format(format_for_time, buff.duration / 60, buff.duration % 60);
        effect.Text = string.Format(format_for_effect, buff.value);
        UIAtlasManager.Instance.Set(icon, buff.resource);
    }
}
