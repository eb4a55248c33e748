using AzureClient;
using Engine;
using QelJSON.Convert;

/// <summary>
/// Scrolls that the player has won on their way to his storage, which the back end keeps. They wait on this machine until
/// it has confirmed them, also through an outage or a restart; each bears a code, so that none arrives twice.
/// </summary>
public class ScrollPost
{
    const float Pause = 15;

    class PARCEL
    {
        public string code { get; set; } = "";
        public int id { get; set; }
    }

    readonly Dictionary<string, Action> _callbacks = [];
    List<PARCEL> _parcels = [];
    string _player = "";
    double _next;
    bool _isSending;

    static string Key(string player) => $"clan_scrolls.{player}";

    public void Add(int id, int count, Action? callback)
    {
        Open();
        for (int i = 0; i < count; i++) _parcels.Add(new() { id = id, code = $"{SyncTimeControl.Instance.epoch_now}.{Dice.Range(0, int.MaxValue)}" });
        if (callback != null && count > 0) _callbacks[_parcels[^1].code] = callback;
        Keep();
        _next = 0;
    }

    /// <summary>The parcels of the player who is logged in.</summary>
    void Open()
    {
        string player = GameSparksHelpers.GetPlayerID();
        if (player == _player) return;
        _player = player;
        _parcels = Preferences.Has(Key(player)) ? JsonConverter.ToObject<List<PARCEL>>(Preferences.Text(Key(player))) ?? [] : [];
        _callbacks.Clear();
    }

    void Keep()
    {
        if (_parcels.Count > 0) Preferences.Set(Key(_player), JsonConverter.ToJSON(_parcels));
        else Preferences.Delete(Key(_player));
        Preferences.Flush();
    }

    /// <summary>Runs in every frame. The player goes on playing meanwhile.</summary>
    /// <param name="arrived">Gets the reply of each parcel that has been stored.</param>
    public void Update(Action<AZData> arrived)
    {
        if (_isSending || Time.RealNow < _next || !NetworkHelper.Available()) return;
        Open();
        if (_parcels.Count == 0) return;
        var parcel = _parcels[0];
        string player = _player;
        _isSending = true;
        GameSparksHelpers.Request("CLAN_TASK_EVENTS").SetEventAttribute("handler", "CLAN_TASK_USER")
            .SetEventAttribute("operator", "change_count").SetEventAttribute("itemID", parcel.id).SetEventAttribute("count", 1)
            .SetEventAttribute("state", 0).SetEventAttribute("code", parcel.code).Send(reply =>
            {
                _isSending = false;
                _next = Time.RealNow + Pause;
                if (reply.HasErrors && reply.ErrorWord() != "malformed" || player != _player) return;
                _parcels.Remove(parcel);
                Keep();
                _next = 0;
                if (reply.ScriptData is not { } data || reply.HasErrors) return;
                arrived(data);
                if (_callbacks.Remove(parcel.code, out var callback)) callback();
            }, NetworkHelper.Patience);
    }
}
