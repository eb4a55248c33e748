using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The finds of an expedition in closed chests. They are the player's as soon as they are added; this only shows them.
/// </summary>
public class UIPopupTreasureCaveReward : Component
{
    public sealed class REWARD(int id, int count, int grade, bool isSpecial, bool isBonus)
    {
        public readonly int id = id, count = count, grade = grade;
        public readonly bool isSpecial = isSpecial, isBonus = isBonus;
        public CaveRewardItem obj = null!;
        public bool isReceived, isPlaying;
    }

    /// <summary>The numbers below a size in a random order, over and over.</summary>
    public class RANDOM_INDEXER
    {
        readonly List<int> list = [];
        int offset;

        public void Make(int size)
        {
            Clear();
            list.AddRange(Enumerable.Range(0, size));
            list.Shuffle();
        }

        public int Next()
        {
            if (offset == list.Count) Make(list.Count);
            return list[offset++];
        }

        public void Clear()
        {
            list.Clear();
            offset = 0;
        }
    }

    public SceneObject root = null!, grid = null!, item = null!, close_zone = null!;
    public Label npc_message = null!;
    public float open_box_time = .5f, reward_ani_interval = .25f, wait_for_close = .5f;
    public Ease open_box_curve = Ease.OutBack;

    readonly List<REWARD> rewards = [];
    readonly Winnings _winnings = new();
    Action? onClosedCallback;
    int area_id;
    bool IsClosing;

    public bool IsOpen => root.Active;
    public bool IsPlaying => rewards.Exists(reward => reward.isPlaying);
    public bool CanClose => !IsPlaying && !IsClosing && rewards.TrueForAll(reward => reward.isReceived);

    public UIPopupTreasureCaveReward Init()
    {
        StopRoutines();
        IsClosing = root.Active = false;
        Clear();
        return this;
    }

    public UIPopupTreasureCaveReward SetAreaId(int id)
    {
        area_id = id;
        return this;
    }

    public void SetOnClosed(Action? callback) => onClosedCallback = callback;

    public UIPopupTreasureCaveReward AddReward(int id, int count, int grade, bool isSpecial) =>
        Add(new(id, count, grade, isSpecial, isBonus: false));

    public UIPopupTreasureCaveReward AddRewardBonus(int id, int count) => Add(new(id, count, 0, false, isBonus: true));

    UIPopupTreasureCaveReward Add(REWARD reward)
    {
        _winnings.Book(reward.id, reward.count);
        rewards.Add(reward);
        return this;
    }

    public void Open()
    {
        StopRoutines();
        root.Active = true;
        Build();
        Advise();
    }

    void Build()
    {
        foreach (var (index, reward) in rewards.Index())
        {
            reward.obj = Widget.AddChild(grid, item).Get<CaveRewardItem>()!;
            reward.obj.Name = $"reward_{index}";
            reward.obj.IsBonus = reward.isBonus;
            reward.obj.ShowBox();
        }
    }

    void Advise()
    {
        close_zone.Active = CanClose;
        npc_message.Text = Localization.Get(CanClose ? "1542 All open! Click to close." : "1536 Open the boxes!");
    }

    public void OnSelect(SceneObject obj)
    {
        if (rewards.Get(StringUtility.GetIndex(obj.Name)) is not { isReceived: false } reward) return;
        reward.isReceived = true;
        reward.obj.Fill([.. Decoys(reward, reward.obj.Symbols - 1), new(reward.id, reward.count)]);
        reward.obj.SelectBackground(reward.grade - 1);
        StartRoutine(_OnOpenBox(reward));
    }

    /// <summary>Other things that the chest might have held.</summary>
    IEnumerable<Item> Decoys(REWARD reward, int wanted)
    {
        var pool = CaveRolls.Pool(area_id, reward.isBonus).FindAll(row => reward.isBonus || row.grade == reward.grade);
        var real = pool.Find(row => row.reward_id == reward.id);
        var siblings = pool.FindAll(row => row.reward_id != reward.id);
        if (real != null && siblings.Count <= wanted) siblings.Add(real);
        siblings.Shuffle();
        for (int i = 0; i < wanted; i++)
        {
            var row = siblings.Count > 0 ? siblings[i % siblings.Count] : null;
            var counts = RandomUtility.IsCheck() ? row?.special_count : row?.shard_count;
            yield return new(row?.reward_id ?? reward.id, Math.Max(1, counts.GetRandom()));
        }
    }

