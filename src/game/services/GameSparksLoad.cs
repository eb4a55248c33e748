using System.Collections;
using AzureClient;
using Engine;
using USER;

/// <summary>Loads the player's record part by part, as older games did. The start asks for all parts at once.</summary>
public class GameSparksLoad : Component
{
    [Runtime] public bool has_error, load_complete;
    ISaveable? current;

    public bool IsLoadComplete => load_complete && NetworkHelper.Available();

    /// <summary>A routine: tells on the label what is being done.</summary>
    public IEnumerator Load(Label label)
    {
        load_complete = has_error = false;
        foreach (var part in User.me.GetList())
        {
            while (!NetworkHelper.Available()) yield return null;
            label.Text = Localization.Get("boot.record");
            current = part;
            new LogEventRequest_LOAD_USER_2().Set_Key(part.key).Set_AuthToken(GameSparksHelpers.GetPlayerID())
                .Set_Data(new AZRequestData(part.ToData().BaseData)).Send(Take, NetworkHelper.Patience);
            while (current != null) yield return null;
            if (has_error) yield break;
        }
        new GameSparksPostLoadUser().OnLoad();
        load_complete = true;
    }

    void Take(LogEventResponse reply)
    {
        has_error = reply.HasErrors;
        if (!has_error && reply.ScriptData?.GetObject("User") is { } stored && stored.GetObject("_data") is { } data)
        {
            current!._id = stored.GetObject("_id")?.GetString("$oid") ?? "";
            current.Load(new GameSparksData(data));
        }
        current = null;
    }
}
