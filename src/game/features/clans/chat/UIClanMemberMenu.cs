using Engine;

namespace TOWN;

/// <summary>What can be done about a member who was tapped in the chat or in the log. It opens beside him.</summary>
public class UIClanMemberMenu : Component
{
    const float Margin = 25;

    public UIClanGradePanel grades = null!;
    /// <summary>Covers the screen while the menu is open: a tap beside it closes it.</summary>
    public SceneObject close_area = null!;
    public Widget background = null!;
    public Label title = null!;
    public SceneObject wdg_change_grade = null!, wdg_kick = null!, wdg_report = null!;

    string selectedid = "", selectedname = "";

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    public bool IsOpen => close_area.Active;

    public void Open(string id, string name, SceneObject beside, bool canReport)
    {
        selectedid = id;
        selectedname = name;
        title.Text = name;
        var clan = Clans.clan_info;
        bool mayManage = clan.IsContainMember(id) && Clans.UserManageAble(clan.MyGrade(), clan.GetGrade(id));
        wdg_change_grade.Active = mayManage;
        wdg_kick.Active = mayManage;
        wdg_report.Active = canReport;
        close_area.Active = true;
        background.Object.Active = true;

        // Its upper edge is level with who was tapped, as far as the screen reaches.
        float room = Object.Get<Widget>()!.Height / 2f - Margin, half = background.Height / 2f;
        float y = Object.ToLocal(beside.WorldPosition).Y - half;
        background.Object.Position = background.Object.Position with { Y = Math.Clamp(y, half - room, room - half) };
    }

    public void Close()
    {
        close_area.Active = false;
        background.Object.Active = false;
    }

    public void OnGradeSetting()
    {
        grades.Open(selectedid);
        Close();
    }

    public void OnVisit()
    {
        Close();
        GameSparksContents.Instance.visit.VISIT_TOWN(selectedid, isVisitToClan: true);
    }

    public void OnUserKick()
    {
        Close();
        if (Clans.IsJoinClan()) UIPopupMessageSystem.Set(Localization.Get("933 Remove member"), null, Localization.Get("934 Remove this member?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Clans.KickUser(selectedid, _ => grades.Close()));
    }

    /// <summary>The chat makes room for the list of what the member has said, and comes back after it.</summary>
    public void OnReport()
    {
        Close();
        var select = UIPopupRoot.Activate<UIPopupUserReportMessageSelect>(UIPopupUserReportMessageSelect.Layout)!;
        select.SetType((int)UIPopupUserReportMessageSelect.TYPE.CLAN_CHAT).SetInfo(selectedname, selectedid).Open()
            .SetCloseAction(() => UIPageManager.Instance.OpenChat(false));
        UIPageManager.Instance.CloseChat(false);
    }
}

/// <summary>The grades that the player may give to a member.</summary>
public class UIClanGradePanel : Component
{
    public SceneObject main = null!;
    /// <summary>The choices, named by their grades, and their marks: master, deputy, elder, member.</summary>
    public SceneObject[] list = [], check_list = [];
    public Label level = null!, username = null!, grade = null!;

    GameSparksClans.GRADE current_grade;
    string current_id = "";

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static GameSparksClans.GRADE GetGrade(int choice) => GameSparksClans.GRADE.MASTER - 10 * choice;

    public bool IsOpen => main.Active;

    public void Open(string id)
    {
        var mine = Clans.clan_info.MyGrade();
        if (Clans.clan_info.FindMember(id) is not { } member || id == GameSparksHelpers.GetPlayerID()
            || mine < GameSparksClans.GRADE.SEMI_MASTER) return;
        main.Active = true;
        current_id = id;
        // A deputy cannot make others his equals.
        for (int i = 0; i < list.Length; i++) list[i].Active = mine == GameSparksClans.GRADE.MASTER || GetGrade(i) < mine;
        level.Text = $"{member.level}";
        username.Text = member.name;
        grade.Text = Clans.GetGradeName(member.grade);
        Select(member.grade);
    }

    void Select(GameSparksClans.GRADE chosen)
    {
        current_grade = chosen;
        for (int i = 0; i < check_list.Length; i++) check_list[i].Active = GetGrade(i) == chosen;
    }

    public void OnGradeSelect(SceneObject choice) => Select((GameSparksClans.GRADE)StringUtility.GetIndex(choice.Name));

    public void OnGradeSave()
    {
        if (Clans.clan_info.GetGrade(current_id) == current_grade) Close();
        else if (current_grade != GameSparksClans.GRADE.MASTER) Change();
        else UIPopupMessageSystem.Set(Localization.Get("932 Hand over the clan"), null, Localization.Get("935 Make this member the master?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, Change);
    }

    void Change() => Clans.GradeChange(current_id, current_grade, _ => Close());

    public void Close() => main.Active = false;
}
