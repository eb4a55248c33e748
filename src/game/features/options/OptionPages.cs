using Engine;
using USER;

namespace TOWN.OPTION;

/// <summary>Volumes, graphics and the number of guests.</summary>
public class UIPopupOption3_PageGameOption : UIPageOption
{
    public ToggleGroup option_graphic = new(), option_guest_count = new();
    public Slider bgm_bar = null!, sound_effect_bar = null!;
    public Label bgm_label = null!, sound_effect_label = null!;
    public SceneObject graphic_option_root = null!;

    int game_option_index;
    bool need_save;

    static Option Chosen => Option.Instance;

    public override void OnOpen()
    {
        RefreshButtons();
        need_save = false;
    }

    public override void OnClose()
    {
        graphic_option_root.Active = false;
        if (need_save) OptionFlow.Apply();
    }

    public override bool Esc() => !OptionFlow.CloseFirst(graphic_option_root);

    public void RefreshButtons()
    {
        option_graphic.Select(Chosen.graphic_level);
        option_guest_count.Select(OptionFlow.GuestLimit);
        foreach (var item in option_guest_count.items)
            item.GetWidgetHelper().SetActive("wdg_lock", OptionFlow.IsSavingPower);
        RefreshSoundUI();
    }

    public void RefreshSoundUI()
    {
        Show(bgm_bar, bgm_label, Chosen.sound_bgm_volume);
        Show(sound_effect_bar, sound_effect_label, Chosen.sound_effect_volume);

        static void Show(Slider bar, Label label, float volume)
        {
            bar.Set(volume, notify: false);
            label.Text = $"{volume * 100:0}";
        }
    }

    public void OnVolumeChangedBGM()
    {
        BGMManager.Instance.VOLUME_BGM_SET(Chosen.sound_bgm_volume = bgm_bar.Value);
        RefreshSoundUI();
        need_save = true;
    }

    public void OnVolumeChangedEffect()
    {
        SoundManager2.Instance.VOLUE_SET(Chosen.sound_effect_volume = sound_effect_bar.Value);
        RefreshSoundUI();
        need_save = true;
    }

    public void OnSelectGraphic(SceneObject button)
    {
        game_option_index = StringUtility.GetIndex(button.Name);
        if (game_option_index != Chosen.graphic_level) OptionFlow.AskForLevel(graphic_option_root, game_option_index);
    }

    public void OnGraphicOptionOk()
    {
        graphic_option_root.Active = false;
        OptionFlow.SetGraphicLevel(game_option_index);
    }

    public void OnGraphicOptionCancel() => graphic_option_root.Active = false;

    public void OnSelectGuestCount(SceneObject button)
    {
        int limit = StringUtility.GetIndex(button.Name);
        if (OptionFlow.IsSavingPower) UIToast.Message(Localization.Get("1522 Not available in power saving."));
        else if (limit != Chosen.guest_count_limit)
            OptionFlow.Confirm("993 Graphics", Localization.Get("1519 Change the number of..."), () => OptionFlow.SetGuestCount(limit));
    }
}

/// <summary>A page whose buttons each stand for a number.</summary>
public abstract class UIPageOptionList : UIPageOption
{
    public SceneObject holder = null!;

    public List<Index> buttons => field ??= [.. holder.Children.Select(child => child.Get<Index>()).OfType<Index>()];

    protected abstract bool IsChosen(int value);

    public void Refresh()
    {
        foreach (var button in buttons) ToggleGroup.Tick(button.Object, IsChosen(button.value));
    }
}

public class UIPopupOption3_PageLanguage : UIPageOptionList
{
    protected override bool IsChosen(int value) => value == GameDatabaseLanguage.GetCurrentLanguageEnum();

    public override void OnOpen() => Refresh();

    public void OnSelect(Index button)
    {
        if (IsChosen(button.value)) return;
        OptionFlow.Confirm("1707 Language", Localization.Get("1712 Change the language?"), () =>
        {
            OptionFlow.SetLanguage(button.value);
            Refresh();
            GameEvent.Publish(GameEvent.BEHAVIOUR.CHANGE_LANGUAGE, count: 0);
        });
    }
}

public class UIPopupOption3_PageNotification : UIPageOptionList
{
    SortedSet<int> notification_data = [];

    protected override bool IsChosen(int value) => notification_data.Contains(value);

    public override void OnOpen() => Choose(Option.Instance.push_notifications);
    public void OnSelectAll() => Choose(notification_data.Concat(buttons.Select(button => button.value)));
    public void OnDeselectAll() => Choose([]);

    public void OnSelect(Index button)
    {
        if (!notification_data.Remove(button.value)) notification_data.Add(button.value);
        Refresh();
    }

    void Choose(IEnumerable<int> kinds)
    {
        notification_data = [.. kinds];
        Refresh();
    }

    public override void OnClose()
    {
        if (notification_data.SetEquals(Option.Instance.push_notifications)) return;
        Option.Instance.push_notifications = [.. notification_data];
        OptionFlow.Apply();
    }
}
