using Engine;
using static TOWN.BuildingWorkAirport;

namespace TOWN;

/// <summary>A container of the older airport as it stands in the town: a trolley of boxes and a signal.</summary>
public class AirportContainer : Component
{
    const int Shut = 0, Loading = 1, Waiting = 2;

    public Animator animator = null!;
    /// <summary>The three looks of the signal.</summary>
    public SceneObject[] console = [];
    public MODEL_BOX[] boxes = [];

    /// <summary>What it shows, which waits for the plane.</summary>
    [Runtime] public STATE state = STATE.CLOSE;

    public bool HasCheck => Array.Exists(boxes, box => box.check.Active);

    public void Open(STATE shown) => Show(shown, Loading, "out");
    public void Wait() => Show(STATE.DELIVERY, Waiting, "in");

    public void Close()
    {
        Show(STATE.CLOSE, Shut, "in_idle");
        foreach (var box in boxes) box.ShowPlace(open: false);
    }

    void Show(STATE shown, int signal, string motion)
    {
        state = shown;
        foreach (var (index, look) in console.Index()) look.Active = index == signal;
        animator.Play(motion);
    }

    public void Paint(CONTAINER slot, Color asked, Action onClick)
    {
        if (state is not (STATE.REQUEST or STATE.REWARD)) return;
        foreach (var (index, box) in boxes.Index())
        {
            var item = (state == STATE.REQUEST ? slot.requests : slot.rewards).ElementAtOrDefault(index);
            if (item == null) box.ShowPlace(open: false);
            else if (state == STATE.REWARD) box.ShowReward(earned: true, item.complete ? 0 : item.id, onClick);
            else box.ShowOrder(item.complete, !item.complete && BoxCell.Held(item) >= item.Missing.count);
            box.Get<Model>()!.Tint = item is { help_id: not 0 } ? asked : Color.White;
        }
    }
}
