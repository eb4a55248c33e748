namespace TOWN;

/// <summary>The popup of the staff house.</summary>
public class UIPopupStaff : UIPopupOfSelection
{
    public StaffDesk desk = null!;

    public void Open()
    {
        desk.Open(this);
        Begin();
    }

    public override void Close()
    {
        desk.Close();
        base.Close();
    }
}
