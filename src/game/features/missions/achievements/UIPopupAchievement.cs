using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;
using Achievement = TOWN.Achievement;
using ITEM = USER.Achievement.ITEM;

/// <summary>The page of achievements: each line shows the tier that the player has come to.</summary>
public class UIPopupAchievement : Component
{
    [Record]
    public class LIST
    {
        const int Stars = 5;

        public ReuseGrid grid = null!;
        public SceneObject clear_effect = null!, all_obtain_button = null!;

        [Runtime] public List<ITEM> list = [];

        public bool IsObtain() => Items.Exists(IsCollectable);
        public void SettingObtainButton() => all_obtain_button.Get<Button>()!.Interactive = IsObtain();

        public void Build()
        {
            Sort();
            grid.Init(list.Count, (cell, index) => FillData(cell, list[index]));
            SettingObtainButton();
        }

        /// <summary>The order stays, so that no row slips away from under the pointer.</summary>
        public void Refresh()
        {
            grid.Refresh();
            SettingObtainButton();
        }

        public void Sort() => list =
        [
            .. Items.Where(item => item.GetData() is { view: true } tier && IsListed(tier))
                .OrderBy(item => (item.GetSortValue(), item.id)),
        ];

        public void FillData(SceneObject cell, ITEM item)
        {
            var tier = item.GetData()!;
            cell.Name = $"{Achievement.GroupOf(tier.id)}";
            var row = Paint(cell.GetWidgetHelper(), item).SetText("txt_title", $"{tier.title} ({tier.grade + 1})")
                .SetText("txt_desc", tier.subjects[0].title).SetText("txt_reward", Figures.Number(tier.rewards[0].count))
                .SetActive("wdg_clear", item.reward);
            int tiers = TiersOf(tier).Count, collected = tier.grade + (item.reward ? 1 : 0);
            for (int star = 0; star < Stars; star++)
                row.SetActive("img_start_check_", star, star < tiers)
                    .SetImageGray("img_start_check_", star, star >= collected);
        }

        public void PlayClearEffect(SceneObject cell, AchievementData collected)
        {
            Engine.Widget.AddChild(cell, clear_effect).Destroy(1);
            if (collected.grade < Stars)
                cell.GetWidgetHelper()
                    .GetObject("img_start_check_", collected.grade)!.ScaleFrom(new(1.5f, 1.5f, 1), .3f);
        }
    }

    public LIST list = new();
    public Label completed_count = null!;

    static List<ITEM> Items => User.me.achievement.data;

    static bool IsListed(AchievementData tier) => tier.type == AchievementData.TYPE_ACHIEVEMENT;

    static bool IsCollectable(ITEM item) => item.GetData() is { view: true } && Achievement.CanCollect(item);

    public static List<AchievementData> TiersOf(AchievementData tier) =>
        GameDatabase.Instance.achievements.FindAll(row => Achievement.GroupOf(row.id) == Achievement.GroupOf(tier.id));

    /// <summary>What every list of achievements shows of one.</summary>
    public static UIWidgetHelper Paint(UIWidgetHelper row, ITEM item)
    {
        var tier = item.GetData()!;
        var goal = tier.subjects[0];
        row.GetObject("img_success")!.Get<Button>()!.Interactive = Achievement.CanCollect(item);
        return row.SetAtlasImage("img_icon", goal.icon).SetActive("img_success", !item.reward)
            .SetText("txt_gauge", Figures.Progress(item.value, goal.count))
            .SetImageFill("img_gauge", MathF.Min(1, item.GetAmount()))
            .SetAtlasImage("img_reward", AssetHelper.GetResource(tier.rewards[0].id));
    }

    // A new friend may complete one while the player looks.
    protected override void Start() => GameEvent.Receive(ACHIEVEMENT_NOTIFY).Where(_ => Running).Subscribe(_ => list.Refresh()).AddTo(this);

    public void Open(SceneObject host) => Open();
    public void Close() { }
    public void OnClose() { }

    public void Open()
    {
        list.Build();
        RefreshCompletedCount();
    }

    public void OnSuccess(SceneObject row)
    {
        if (Items.Find(one => Achievement.GroupOf(one.id) == row.Id()) is not { } item || !Achievement.CanCollect(item)) return;
        var tier = Achievement.Collect(item);
        MissionRewards.Pay(tier.rewards, row.GetWidgetHelper().GetObject("img_reward")!, reward =>
        {
            if (MissionRewards.IsCash(reward.id)) MissionRewards.LogCash("업적 보상", reward.count, this, tier.id);
        });
        GameEvent.Publish(ACHIEVEMENT_REWARD, tier.id);
        GameEvent.Publish(ACHIEVEMENT_NOTIFY, count: 1);
        list.Refresh();
        list.PlayClearEffect(row, tier);
        RefreshCompletedCount();
        CheckBedge();
    }

    public void OnAllSuccess()
    {
        List<AchievementData> collected = [];
        // The next tier may have been reached too.
        while (list.IsObtain())
        {
            var tiers = Items.FindAll(IsCollectable).ConvertAll(Achievement.Collect);
            var sums = tiers.SelectMany(tier => tier.rewards).GroupBy(reward => reward.id)
                .Select(same => new RewardData(same.Key, same.Sum(reward => reward.count), 0));
            MissionRewards.Pay([.. sums], list.all_obtain_button);
            GameEvent.Publish(ACHIEVEMENT_REWARD_ALL);
            GameEvent.Publish(ACHIEVEMENT_NOTIFY, count: 1);
            collected.AddRange(tiers);
        }
        if (collected.Count == 0) return;
        Open();
        foreach (var cell in list.grid.Live.Values)
            if (collected.FindLast(tier => Achievement.GroupOf(tier.id) == cell.Id()) is { } tier)
                list.PlayClearEffect(cell, tier);
        CheckBedge();
    }

    public void RefreshCompletedCount()
    {
        int total = GameDatabase.Instance.achievements.Count(IsListed);
        completed_count.Text = Figures.Progress(User.me.achievement.GetCompletedCount(), total);
    }

    public void CheckBedge()
    {
        if (SceneTown.Instance != null && SceneTown.Instance.FindBuildingWorkResort() is { } lobby) lobby.CheckBadges();
    }
}
