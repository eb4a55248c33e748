/*
 * Enabling restarts a clock that Update advances up to the set time, and Show turns its eased
 * share into opacity and scale.
 */
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>An entrance for popups without the common window: one widget fades in while an object grows.</summary>
public class UIPopupOpenSequence : Component
{
    public Widget? main;
    public SceneObject? sub;
    public float time = .25f;
    public Ease ease_type = Ease.Linear;
    public bool use_curve;
    public Curve? curve;

    float _passed = float.MaxValue;

    protected override void OnEnable() => SettingSequence();

    public void SettingSequence()
    {
        _passed = 0;
        Show();
    }

    /// <summary>
    /// Leaves alpha and scale as last shown, without jumping to the end.
    /// </summary>
    public void StopSequence() => _passed = float.MaxValue;

    protected override void Update()
    {
        if (_passed >= time) return;
        _passed += Time.Delta;
        Show();
    }

    void Show()
    {
        // A time of zero counts as complete at the first call.
        float share = time > 0 ? MathF.Min(1, _passed / time) : 1;
        float eased = use_curve && curve != null ? curve.At(share) : ease_type.At(share);
        if (main != null) main.Alpha = MathF.Min(1, eased);
        // Unlike alpha, scale may overshoot: an eased 1.1 gives 1.07.
        if (sub != null) sub.Scale = new Vector3(float.Lerp(.3f, 1, eased));
    }
}
