using Engine;
using TOWN;

/// <summary>Gives every button and switch the common click, unless it has a <see cref="UIEventSound"/> of its own.</summary>
public class UIClickSound : Component
{
    protected override void OnEnable() => Pointer.Ui.Clicked += Sound;
    protected override void OnDisable() => Pointer.Ui.Clicked -= Sound;

    static void Sound(SceneObject clicked)
    {
        bool control = clicked.Get<Button>() is { Interactive: true } || clicked.Get<Toggle>() != null;
        if (control && clicked.Get<UIEventSound>() == null) SoundManager2.Instance.Play(TownGlobalSound.Instance?.button_click.Draw());
    }
}

/// <summary>A sound for something that happens to a widget: the one named, else one of a list, else the common click.</summary>
public class UIEventSound : Component
{
    public enum Trigger { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease, Custom, OnEnable, OnDisable }

    public string clip_id = "";
    public SoundList? list;
    public Trigger trigger;

    public void Play() =>
        SoundManager2.Instance.Play(clip_id != "" ? SoundManager2.Instance.FindClip(clip_id)
            : (list ?? TownGlobalSound.Instance?.button_click)?.Draw());

    void OnClick() => Touched(Trigger.OnClick);
    void OnHover(bool over) => Touched(over ? Trigger.OnMouseOver : Trigger.OnMouseOut);
    void OnPress(bool down) => Touched(down ? Trigger.OnPress : Trigger.OnRelease);

    void Touched(Trigger how)
    {
        if (how == trigger && Enabled && Get<Button>() is not { Interactive: false }) Play();
    }

    protected override void OnEnable()
    {
        if (trigger == Trigger.OnEnable) Play();
    }

    protected override void OnDisable()
    {
        if (trigger == Trigger.OnDisable && !Object.Active) Play();
    }
}
