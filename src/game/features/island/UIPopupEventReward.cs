using System.Collections;
using Engine;

namespace TOWN;

/// <summary>
/// The end of an event island: what is left of its materials turns into gold, the building that was reached is handed
/// over, and the square is free for the next island.
/// </summary>
public class UIPopupEventReward : UIPopupBase
{
    const int RewardedFlag = 1;
    const float Keeps = .8f, Pause = .5f;
    // For the building as it stood at first, and for each of its forms.
    static readonly string[] StageTexts = ["1014 Your island, as it stood", "1015 You came to the second form",
        "1016 You came to the third form", "1017 You came to the fourth form", "1018 You came to the fifth form",
        "1019 You came to the last form"];

    public SceneObject building = null!;
    public UIRepeater recipe = null!;
    public SceneObject reward_button = null!;

    /// <summary>The island as it was left; null once it has been settled.</summary>
    EventUpgradableBuildingData? stage;
    int event_id;
    bool opening;
    Item? building_reward;
    readonly List<(Item Held, UIWidgetHelper Entry)> entries = [];

    static GameSparksAuth Auth => GameSparksContents.Instance.auth;

    public void Open()
    {
        StopRoutines();
        opening = false;
        stage = EventSquare.IsOver ? EventSquare.Stage : null;
        if (stage == null)
        {
            Close();
            return;
        }
        event_id = stage.event_id;
        bool taken = EventSquare.IsSettled || IsTaken;
        ShowBuilding(taken || stage.group == 1 || stage.reward_building < 1 ? null : stage);
        ShowMaterials();
        if (building_reward == null && entries.Count == 0)
        {
            // Whoever has nothing to collect need not be told that it is over.
            Settle(null);
            return;
        }
        reward_button.Active = false;
        Begin();
        StartRoutine(_Count());
    }

    void ShowBuilding(EventUpgradableBuildingData? stage)
    {
        building_reward = stage == null ? null : new(stage.reward_building, 1);
        building.Active = stage != null;
        if (stage != null)
            Widgets.SetAtlasImage("img_building", AssetHelper.GetResource(stage.reward_building))
                .SetText("txt_building", Localization.Get(StageTexts[Math.Clamp(stage.group, 1, StageTexts.Length) - 1]));
    }

    void ShowMaterials()
    {
        entries.Clear();
        var held = IslandStages.Materials(event_id).Select(material => new Item(material.id, AssetHelper.GetCount(material.id)))
            .Where(material => material.count > 0).ToList();
        recipe.Show(held, (entry, material) =>
        {
            entry.Object.Name = $"{material.id}";
            entry.Object.Get<Widget>()!.Alpha = 0;
            entry.SetItemImage("img_icon", material.id).SetText("txt_count", Figures.Count(material.count));
            entries.Add((material, entry));
        });
        Widgets.SetText("txt_coin", 0).SetActive("txt_none", held.Count == 0);
    }

    /// <summary>Some may have come, or gone into a stage, since they were counted.</summary>
    int GoldOfMaterials => IslandStages.Materials(event_id).Sum(material => AssetHelper.GetCount(material.id) * AssetHelper.GetCoin(material.id));

    /// <summary>The materials run down while the gold runs up.</summary>
    IEnumerator _Count()
    {
        opening = true;
        yield return null;
        foreach (var (_, entry) in entries)
        {
            var widget = entry.Object.Get<Widget>()!;
            for (; widget.Alpha < .9f; widget.Alpha += float.Lerp(widget.Alpha, 1, .1f)) yield return null;
            widget.Alpha = 1;
            entry.Object.Get<Tween>()!.PlayFromStart();
        }
        long total = 0;
        foreach (var (held, entry) in entries)
        {
            for (int left = held.count; left > 0;)
            {
                int next = (int)(Keeps * left);
                total += (long)AssetHelper.GetCoin(held.id) * (left - next);
                left = next;
                entry.SetText("txt_count", Figures.Count(left));
                Widgets.SetText("txt_coin", $"{total:N0}");
                yield return null;
            }
            yield return Pause;
        }
        opening = false;
        reward_button.Active = true;
    }

    public override void Esc() => OnClose();

    bool IsTaken => !EventSquare.IsLate && Auth.CheckEventReward(event_id, RewardedFlag);

    /// <summary>Collects. The gold and the materials change hands together; the building is handed over only once.</summary>
    public void OnClose()
    {
        if (opening || !Object.Active || stage == null) return;
        if (IsTaken) Settle(null);
        else Auth.SetEventReward(event_id, EventSquare.Run, building_reward?.id ?? 0, result =>
        {
            if (result == null) NetEventManager.Instance.Restart();
            else if (this != null && Object.Active && stage != null) Settle(result == 0 ? building_reward : null);
            // The player has left the town meanwhile, where the rest waits for him.
            else if (result == 0 && building_reward != null) GameEvent.Obtain(building_reward.id, building_reward.count);
        });
    }

    void Settle(Item? reward)
    {
        if (reward != null) GameEvent.Obtain(reward.id, reward.count, Place("img_building"));
        int gold = GoldOfMaterials;
        ClearMaterials();
        if (gold > 0) GameEvent.Obtain(KZMType.Gold, gold, Place("txt_coin"));
        PayBegunStage();
        PayJobs();
        ChapterHelper.FinishEventChapter(event_id);
        GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_REMOVE);
        stage = null;
        EventSquare.Clear();
        ChangState();
        Close();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CHAPTER_ADVANCE);     // another island may be due
    }

    /// <summary>Its materials are spent, so the event's end does not cost its prize.</summary>
    void PayBegunStage()
    {
        if (EventSquare.BegunPrize is not { count: > 0 } prize) return;
        GameEvent.Obtain(prize.id, prize.count, Place("txt_coin"));
        UIPanelNotification.Instance.RegisterSuccess(Localization.Get("157 Reward"), $"{AssetHelper.GetName(prize.id)} {Figures.Count(prize.count)}");
    }

    /// <summary>The small jobs of an event go with it, the finished ones paid.</summary>
    void PayJobs()
    {
        const MissionData.TYPE Job = MissionData.TYPE.EVENT_UPGRADABLEBUILDING;
        var missions = USER.User.me.mission;
        foreach (var job in missions.list.FindAll(held => held.GetData()?.type == Job && held.IsComplete()))
        {
            MissionRewards.Settle(job.GetData()!, Widgets.GetObject("txt_coin")!);
            UIPanelNotification.Instance.RegisterSuccess(Localization.Get("157 Reward"), job.GetData()!.title);
        }
        missions.RemoveByType(Job);
    }

    System.Numerics.Vector3 Place(string widget) => UIPosition.Instance.GetLocalPosition(Widgets.GetObject(widget)!);

    public void ClearMaterials()
    {
        var goods = GameDatabase.Instance.recipes.Where(row => IDHelper.IsEventGoods(row.id) && row.attribute.Contains(1)).Select(row => row.id);
        foreach (int id in goods.Union(IslandStages.Materials(event_id).Select(material => material.id)).ToList()) AssetHelper.SetCount(id, 0);
    }

    public static void ChangState()
    {
        for (var flag = TownStateID.UPGRADABLEBUILDING_START; flag <= TownStateID.UPGRADABLEBUILDING_COMPLETE; flag++)
            TownState.Instance.SetValue(flag, false);
    }

    public void Close()
    {
        End(true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.ADV_INTERSTITIAL_CHECK);
    }
}
