namespace TOWN;

/// <summary>The inn's window: a greeting and nothing to do.</summary>
public class UIPopupInn : UIPopupOfSelection
{
    public void Open() => Begin();
}
