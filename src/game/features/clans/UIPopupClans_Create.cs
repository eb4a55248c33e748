using Engine;

namespace TOWN;

/// <summary>The form by which a clan is founded or changed.</summary>
public class UIPopupClans_Create : UIPopupClans.MENU
{
    public CREATE create = new();

    public override string TitleKey => create.IS_MODIFY ? "clans.edit" : "clans.found";

    [Record]
    public class CREATE
    {
        public bool IS_MODIFY;
    }
}
