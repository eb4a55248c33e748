using System.Numerics;
using Engine;
using static RouletteGame;

namespace TOWN;

/// <summary>
/// A wheel of buffs that is flicked by hand. A strong flick is a game, whose winner was drawn beforehand.
/// </summary>
public abstract class UIPopupBuffWheel : UIPopupOfSelection
{
    public enum ITEM_GRADE { LOW = 1, MID, HIGH }

    const float FullTurn = 360;
    /// <summary>A hand that rests so long before it lets go has not flicked.</summary>
    const float FlickSeconds = .1f;
    /// <summary>The share of a slot in which the wheel may stop, so that the pointer never stands on a line.</summary>
    const float StopShare = .8f;

    public ITEM_GRADE[] item_table =
        [ITEM_GRADE.HIGH, ITEM_GRADE.HIGH, ITEM_GRADE.MID, ITEM_GRADE.MID, ITEM_GRADE.LOW, ITEM_GRADE.LOW];
    /// <summary>Degrees for each unit that the hand moves.</summary>
    public Vector2 input_sensitivity = new(2, 2);
    public float input_power_breaking = .5f, min_power_for_game = 20, max_power = 50;
    /// <summary>The wheel that turns, the pointer over it, its blinking lights, and a developer's buttons.</summary>
    public SceneObject root = null!, stop_position = null!, led = null!, overlay = null!;
    public UIRepeater slots = null!;
    public Cheer cheer = null!;

    protected readonly RouletteGame rouletteGame = new();
    protected RouletteGameData rouletteData = new();
    /// <summary>A prize is shown or the wheel is drawn anew.</summary>
    protected bool isPlay;

    Vector2 input_delta, input_power;
    double _flickedAt;
    int _underPointer;

    RouletteAnimator Animator => Object.GetOrAdd<RouletteAnimator>();
    public bool IsPlay => isPlay || Animator.IsPlay;
    float Slot => FullTurn / item_table.Length;

    /// <summary>Takes what a game costs; false when there is none.</summary>
    protected abstract bool Admit();
    protected abstract void OnStopped();
    protected abstract void FillSlot(UIWidgetHelper slot, BuffData buff, bool wins);
    public abstract void MakeWheel();

    protected override void OnEnable() => overlay.Active = PlayerPrefsEx.GetBool(CommandLine.Setting);

    protected override void OnDisable()
    {
        input_power = default;
        isPlay = led.Active = false;
    }

    protected void ShowWheel(RouletteGameData wheel)
    {
        rouletteData = wheel;
        slots.Show(wheel.list.Index(), (slot, entry) =>
        {
            slot.Object.Angles = new(0, 0, -Slot * (entry.Index + 1));
            FillSlot(slot, BuffHelper.Find(entry.Item.buff_id)!, entry.Index == wheel.index);
        });
    }

    protected static string Duration(BuffData buff) => StringUtility.toTime(buff.duration * 60);

    float Degrees(Vector2 movement) => Vector2.Dot(input_sensitivity, movement);

    public void OnDragStart()
    {
        if (!IsPlay) input_power = input_delta = default;
    }

    public void OnDrag(Vector2 delta)
    {
        if (IsPlay) return;
        root.Rotate(new(0, 0, Degrees(delta)));
        // The strongest movement counts: the release cuts the last one short.
        var speed = delta / Pointer.Ui.Current!.Frames;
        if (Time.Now - _flickedAt <= FlickSeconds && Math.Abs(Degrees(speed)) < Math.Abs(Degrees(input_delta))) return;
        input_delta = speed;
        _flickedAt = Time.Now;
    }

    public void OnDragFinish()
    {
        // While the wheel was held the popup may have closed, or another window may have taken the focus.
        if (!Running || Pointer.Ui.Current is { Interrupted: true } || IsPlay || Time.Now - _flickedAt > FlickSeconds) return;
        float strength = -Degrees(input_delta);
        if (strength >= min_power_for_game && Admit()) Spin(-Math.Min(strength, max_power), Slot / 2 * StopShare);
        else input_power = input_delta;
    }

    void Spin(float speed, float error)
    {
        input_power = default;
        isPlay = led.Active = true;
        float angle = Slot * (rouletteData.index + 1) - root.Angles.Z;
        Animator.Play(root, stop_position, (angle + FullTurn) % FullTurn, speed, error, () =>
        {
            led.Active = false;
            SoundManager2.Instance.Play("win_big");
            cheer.Play();
            OnStopped();
        });
    }

    public void OnDebugPlay()
    {
        if (!IsPlay && Admit()) Spin(-Animator.DefaultSpeed, 0);
    }

    public void OnDebugRedraw()
    {
        if (!IsPlay) MakeWheel();
    }

    /// <summary>One step of turning on after a flick that was no game.</summary>
    protected void Coast()
    {
        if (input_power == default) return;
        root.Rotate(new(0, 0, Degrees(input_power)));
        input_power *= 1 - Math.Clamp(input_power_breaking * Time.Delta, 0, 1);
        if (Math.Abs(Degrees(input_power)) < Animator.rotating_min_speed) input_power = default;
    }

    protected override void Update()
    {
        Coast();
        int slot = (int)((root.Angles.Z + Slot / 2) % FullTurn / Slot);
        if (slot != _underPointer) WheelPointer.Flick(stop_position);
        _underPointer = slot;
    }
}

/// <summary>Hands the drags on a wheel to its popup.</summary>
public class WheelGrip : Component
{
    UIPopupBuffWheel Wheel => Object.GetInParents<UIPopupBuffWheel>()!;

    public void OnDragStart() => Wheel.OnDragStart();
    public void OnDrag(Vector2 units) => Wheel.OnDrag(units);
    public void OnDragEnd() => Wheel.OnDragFinish();
}
