using AzureClient;
using Engine;
using static QuestAnswer;

namespace TOWN;

// What needs a grade in the clan, or costs cash: giving up and cancelling, taking a scroll down, and the settings.
public partial class UIPopupClans_Quest_Mission
{
    const string SavePause = "UIPopupClans_Quest_Mission_config_update_time";
    const long PauseAfterSave = 30_000;

    public void OnGiveUpOk() => give_up.Confirm();
    public void OnGiveUpClose() => give_up.Close();

    public void OnGiveUpTask()
    {
        if (Missions.GetClubMission() is not { } held) return;
        int task = mission.select_task;
        give_up.Ask(detail.task, Localization.Get("1126 Give up this task?"), () => Clans.TASK_GIVE_UP(held.id, code =>
        {
            if (code == -1) Open();
            else ShowCancelled(code, task);
        }));
    }

    public void OnOtherGiveUpTask()
    {
        if (mission.select_slot is not { } slot || detail.index is < 0 || !Clans.ClanMissionRemovable(Clans.clan_info.MyGrade())) return;
        int task = detail.index;
        give_up.Ask(detail.task, Localization.Get("1593 Cancel this member's task?"), () => Clans.TASK_OTHER_GIVE_UP(slot, task, code =>
        {
            if (code == -1) Open();
            else ShowCancelled(code, task);
        }));
    }

    void ShowCancelled(int code, int task)
    {
        mission.SlotRefresh();
        if (code == Changed) ClearSelection();
        else SelectTask(task, checkComplete: false);
        mission.TaskStartMessageSetting();
    }

    public void OnRemoveSlot()
    {
        if (mission.select_slot is not { id: > 0 } slot) return;
        int index = mission.select_slot_index, scroll = slot.id;
        string question = Localization.Format("1118 Remove {1} placed by {0}?", MISSION.NameOf(slot.owner), Clans.GetScrollName(scroll))
            + $"\n{Localization.Get("quest.setting_guide.0")}";
        Root.box_question.Ask(Localization.Get("1131 Remove scroll"), question, () => Clans.REMOVE_CLAN_QUEST_SLOT(index, code =>
        {
            if (code is Done or Changed)
            {
                ClearSelection();
                Clans.TellClan(GameSparksClans.ScrollRemoved, scroll);
            }
            else Root.bottom.BoxGiveUpActiveSetting(false);
        })).SetRemove(GameSparksClans.ScrollIcon(scroll, open: false));
    }

    void OfferUnlock(int index)
    {
        int price = TownGlobalSetting.Instance.clan.deactivate_slot_unlock_cost;
        Cash.AskToFinish(price, () => Clans.UNLOCK_CLAN_QUEST_SLOT(index, code =>
        {
            if (code == Changed) UIToast.Message(Localization.Get("1142 Already unlocked."));
            else if (code == Done) Cash.Spend(price, "클럽미션 실패시간 즉시완료", this);
            mission.SlotRefresh();
        }));
    }

    public void OnOpenConfigPopup()
    {
        if (Clans.IsJoinClan()) config.Open(Clans.config);
    }

    public void OnCloseConfigPopup() => config.Close();
    public void OnOpenConfigGuide() => config_guide.Active = true;
    public void OnCloseConfigGuide() => config_guide.Active = false;
    public void OnModifyConfig(SceneObject arrow) => config.Step(arrow);

    public void OnSaveConfig()
    {
        if (Now < PlayerPrefsEx.GetLong(SavePause)) UIToast.Message(Localization.Get("484 Please try again shortly."));
        else if (!Clans.IsJoinClan()) return;
        else if (!config.IsChanged(Clans.config)) config.Close();
        else config.Save(Clans, saved =>
        {
            if (!saved) return;
            PlayerPrefsEx.SetLong(SavePause, Now + PauseAfterSave);
            config.Close();
        });
    }
}

/// <summary>Asks whether a task should be given up, and shows a copy of it.</summary>
public class UIQuestGiveUp : Component
{
    public SceneObject place = null!;

    SceneObject? _view;
    Action? _event;

