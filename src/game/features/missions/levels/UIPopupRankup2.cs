using System.Collections;
using System.Numerics;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Celebrates a new level: Lina cheers, then a page shows what it opens and what it has paid.</summary>
public partial class UIPopupRankup2 : UIPopupBase
{
    const float FirstCheer = 4.5f, SecondCheer = 1;
    /// <summary>How far Lina steps aside for the page, and how near to the screen's edge: in a narrow window she looks out from behind the page.</summary>
    const float HostAside = 540, HostRoom = 100;
    const int StarterEventsLevel = 5, RatingLevel = 30, LevelGuide = 1;

    /// <summary>Holds the celebration back while the story plays.</summary>
    public static bool delay;
    /// <summary>False while the story waits for a dialogue.</summary>
    public static bool play = true;

    [Record]
    public class RANKUP : PANEL
    {
        public Label text_rank = null!, text_gold = null!, text_cash = null!;
        public SceneObject icon_gold = null!, icon_cash = null!;

        public Vector3 GetGoldPosition() => MissionRewards.PlaceOf(icon_gold);
        public Vector3 GetCashPosition() => MissionRewards.PlaceOf(icon_cash);

        public void Build(int level, List<PlayerLevelData> rows)
        {
            text_rank.Text = $"{level}";
            Show(text_gold, KZMType.Gold);
            Show(text_cash, KZMType.BlueStone);

            void Show(Label label, KZMType currency)
            {
                int count = rows.Find(row => row.id == (int)currency)?.count ?? 0;
                label.Object.Parent!.Active = count > 0;
                label.Text = $"{count:N0}";
            }
        }
    }

    [Record]
    public class NPC : PANEL
    {
        public Animator anim = null!;
        public SceneObject frame = null!;
    }

    public RANKUP rankup = new();
    public REWARD reward = new();
    public NPC npc = new();
    public SceneObject x_button = null!;

    [Runtime] public int level;

    bool reward_next, _hurried;

    static UIPopupRankup2() => World.Emptied += static () => delay = false;

    public static SceneObject Execute(int level) => UIPopupRoot.Instance.Open("town_rankup", level)!;

    protected override void Awake() => Portrait.Make("lina_happy", npc.frame);

    public void Open(int level)
    {
        x_button.Active = false;
        UIPopupRoot.Instance.Close("message_system");
        UIPopupRoot.Instance.OtherClose(Object);
        GameEvent.Publish(RANK, level, 1);
        this.level = level;
        StopRoutines();
        StartRoutine(_Play());
        UIPageManager.Instance.Open(-1);
        BGMManager.Instance.SpecialBGMVolumeDown();
    }

    IEnumerator _Play()
    {
        npc.main.CompleteTweens();
        npc.main.Position = Vector3.Zero;
        reward.Close();
        rankup.Open();
        rankup.Build(level, GameDatabase.Instance.playerLevels.FindAll(row => row.level == level));
        _hurried = false;
        npc.anim.Play("lina_compliment1", 0);
        yield return Cheer(FirstCheer);
        npc.anim.Play("lina_compliment1_2", 0);
        yield return Cheer(SecondCheer);

        float edge = npc.main.Get<Widget>()!.Canvas!.Width / 2f;
        npc.main.MoveLocalTo(new(-MathF.Min(HostAside, edge - HostRoom), 0, 0), 1, Axes.X);
        rankup.Close();
        reward.Open();
        reward_next = false;
        reward.Build(level);
        yield return reward.list.Count * Cells.PopSeconds;
        x_button.Active = true;
        while (!reward_next) yield return null;
        reward.NextEvent();
        Close();
    }

    IEnumerator Cheer(float seconds)
    {
        for (double end = Time.Now + seconds; Time.Now < end && !_hurried;) yield return null;
    }

    /// <summary>Who has seen enough cheering taps anywhere.</summary>
    public void OnHurry() => _hurried = true;

    public void OnRewardNext() => reward_next = true;
    public override void Esc() => OnRewardClose();

    public void OnRewardClose()
    {
        if (!x_button.Active) return;
        reward.NextEvent();
        Close();
    }

    public void OnClose()
    {
        if (level >= RatingLevel) GameEvent.Publish(APP_RATE_US_CHECK);
        Close();
    }

    public void Close()
    {
        reward.Close();
        Object.Active = false;
        BGMManager.Instance.SpecialBGMVolumeUp();
        UIPageManager.Instance.Default();
        if (USER.User.me.tutorial.CheckGuide(LevelGuide)) GameEvent.Publish(CHAPTER_ADVANCE, count: 1);
        foreach (var news in (GameEvent.BEHAVIOUR[])[GOLD_UPDATE, CASH_UPDATE, POPUP_RANK_UP_CLOSE, GUIDE_LEVEL])
            GameEvent.Publish(news, count: 1);
        if (level != StarterEventsLevel) return;
        GameEvent.onOpenEventPopup.OnNext(new()
        {
            check_reward = true,
            types = [KZMEvent.NEWBE, KZMEvent.DAILY_RENEW, KZMEvent.EVENT_1, KZMEvent.EVENT_3, KZMEvent.EVENT_4],
        });
    }

    /// <summary>Something else may have closed the page before the gifts could fly.</summary>
    protected override void OnDisable()
    {
        if (SceneTownCurrency.Instance != null) SceneTownCurrency.Instance.ShowGifts(level);
    }

    public void OnShowTooltip(SceneObject cell)
    {
        int id = cell.Id();
        bool bundle = reward.bundles.TryGetValue(cell.Name, out string? about);
        if (!bundle)
            about = GameDatabaseSearch.Building(id) is { } building
                ? Localization.Format("level.building_kind", building.GetCategoryName())
                : AssetHelper.GetInformation(id);
        if (!bundle && reward.elsewhere.TryGetValue(cell.Name, out int map)) about = $"{TownMap.NameOf(map)}\n{about}".TrimEnd();
        if (about == "") return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(bundle ? Localization.Get(cell.Name) : AssetHelper.GetName(id)).AddLine()
            .AddContents(about!).End().Show(cell, new(0, 90, 0));
    }
}