    IEnumerator _OnOpenBox(REWARD reward)
    {
        reward.isPlaying = true;
        yield return reward.obj.Roll(open_box_time, open_box_curve);
        reward.obj.Celebrate(reward.isSpecial);
        reward.isPlaying = false;
        Advise();
    }

    public void Close()
    {
        if (CanClose) StartRoutine(_onClose());
    }

    IEnumerator _onClose()
    {
        ReleaseBanners();
        IsClosing = true;
        UIWidgetBuilding.badge_update = true;
        foreach (var reward in rewards)
        {
            _winnings.Fly(reward.obj.Object);
            reward.obj.Object.ScaleTo(0, reward_ani_interval).Eased(Ease.InBack);
            yield return reward_ani_interval;
        }
        yield return wait_for_close;
        IsClosing = false;
        ForceToClose();
    }

    static void ReleaseBanners()
    {
        UIPanelNotification.Instance.StopRelease();
        UIPanelNotification.Instance.Next();
    }

    public void ForceToClose()
    {
        root.Active = false;
        onClosedCallback?.Invoke();
        Clear();
    }

    public void Clear()
    {
        foreach (var reward in rewards) reward.obj.Object.DestroyNow();
        rewards.Clear();
        _winnings.Settle();
        onClosedCallback = null;
        area_id = 0;
    }

    // The popup can be taken away while chests are still shut.
    protected override void OnDisable()
    {
        _winnings.Settle();
        if (UIPanelNotification.Instance != null) UIPanelNotification.Instance.StopRelease();
    }
}

/// <summary>One chest. It opens into a strip of finds that runs past and stops on the real one.</summary>
public class CaveRewardItem : Component
{
    static readonly Color SpecialCount = new(1, .9411765f, 0);

    public SceneObject root_lock = null!, root_lock_bonus = null!, scroll = null!, rays = null!;
    public Reel reel = null!;
    public Cheer cheer = null!;
    public Sprite back = null!;
    /// <summary>By grade.</summary>
    public Color[] back_colors = [];
    public Color back_color_bonus;
    /// <summary>Each run of the strip takes one of them.</summary>
    public Ease[] animations = [Ease.OutCubic, Ease.OutQuint, Ease.OutBack];
    public int Symbols = 8;
    public float run_time = 1.3f;
    [Runtime] public bool IsBonus;

    public void CloseAll() => root_lock.Active = root_lock_bonus.Active = false;

    public SceneObject ShowBox()
    {
        CloseAll();
        var box = IsBonus ? root_lock_bonus : root_lock;
        box.Active = true;
        return box;
    }

    public void SelectBackground(int index) =>
        back.Color = IsBonus ? back_color_bonus : back_colors.Get(index, Color.White);

    /// <param name="finds">The last is the real one.</param>
    public void Fill(List<Item> finds)
    {
        scroll.Active = true;
        reel.Show(finds, (cell, find) => cell.SetItem(find.id, find.count).SetText("txt_count", Figures.Count(find.count)));
        reel.Position = 0;
    }

    public IEnumerator Roll(float growSeconds, Ease growth)
    {
        CloseAll();
        SoundManager2.Instance.Play("cave_chest");
        scroll.Scale = new Vector3(1, 0, 1);
        scroll.ScaleTo(1, growSeconds).Eased(growth);
        yield return growSeconds;
        Tweens.Number(0, Symbols - 1, run_time, at => reel.Position = at).Eased(animations.GetRandom()).For(Object);
        yield return run_time;
    }

    public void Celebrate(bool special)
    {
        SoundManager2.Instance.Play(special ? "win_big" : "win_small");
        scroll.PunchScale(new(.1f, .1f, 0), .4f);
        cheer.Play();
        rays.Active = special;
        if (!special || reel.Cell(Symbols - 1).GetObject("txt_count")?.Get<Label>() is not { } count) return;
        // Yellow alone is lost on the pale card.
        (count.OutlineColor, count.Outline, count.Color) = (count.Color, 3, SpecialCount);
    }
}
