using AzureClient;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// The clan house. It bears the clan's mark, tells of news, and takes in the goods that members have given to the player.
/// </summary>
public class BuildingWorkClan : BuildingWorkFeature
{
    const int QuietMilliseconds = 1000;

    public SceneObject crest = null!;

    NPCWidget? _mark;

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksClans Clans => Services.clans;

    public override SceneObject? OpenPopup() => HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_club");

    protected override void Start()
    {
        GameEvent.onPostLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ =>
        {
            CheckRecieveGoods();
            CheckBadge();
        }).AddTo(this);
        Clans.onAssistGoods.Where(_ => SceneTown.owner).Bursts(QuietMilliseconds).Subscribe(_ => CheckRecieveGoods()).AddTo(this);
        GameEvent.Receive(CLAN_JOIN, CLAN_UPDATE, CLAN_KICK_OFF, CLAN_LEAVE, REFRESH_CLUB_LEAGUE).Where(_ => SceneTown.owner)
            .Subscribe(_ => ShowMark()).AddTo(this);
        GameEvent.Receive(CLUB_MARK_OBTAIN_NOTICE, CLAN_MESSAGE_UPDATE).Subscribe(_ => CheckBadge()).AddTo(this);
    }

    public override void Load()
    {
        ShowMark();
        base.Load();
    }

    protected override void OnDestroy() => HideMark();

    public void ShowMark()
    {
        HideMark();
        if (!Clans.IsJoinClan()) return;
        _mark = SceneTownWidget.Instance.Add("clan_mark")!;
        _mark.target = Object;
        _mark.pivot = crest;
        _mark.Object.GetWidgetHelper().SetClanMark("wdg_clan_mark", Clans.clan_info.icon);
    }

    void HideMark()
    {
        if (SceneTownWidget.Instance != null) SceneTownWidget.Instance.Dispose(ref _mark);
    }

    /// <summary>News of the clan go before a new style of its mark.</summary>
    public void CheckBadge()
    {
        SceneTownWidget.Instance.Remove(Object);
        if (!SceneTown.owner || HasCompletedWork()) return;
        var news = Clans.message_management;
        string? badge = news.IsNew || news.IsNeedHistoryRefresh ? "clan_news"
            : Services.clans_league.news.IsClubMarkStyleNew ? "clan_new_mark" : null;
        if (badge != null)
            SceneTownWidget.Instance.Add(badge, Object, mark, _ => SceneTown.Instance.BuildingSelect(building));
    }

    /// <summary>Asks for what members have given to the player's requests since he last looked.</summary>
    public void CheckRecieveGoods()
    {
        var given = Clans.request_goods.Select(request => (Id: request.GetLongOrDefault("ts"),
            Count: request.GetIntOrDefault("assist") - request.GetIntOrDefault("get"))).Where(one => one is { Id: > 0, Count: > 0 }).ToList();
        if (given.Count == 0) return;
        GameSparksHelpers.Request("CLAN_ASSIST_GOODS_EVENTS").SetEventAttribute("handler", "CLAN_RECEIVE_GOODS")
            .SetEventAttribute("id_list", given.ConvertAll(one => one.Id))
            .SetEventAttribute("count_list", given.ConvertAll(one => one.Count)).Send(reply =>
            {
                // What could not be fetched is asked for again at the next occasion.
                if (reply.HasErrors) return;
                foreach (var received in reply.ScriptData?.GetGSDataList("result_list") ?? []) Receive(received);
            });
    }

    static void Receive(AZData received)
    {
        if (received.GetGSData("item") is not { } item) return;
        int goods = item.GetIntOrDefault("id");
        var givers = received.GetStringList("assistor") ?? [];
        if (givers.Count > 0) FirebaseChat.Instance.SendReceiveGoods(givers, received.GetGSDataList("assistor_json") ?? [], goods);
        int known = Clans.request_goods.FindIndex(own => own.GetLongOrDefault("ts") == received.GetLongOrDefault("id"));
        if (known >= 0)
        {
            if (item.GetIntOrDefault("get") < item.GetIntOrDefault("total")) Clans.request_goods[known] = item;
            else Clans.request_goods.RemoveAt(known);
        }
        GameEvent.Obtain(goods, received.GetIntOrDefault("count"));
        foreach (var giver in givers.Order().CountBy(name => name))
            UIPanelNotification.Instance.RegisterClanGoodsAssistor(goods, giver.Value, giver.Key);
    }
}

/// <summary>A clan's mark on a building: it has its size in the world, and not on the screen.</summary>
public class UIBuildingClanMark : NPCWidget
{
    /// <summary>Units of the world for one of its own.</summary>
    public float size = .01f;

    public override void Follow()
    {
        base.Follow();
        Object.Scale = new(size);
    }
}
