using Engine;

namespace TOWN;

/// <summary>Celebrates a new town rank and tells what it brings. The player has been given that already.</summary>
public class UIPopupResortStyleUp : UIPopup
{
    public SceneObject[] gifts = [];

    public void Open(int rank)
    {
        var ranks = GameDatabase.Instance.deco_scores;
        var next = ranks.FindLast(row => row.rank <= rank)!;
        FillData(ranks.FindLast(row => row.rank < next.rank) ?? next, next);
        Begin();
        BGMManager.Instance.SpecialBGMVolumeDown();
        SoundManager2.Instance.Play("upgrade_2");
    }

    public void FillData(DecoScoreData prev, DecoScoreData next)
    {
        int buildings = GameDatabase.Instance.building_counts_all
            .Where(row => row.map_index == SceneTown.map_id && row.data is { view: true } data && data.level <= UserHelper.GetRank())
            .Sum(row => row.list.Find(step => step.rank == next.rank)?.offset ?? 0);
        Widgets.SetAtlasImage("img_current_back", prev.back_resource).SetAtlasImage("img_current_front", prev.front_resource)
            .SetAtlasImage("img_next_back", next.back_resource).SetAtlasImage("img_next_front", next.front_resource)
            .SetText("txt_current", prev.name).SetText("txt_next", next.name)
            .SetActive("wdg_guests", next.guest_offset > 0).SetPlusText("txt_guests", next.guest_offset)
            .SetActive("wdg_buildings", buildings > 0).SetPlusText("txt_buildings", buildings);
        foreach (var (index, cell) in gifts.Index())
        {
            cell.Active = index < next.rewards.Count;
            if (!cell.Active) continue;
            cell.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(next.rewards[index].id))
                .SetPlusText("txt_count", next.rewards[index].count);
        }
    }

    public override void Close()
    {
        BGMManager.Instance.SpecialBGMVolumeUp();
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWNRANK_POPUP_CLOSE, count: 1);
        base.Close();
    }
}
