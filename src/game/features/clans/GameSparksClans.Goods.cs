using AzureClient;
using Engine;
using R3;
using TOWN;

// What members give to the player's requests for goods. It arrives in either of his towns.
public partial class GameSparksClans
{
    const int GiversPause = 1000;

    void ReceiveGoods()
    {
        GameEvent.onPostLoadComplete.Merge(GameEvent.onReconnectComplete).Where(_ => SceneTown.owner).Subscribe(_ => CheckRecieveGoods()).AddTo(this);
        onAssistGoods.Where(_ => SceneTown.owner).Bursts(GiversPause).Subscribe(_ => CheckRecieveGoods()).AddTo(this);
    }

    /// <summary>Asks for what members have given to the player's requests since he last looked.</summary>
    public void CheckRecieveGoods() => this.Insist(heard =>
    {
        var given = request_goods.Select(request => (Id: request.GetLongOrDefault("ts"),
            Count: request.GetIntOrDefault("assist") - request.GetIntOrDefault("get"))).Where(one => one is { Id: > 0, Count: > 0 }).ToList();
        if (given.Count == 0) heard();
        else GameSparksHelpers.Request("CLAN_ASSIST_GOODS_EVENTS").SetEventAttribute("handler", "CLAN_RECEIVE_GOODS")
            .SetEventAttribute("id_list", given.ConvertAll(one => one.Id))
            .SetEventAttribute("count_list", given.ConvertAll(one => one.Count)).Send(reply =>
            {
                if (reply.HasErrors) return;
                heard();
                foreach (var received in reply.ScriptData?.GetGSDataList("result_list") ?? []) Receive(received);
            });
    });

    void Receive(AZData received)
    {
        if (received.GetGSData("item") is not { } item) return;
        int goods = item.GetIntOrDefault("id");
        var givers = received.GetStringList("assistor") ?? [];
        if (givers.Count > 0) FirebaseChat.Instance.SendReceiveGoods(givers, received.GetGSDataList("assistor_json") ?? [], goods);
        int known = request_goods.FindIndex(own => own.GetLongOrDefault("ts") == received.GetLongOrDefault("id"));
        if (known >= 0)
        {
            if (item.GetIntOrDefault("get") < item.GetIntOrDefault("total")) request_goods[known] = item;
            else request_goods.RemoveAt(known);
        }
        GameEvent.Obtain(goods, received.GetIntOrDefault("count"));
        foreach (var giver in givers.Order().CountBy(name => name))
            UIPanelNotification.Instance.RegisterClanGoodsAssistor(goods, giver.Value, giver.Key);
    }
}
