using TOWN;

namespace Sunmere;

/// <summary>What other players do about boxes. A building is named by its id.</summary>
static class HelpSteps
{
    /// <summary>With the orders that stand in it.</summary>
    [Step("player _ copies my town")]
    static void CopyTown(string name)
    {
        var player = OtherPlayerSteps.Joined(name);
        GameSparksContents.Instance.save.SaveNow();
        Step.Play("wait 2s");
        var town = player.Ask("VISIT_TOWN_5", new { visitTargetID = GameSparksHelpers.GetPlayerID(), _town_index = 0 });
        player.Save([.. town["info"]!["_datas"]!.AsArray()
            .Select(part => WirePlayer.Whole((string)part!["key"]!, part["data"]!))]);
    }

    [Step("player _ calls for _ of _ at _")]
    static void CallForHelp(string name, int request_count, int request_id, int building_id)
    {
        var data = new { building_id, building_index = 0, request_index = 0, request_id, request_count };
        OtherPlayerSteps.Joined(name)
            .Ask("HELP_EVENTS", new { handler = "HELP_ADD", _help = new { expiry_time = long.MaxValue, data } });
    }

    [Step("player _ fills the box of _ at _")]
    static void Fill(string name, string owner, int building)
    {
        var helper = OtherPlayerSteps.Joined(name);
        string _requester = owner == "me" ? GameSparksHelpers.GetPlayerID() : OtherPlayerSteps.Joined(owner).Id;
        var boxes = helper.Ask(
            "HELP_EVENTS", new { handler = "LOAD_Help", _auth_token = _requester })["_list"]!.AsArray();
        var box = boxes.FirstOrDefault(box => (int)box!["_data"]!["building_id"]! == building && box["_helper"] == null)
            ?? throw new Refusal($"{owner} has asked for nothing there");
        var reply = helper.Ask(
            "HELP_EVENTS", new { handler = "HELP_ASSIST", _requester, _item_id = (string?)box["_id"] });
        if (reply["error_code"] != null) throw new Refusal($"{name} heard {reply.ToJsonString()}");
    }

    /// <summary>Which goods a neighbour asks for depends on the player's level and on the day.</summary>
    [Step("have the goods that this airport lacks")]
    static void HaveWantedGoods()
    {
        var helps = GameSparksContents.Instance.helps;
        Journey.Until(() => helps.current_help_data?.airport != null, "nothing is asked for here");
        var box = helps.current_help_data!.airport!;
        Step.Play($"have {box.request_count} of {box.request_id}");
    }

    /// <summary>No button leads there. The choice is told in a toast.</summary>
    [Step("open the choice of help")]
    static void OpenChoice() => UIPopupRoot.Activate<UIPopupFriendHelp>("town_friend_help")!
        .SetCallbackSelectBuilding(id => UIToast.Message($"Chosen: {id}")).Open();
}
