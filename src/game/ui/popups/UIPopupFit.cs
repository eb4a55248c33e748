using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Shrinks a popup's window, which grows in by a <see cref="TweenScale"/>, where the screen is too narrow for it.</summary>
public class UIPopupFit : Component
{
    /// <summary>On both sides together, for the close button that stands out.</summary>
    const int Margin = 48;

    float _fit = 1;

    protected override void LateUpdate()
    {
        if (Get<Widget>() is not { Canvas: { } canvas } window) return;
        float fit = MathF.Min(1, canvas.Width / (window.Size.X + Margin));
        if (fit == _fit) return;
        var growing = Get<TweenScale>()!;
        growing.From *= fit / _fit;
        Object.Scale *= fit / _fit;
        growing.To = new Vector3(_fit = fit);
    }
}
