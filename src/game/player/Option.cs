using Engine;
using static USER.Option.PUSH_NOTIFICATION;

namespace USER;

/// <summary>How the player wants the game to look, sound and report on this machine. Kept in the preferences, never sent.</summary>
public partial class Option() : ISaveable("_USER_Option")
{
    const int Current = 3, WithVolumes = 2;

    public static Option Instance { get; } = new();

    /// <summary>Before version 2 sound was on or off; now the volumes decide.</summary>
    [Saved(Missing = true)] public bool sound_bgm = true, sound_effect = true;
    [Saved(Missing = 1)] public float sound_bgm_volume = 1, sound_effect_volume = 1;
    /// <summary>The step chosen for the number of guests.</summary>
    [Saved] public int guest_count_limit;
    /// <summary>1 is the normal power mode, 0 the saving one.</summary>
    [Saved(Missing = 1)] public int graphic_level = 1;
    /// <summary>The kinds of <see cref="PUSH_NOTIFICATION"/> that are on.</summary>
    [Saved] public List<int> push_notifications = [];
    [Saved] public int version_push_notification, version;
    [Saved] public bool is_tablet;

    public int default_width, default_height;
    public SoundOptionsData? soundOptionsData;

    public enum PUSH_NOTIFICATION
    {
        PRODUCTION, BUILDING, CONNECTING, LOBBY_BONUS, AIR_TRADE, MINE, MARKET_OF_WALLY, FISHING, CHALLENGE, NIGHT, EVENT, CRUISE, PROMOTION,
        END_BUFF, RANDOM_BOX, MY_SHOP, CLUB_TITLE, MARKET_GOODS_OF_RICH, MAIL, MAX,
    }

    /// <summary>Takes the text from the preferences, empty at the first run. Options of an older version are stored anew.</summary>
    public override void Deserialize(string? json)
    {
        soundOptionsData = new();
        if (string.IsNullOrEmpty(json))
        {
            push_notifications = [.. Enumerable.Range(0, (int)PUSH_NOTIFICATION.MAX)];
            version_push_notification = version = Current;
            return;
        }
        var kept = (sound_bgm, sound_effect, is_tablet);
        base.Deserialize(json);
        if (version_push_notification < WithVolumes) push_notifications.AddOnce((int)PUSH_NOTIFICATION.MARKET_GOODS_OF_RICH);
        if (version < WithVolumes)
        {
            sound_bgm_volume = sound_bgm ? 1 : 0;
            sound_effect_volume = sound_effect ? 1 : 0;
        }
        // Before version 3 everybody began with up to 30 guests, and a higher town rank brought none.
        if (version < Current && guest_count_limit == 1) guest_count_limit = 0;
        (sound_bgm, sound_effect, is_tablet) = kept;
        if (version >= Current && version_push_notification >= Current) return;
        version_push_notification = version = Current;
        Preferences.Set(key, Serialize());
    }

    /// <summary>Null before the login has brought the levels.</summary>
    public PowerOptionsData? GetCurrentPowerOptions()
    {
        var levels = GameDatabase.power_options;
        return levels.Count == 0 ? null : levels[graphic_level = Math.Clamp(graphic_level, 0, levels.Count - 1)];
    }

    /// <summary>Null before the options are loaded.</summary>
    public SoundOptionsData? GetCurrentSoundOptions()
    {
        if (soundOptionsData is { } sound)
        {
            sound.sound_bgm = sound_bgm;
            sound.sound_effect = sound_effect;
        }
        return soundOptionsData;
    }

    public bool GetPushNotificationEnabled(int kind) => push_notifications.Contains(kind);

    /// <summary>Whether the player wants this reminder: a row of its table, or one of a series.</summary>
    public bool Wants(int reminder) => KindOf(reminder) is not { } kind || GetPushNotificationEnabled((int)kind);

    static PUSH_NOTIFICATION? KindOf(int reminder) => reminder switch
    {
        1 => PRODUCTION,
        2 or 4 => AIR_TRADE,
        3 => MINE,
        5 => MARKET_OF_WALLY,
        6 => FISHING,
        7 => BUILDING,
        12 or >= 26 and < 35 or >= 100 and < 200 => CONNECTING,
        13 or 15 => CRUISE,
        14 => PROMOTION,
        16 => END_BUFF,
        17 => RANDOM_BOX,
        18 => MY_SHOP,
        19 => CLUB_TITLE,
        25 => MARKET_GOODS_OF_RICH,
        35 => MAIL,
        >= 200 and < 300 => EVENT,
        _ => null,
    };
}

public class SoundOptionsData : OptionsData
{
    public bool sound_bgm, sound_effect;
}
