using System.Collections;
using Engine;

namespace TOWN;

/// <summary>Marks the guest in a slot who is making up a review. No building asks for one.</summary>
public class NPCWidgetGuestReview : NPCWidget
{
    [Runtime] public long id;
    [Runtime] public int slot;

    public void Set(long id, int slot, float sec)
    {
        this.id = id;
        this.slot = slot;
        StartRoutine(_Check(sec));
    }

    static IEnumerator _Check(float sec)
    {
        yield return sec;
    }
}

public class NPCWidgetGuestReviewComplete : NPCWidgetGuestReview
{
    public Label text = null!;

    public void Set(long id, int slot, string value, float sec)
    {
        text.Text = value;
        Set(id, slot, sec);
    }
}

public class NPCWidgetOutBreak : NPCWidget
{
    public Label label = null!;
}

/// <summary>Keeps an object that is no bubble at the size of the bubbles.</summary>
public class NPCWidgetScale : Component
{
    protected override void LateUpdate()
    {
        if (SceneTown.Instance != null) Object.Scale = SceneTownWidget.Instance.Scale;
    }
}
