using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A popup's window, which grows in by a <see cref="TweenScale"/>. Meanwhile it takes no press, so that nothing is bought unseen. It ends smaller
/// where the screen is too narrow for it.
/// </summary>
public class UIPopupWindow : Component
{
    /// <summary>On both sides together, for the close button that stands out.</summary>
    const int Margin = 48;

    /// <summary>Lies over all its buttons.</summary>
    public SceneObject shield = null!;
    /// <summary>Of another colour over another popup, so that the two windows are told apart.</summary>
    public Sprite? awning;

    float _fit = 1;

    /// <summary>The height of its lower edge over that of the screen.</summary>
    public float Foot => UITools.GetPosition(Object).Y + Get<Widget>()!.Rect.Y0 * _fit;

    protected override void OnEnable()
    {
        shield.Active = true;
        Pointer.Renew(Object);      // the question before may have stood here too
        if (awning != null) awning.Image = UIPopupBlock.Stacked ? "awning_second" : "awning";
    }

    protected override void LateUpdate()
    {
        var growing = Get<TweenScale>()!;
        shield.Active = growing.Playing;
        if (Get<Widget>() is not { Canvas: { } canvas } window) return;
        float fit = MathF.Min(1, canvas.Width / (window.Size.X + Margin));
        if (fit == _fit) return;
        growing.From *= fit / _fit;
        Object.Scale *= fit / _fit;
        growing.To = new Vector3(_fit = fit);
    }
}
