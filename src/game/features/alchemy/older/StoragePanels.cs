using System.Collections;
using Engine;
using TOWN.ALCHEMY;

namespace TOWN;

/// <summary>
/// The tent as the older storage had it: it also takes from the special storage, tells how many ranks the material
/// would bring, and counts them up after the roll.
/// </summary>
public class UIPopupStoreAlchemy : UIPopupAlchemyBuilding
{
    public SceneObject rank_up = null!;

    bool is_show_adv_button;
    /// <summary>Before the roll: the rank, with the filled share of it as the fraction.</summary>
    float _progress;

    protected override bool KeepsLogs => false;
    protected override IEnumerable<Shelf> Shelves => Shelf.Special.Prepend(Shelf.Normal);

    static float Progress => Tent.rank + (Tent.IsTopRank ? 0 : UIAlchemyRank.ShareOf(Tent));

    protected override IEnumerable<ITEM_DATA> MakeDataList() =>
        base.MakeDataList().Where(held => held.data is not BuildingSystemData);

    protected override void UpdateRankGhostBar()
    {
        base.UpdateRankGhostBar();
        MaxSetting(Widgets, Tent, ChosenPoints);
    }

    public static void MaxSetting(UIWidgetHelper widgets, BuildingWorkAlchemy work, int added)
    {
        int total = work.RankData.exp + work.exp + added;
        var reached = GameDatabase.Instance.alchemy_ranks.FindLast(row => row.exp <= total)!;
        int gained = reached.rank - work.rank;
        widgets.SetActive("wdg_up_notice", gained > 0).SetText("txt_up_count", $"{Figures.Level(gained)} UP")
            .SetImageFill("img_beyond", gained > 0 ? MathUtility.Dive(total - reached.exp, reached.exp_max) : 0);
    }

    protected override void OpenMergeConfirmPopup(List<DATA> picks)
    {
        is_show_adv_button |= OffersAdvert;
        _progress = Progress;
        base.OpenMergeConfirmPopup(picks);
    }

    /// <summary>The gauge moves a rank a second, and stops at each until the player has seen it.</summary>
    protected override IEnumerator Reopen()
    {
        Open(work);
        is_playing = true;
        Widgets.SetActive("wdg_counting", true);
        while (_progress < Progress)
        {
            int shown = (int)_progress;
            _progress = MathF.Min(_progress + Time.Step, Progress);
            rank.Set((int)_progress, _progress % 1, 0);
            rank_up.Active = (int)_progress > shown;
            Widgets.SetText("txt_LvUp", UIAlchemyRank.Title((int)_progress));
            do yield return null;
            while (rank_up.Active);
        }
        rank.Set(Tent);
        Widgets.SetActive("wdg_counting", false);
        is_playing = false;
    }

    public void OnCloseRankUp() => rank_up.Active = false;

    public override void OnEnd()
    {
        if (is_show_adv_button) RewardAdvertisement.SetExtraRewardSkipTime();
        is_show_adv_button = false;
    }
}

/// <summary>The pot as the older storage had it, with a price of its own and without adverts.</summary>
public class UIPopupStorePot : UIPopupAlchemyShard
{
    protected override Item Price => Tent.RankData.currency_pot;
    protected override string Question => "1550 Use the pot?";
    protected override string Action => "alchemy_pot_use";
    protected override bool OffersAdvert => false;
    protected override bool KeepsLogs => false;

    /// <summary>The back key is left to <see cref="UIPopupBrewing.Esc"/>, which would else close the window.</summary>
    protected override void Update()
    {
        if (Input.AnyDown && !Input.WentDown(Key.Escape)) mileage.CloseTooltip();
    }

    protected override void UpdateRankGhostBar()
    {
        base.UpdateRankGhostBar();
        UIPopupStoreAlchemy.MaxSetting(Widgets, Tent, ChosenPoints);
    }
}
