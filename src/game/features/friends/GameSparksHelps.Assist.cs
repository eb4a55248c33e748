using AzureClient;
using TOWN;
using USER;
using static GameEvent;

// Filling a box in the town that is being visited.
public partial class GameSparksHelps
{
    /// <summary>Tells the player the outcome, too.</summary>
    /// <param name="action">Hears <see cref="Filled"/> or why not; only then does the caller book the price and the pay.</param>
    public void Assist(FRIEND? friend, BuildingBase building, string id, int activity_point, List<Item> price, List<Item> pay,
        Action<int> action)
    {
        const int NotFound = 1;
        int kind = building.ID, index = (int)building.Index;
        var request = new LogEventRequest().SetEventKey("HELP_EVENTS").SetEventAttribute("handler", "HELP_ASSIST")
            .SetEventAttribute("_assister", Me).SetEventAttribute("_requester", GameSparksVisit.data.id)
            .SetEventAttribute("_activity_point", activity_point);
        Ask(About(request, building, id).Pays(price).Gets(pay), reply =>
        {
            switch (reply.GetInt("error_code"), reply.GetIntOrDefault("return_code", -1))
            {
                case (HelpError.SomebodyWasFirst, _):
                    current_help_data?.Find(kind, id)?.helper = ProfileOf(reply.GetObject("helper_info"));
                    Conclude(SomebodyWasFirst, "345 Someone else was faster.");
                    break;
                case (HelpError.Gone, _):
                    current_help_data?.Remove(kind, id);
                    Conclude(NoLongerOpen, "358 Nothing is needed here now.");
                    break;
                case (_, NotFound):
                    Say("help.not_found");
                    break;
                case (_, 0):
                    friend?.Find(kind, id)?.helper = User.me.info;
                    if (reply.GetInt("clan_help_count") is >= 0 and int count) Services.clans.clan_info.ChangeHelpCount(Me, count);
                    Conclude(Filled, "702 Thanks for helping!");
                    break;
            }
            VisitHelpRefresh();
        }, AtOnce);

        void Conclude(int outcome, string sentence)
        {
            Say(sentence);
            action(outcome);
            Publish(kind switch
            {
                BuildingIds.Airport => BEHAVIOUR.SOCIAL_AIRPORT_HELP,
                BuildingIds.Cruise => BEHAVIOUR.SOCIAL_CRUISE_HELP,
                _ => BEHAVIOUR.SOCIAL_HELIPORT_HELP,
            }, kind, index);
        }
    }

    /// <summary>The older form, without activity points.</summary>
    public void Assist(FRIEND? friend, BuildingBase building, string id, List<Item> price, Action? callback) =>
        Assist(friend, building, id, activity_point: 0, price, pay: [], _ => callback?.Invoke());
}
