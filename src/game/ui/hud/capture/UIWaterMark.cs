using Engine;

namespace TOWN;

/// <summary>Signs the pictures that the player takes. It is no part of the interface, which pictures leave out.</summary>
public class UIWaterMark : Component
{
    static UIWaterMark? _instance;

    /// <summary>What it switches on and off.</summary>
    public SceneObject mark = null!;
    public Label owner = null!;

    protected override void Awake() => _instance = this;

    public static void Show(bool shown)
    {
        if (_instance == null) return;
        _instance.mark.Active = shown;
        _instance.mark.Broadcast("OnLocalize");     // hidden, it has not heard of another language
        _instance.owner.Text = $"{UserHelper.GetName()} [{GameSparksContents.Instance.auth.private_tag}]";
    }
}
