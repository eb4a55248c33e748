using Engine;
using USER;

namespace TOWN.OPTION;

/// <summary>What every form of the options does once the player has chosen.</summary>
public static class OptionFlow
{
    /// <summary>The values of <see cref="Option.guest_count_limit"/>.</summary>
    public const int ManyGuests = 0, FewGuests = 1, FewestGuests = 2;

    public static bool IsSavingPower => Option.Instance.graphic_level == PowerOptionsData.Saving;

    /// <summary>What the player has chosen. Saving power asks for few at least, and leaves the choice as it is.</summary>
    public static int GuestLimit => IsSavingPower ? Math.Max(Option.Instance.guest_count_limit, FewGuests) : Option.Instance.guest_count_limit;

    /// <summary>Makes the game follow the record, and stores it.</summary>
    public static void Apply()
    {
        GameEvent.onOptionApply.OnNext(Option.Instance);
        Preferences.Set(Option.Instance.key, Option.Instance.Serialize());
        GameEvent.Publish(GameEvent.BEHAVIOUR.OPTION_CHANGED, count: 1);
        FirebaseManager.Instance.SetFCM();
    }

    public static void SetGraphicLevel(int level)
    {
        Option.Instance.graphic_level = level;
        ApplyAndReload();
    }

    public static void SetGuestCount(int limit)
    {
        Option.Instance.guest_count_limit = limit;
        ApplyAndReload();
    }

    static void ApplyAndReload()
    {
        Apply();
        SceneLoader.Instance.LoadTown(SceneTown.map_id, map_move: false);
    }

    public static void SetLanguage(int language)
    {
        GameDatabaseLanguage.SetLocalizationLanguage(language);
        FontManager.Instance.Localize();
        GameDatabase.Instance.SetLocalize();
    }

    /// <summary>Fills and shows a PowerQuestion, which lists what a level switches on or off.</summary>
    public static void AskForLevel(SceneObject question, int level)
    {
        bool saving = level == PowerOptionsData.Saving;
        string features = Localization.Get("996 Shadows Glow Waves Full..."), mark = Localization.Get(saving ? "998 OFF" : "997 ON");
        question.Active = true;
        question.GetWidgetHelper()
            .SetText("txt_top", Localization.Get(saving ? "995 Switch to power saving?" : "994 Switch to normal mode?"))
            .SetText("txt_bottom_left", features)
            .SetText("txt_bottom_right", string.Join('\n', features.Split('\n').Select(_ => mark)));
    }

    public static void Confirm(string title, string question, Action ok) => UIPopupMessageSystem.Set(
        Localization.Get(title), null, question, UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, ok);

    public static void Tell(string title, string text, Action? closed = null) =>
        UIPopupMessageSystem.Set(title, null, text, UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, cancel: closed);

    /// <summary>Shuts the first of these that is open; false when none is.</summary>
    public static bool CloseFirst(params SceneObject[] panels)
    {
        if (Array.Find(panels, panel => panel.Active) is not { } open) return false;
        open.Active = false;
        return true;
    }
}