    public bool IsOpen => Object.Active;

    public void Ask(SceneObject task, string question, Action yes)
    {
        Close();
        _event = yes;
        _view = task.Copy(place);
        _view.Position = default;
        Object.GetWidgetHelper().SetText("txt_desc", question);
        Object.Active = true;
    }

    public void Confirm()
    {
        var yes = _event;
        Close();
        yes?.Invoke();
    }

    public void Close()
    {
        if (_view != null) _view.DestroyNow();
        _view = null;
        _event = null;
        Object.Active = false;
    }
}

/// <summary>The settings of the clan's quests, for its master: four steppers.</summary>
public class UIQuestConfig : Component
{
    const int Nobody = 9999, LowestScroll = 99000, ScrollKinds = 5, LockStep = 300;

    /// <summary>A setting with its choices, the texts for them, and its name for the back end.</summary>
    /// <param name="Unknown">Stands for a value that is no choice; without it, the next above does.</param>
    sealed record Menu(string Name, int[] Choices, Func<int, string> Word, Func<GameSparksClans.QUEST_CONFIG, int> Now, int? Unknown = null)
    {
        public int PlaceOf(int value)
        {
            int place = Array.IndexOf(Choices, value);
            if (place < 0) place = Array.FindIndex(Choices, choice => Unknown is { } one ? choice == one : choice >= value);
            return place < 0 ? Choices.Length - 1 : place;
        }
    }

    static readonly Menu[] Menus =
    [
        new("required_grade_for_drop", [10, 20, 30, 40], Named, config => (int)config.grade_for_drop, Unknown: 30),
        new("mission_cancel", [Nobody, 30, 40], value => value == Nobody ? Localization.Get("quest.nobody") : Named(value), config => config.mission_cancel, Unknown: 40),
        new("lock_time_for_last_user", [0, LockStep, LockStep * 3, LockStep * 6],
            value => value == 0 ? "0" + Localization.Get("18 m") : StringUtility.toTime(value), config => config.lock_time_for_last_user),
        new("banned_scroll", [.. Enumerable.Range(LowestScroll, ScrollKinds)], Named, config => config.banned_scolls),
    ];

    readonly int[] _chosen = new int[Menus.Length];

    public bool IsOpen => Object.Active;

    static string Named(int value) => Localization.Get(GameSparksClans.QUEST_CONFIG.GetLocalization(value));

    public void Open(GameSparksClans.QUEST_CONFIG config)
    {
        foreach (var (at, menu) in Menus.Index()) _chosen[at] = menu.PlaceOf(menu.Now(config));
        Object.Active = true;
        Paint();
    }

    public void Close() => Object.Active = false;

    public void Step(SceneObject arrow)
    {
        int at = StringUtility.GetIndex(arrow.Parent!.Name);
        _chosen[at] = Math.Clamp(_chosen[at] + (arrow.Name == "img_l" ? -1 : 1), 0, Menus[at].Choices.Length - 1);
        Paint();
    }

    void Paint()
    {
        foreach (var (at, menu) in Menus.Index())
            Object.GetWidgetHelper().GetObject("wdg_menu_", at)!.GetWidgetHelper().SetText("txt_type", menu.Word(menu.Choices[_chosen[at]]))
                .SetWidgetVisible("img_l", _chosen[at] > 0).SetWidgetVisible("img_r", _chosen[at] < menu.Choices.Length - 1);
    }

    public bool IsChanged(GameSparksClans.QUEST_CONFIG config) =>
        Menus.Index().Any(menu => menu.Item.Choices[_chosen[menu.Index]] != menu.Item.Now(config));

    /// <summary>The settings of this game change once the back end has taken them.</summary>
    public void Save(GameSparksClans clans, Action<bool> answered)
    {
        var record = new AZRequestData();
        foreach (var (at, menu) in Menus.Index()) record.AddNumber(menu.Name, menu.Choices[_chosen[at]]);
        clans.CLAN_TASK_CONFIG_UPDATE(record, saved =>
        {
            if (saved) clans.config.SetData(record);
            answered(saved);
        });
    }
}
