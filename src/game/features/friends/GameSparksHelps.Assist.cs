using AzureClient;
using TOWN;
using USER;
using static GameEvent;

// Filling a box in the town that is being visited.
public partial class GameSparksHelps
{
    /// <param name="action">Hears <see cref="Filled"/> or why not; only then does the caller book the price and the pay.</param>
    public void Assist(FRIEND? friend, BuildingBase building, string id, int activity_point, List<Item> price, List<Item> pay,
        Action<int> action)
    {
        var request = Assisting(building, id).SetEventAttribute("_activity_point", activity_point).Pays(price).Gets(pay);
        int kind = building.ID;
        var told = Announcement(building);
        Ask(request, reply =>
        {
            switch (reply.GetInt("error_code"))
            {
                case HelpError.SomebodyWasFirst:
                    current_help_data?.Find(kind, id)?.helper = ProfileOf(reply.GetObject("helper_info"));
                    action(SomebodyWasFirst);
                    told();
                    return;
                case HelpError.Gone:
                    action(NoLongerOpen);
                    told();
                    return;
            }
            if (reply.GetIntOrDefault("return_code", -1) == 0)
            {
                Say("702 Thanks for helping!");
                friend?.Find(kind, id)?.helper = User.me.info;
                action(Filled);
                told();
                if (reply.GetInt("clan_help_count") is >= 0 and int count)
                    Services.clans.clan_info.ChangeHelpCount(Me, count);
            }
            VisitHelpRefresh();
        }, AtOnce);
    }

    /// <summary>The form without activity points, which tells the player the outcome itself.</summary>
    public void Assist(FRIEND? friend, BuildingBase building, string id, List<Item> price, Action? callback)
    {
        const int NotFound = 1;
        int kind = building.ID;
        var told = Announcement(building);
        Ask(Assisting(building, id).Pays(price), reply =>
        {
            switch (reply.GetInt("error_code"), reply.GetIntOrDefault("return_code", -1))
            {
                case (HelpError.SomebodyWasFirst, _):
                    current_help_data?.Find(kind, id)?.helper = ProfileOf(reply.GetObject("helper_info"));
                    Say("345 Someone else was faster.");
                    callback?.Invoke();
                    break;
                case (HelpError.Gone, _):
                    current_help_data?.Remove(kind, id);
                    Say("358 Nothing is needed here now.");
                    callback?.Invoke();
                    break;
                case (_, NotFound):
                    Say("help.not_found");
                    break;
                case (_, 0):
                    Say("702 Thanks for helping!");
                    friend?.Find(kind, id)?.helper = User.me.info;
                    callback?.Invoke();
                    told();
                    break;
            }
        }, AtOnce);
    }

    static LogEventRequest Assisting(BuildingBase building, string id) => About(new LogEventRequest()
        .SetEventKey("HELP_EVENTS").SetEventAttribute("handler", "HELP_ASSIST")
        .SetEventAttribute("_assister", Me).SetEventAttribute("_requester", GameSparksVisit.data.id), building, id);

    static Action Announcement(BuildingBase building)
    {
        int kind = building.ID, index = (int)building.Index;
        return () => Publish(kind switch
        {
            BuildingIds.Airport => BEHAVIOUR.SOCIAL_AIRPORT_HELP,
            BuildingIds.Cruise => BEHAVIOUR.SOCIAL_CRUISE_HELP,
            _ => BEHAVIOUR.SOCIAL_HELIPORT_HELP,
        }, kind, index);
    }
}
