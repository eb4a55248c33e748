using System.Collections;
using System.Numerics;
using Engine;
using UI;

namespace TOWN;

/// <summary>
/// Shows rewards one by one: <c>UIPopupReward.Popup("town_popup_reward").Add(id, count).Open(false, false)</c>. They are booked as it opens,
/// unless the caller has done that. So call it in the step that marks them as taken, and both are saved together; when the player
/// collects, they only fly to their counters.
/// </summary>
public class UIPopupReward : UIPopupBase
{
    const int MostColumns = 7, MostRows = 3;
    const float SlotPause = .2f;

    public Widget window = null!;
    public Flow grid = null!;
    public SceneObject item = null!;
    public UIHurry hurry = null!;
    /// <summary>Runs once, when the dialog closes.</summary>
    public Callbacks @event = new();

    readonly List<Item> rewards = [];
    readonly List<int> mark_target = [];
    readonly List<SceneObject> list = [];
    bool isSave = true, isGameEventPublish = true, isView, isClick, isReward;
    float delay_time_after_reward = 1;
    Action? onComplete;
    Vector2 _smallest;
    public IReadOnlyList<Item> Rewards => rewards;

    /// <summary>The rewards on show have not flown to their counters yet.</summary>
    bool _owed;

    protected override void Awake() => _smallest = window.Size;

    public static UIPopupReward Popup(string name = "town_popup_reward")
    {
        var dialog = UIPopupRoot.Activate<UIPopupReward>(name) ?? throw new ArgumentException($"'{name}' is no reward dialog");
        do dialog.Settle();
        while (dialog._owed);
        dialog.StopRoutines();
        dialog.Get<Widget>()!.Alpha = 0;        // it has no way out before it is opened
        dialog.rewards.Clear();
        dialog.mark_target.Clear();
        dialog.Widgets.SetAtlasImage("img_gift", "gift");
        return dialog.SetTitle(Localization.Get("reward.title")).SetAdditionalTextEffect("");
    }

    /// <summary>For what follows a purchase: it waits until the player has seen and collected what is on show. With nothing on show it runs at once.</summary>
    public static void WhenCollected(Action next)
    {
        var shown = Array.Find(UIPopupRoot.Instance.items, static popup => popup.Active && popup.Get<UIPopupReward>() != null);
        if (shown == null) next();
        else shown.Get<UIPopupReward>()!.onComplete += next;
    }

    public UIPopupReward Add(int id, int count) => Add(new Item(id, count));
    public UIPopupReward Add(KZMType id, int count) => Add((int)id, count);
    public UIPopupReward Add(Item item) => AddList([item]);
    public UIPopupReward AddList(IEnumerable<Item> items) => With(() => rewards.AddRange(items));
    public UIPopupReward AddBuffMark(int id) => With(() => mark_target.Add(id));
    public UIPopupReward SetTitle(string text) => With(() => Widgets.SetText("txt_title", text));
    /// <summary>The box that has been opened. It shakes before its contents appear.</summary>
    public UIPopupReward SetBox(int id) =>
        SetTitle(AssetHelper.GetName(id)).With(() => Widgets.SetAtlasImage("img_gift", AssetHelper.GetResource(id)));
    public UIPopupReward SetSave(bool save) => With(() => isSave = save);
    public UIPopupReward SetGameEventPublish(bool publish) => With(() => isGameEventPublish = publish);
    public UIPopupReward SetComplete(Action? action) => With(() => onComplete = action);
    public UIPopupReward SetDelayTimeAfterReward(float seconds) => With(() => delay_time_after_reward = seconds);

    /// <summary>A line above the rewards in place of the usual one, such as the rank of a prize.</summary>
    public UIPopupReward SetAdditionalTextEffect(string text) =>
        With(() => Widgets.SetText("txt_effect", text).SetActive("txt_effect", false).SetTextVisible("txt_desc", string.IsNullOrWhiteSpace(text)));

    UIPopupReward With(Action change)
    {
        change();
        return this;
    }

    public UIPopupReward Open(bool _isView, bool _isfastView = false)
    {
        isView = _isView;
        isClick = false;
        isReward = false;
        _owed = true;
        Get<Widget>()!.Alpha = 1;
        Widgets.SetActive("wdg_buttons", false);
        Build();
        StopRoutines();
        StartRoutine(Play(_isfastView));
        Begin();
        if (!isView && isGameEventPublish) Book();
        return this;
    }

    void Book()
    {
        foreach (var reward in rewards.ToArray()) GameEvent.Obtain(reward.id, reward.count);
        if (isSave && USER.Archive.Instance != null) USER.Archive.Instance.Flush();
    }

    void Build()
    {
        foreach (var old in list) old.DestroyNow();
        list.Clear();
        foreach (var (index, reward) in rewards.Index())
        {
            var slot = Widget.AddChild(grid.Object, item);
            slot.Name = index.ToString();
            slot.Get<Widget>()!.Alpha = 0;
            slot.GetWidgetHelper().SetItemImage("img_icon", reward.id).SetText("txt_count", Figures.Count(reward.count))
                .SetActive("img_item_type", (KZMType)IDHelper.GetType(reward.id) == KZMType.Shard)
                    .SetActive("wdg_buff_mark", mark_target.Contains(reward.id));
            list.Add(slot);
        }
        FitWindow();
    }

    // The window grows with the rewards as far as the screen allows; then they shrink.
    void FitWindow()
    {
        int count = Math.Max(1, list.Count), rows = (count + MostColumns - 1) / MostColumns;
        float scale = MathF.Min(1, MostRows / (float)rows);
        var pitch = grid.Cell + grid.Gap;
        grid.Columns = (count + rows - 1) / rows;
        grid.Object.Scale = new(scale);
        window.Size = _smallest + new Vector2(Math.Max(0, grid.Columns - 4), Math.Min(rows, MostRows) - 1) * pitch;
        grid.LayoutNow();
    }

    IEnumerator Play(bool fast)
    {
        Widgets.SetActive("wdg_gift", !fast);
        hurry.Begin();
        if (!fast) yield return hurry.Wait(1.5f);
        Widgets.SetActive("wdg_gift", false).SetActive("txt_effect", true);
        foreach (var slot in list)
        {
            slot.Get<Widget>()!.Alpha = 1;
            slot.Get<Tween>()!.PlayFromStart();
            yield return hurry.Wait(SlotPause);
        }
        yield return hurry.Wait(fast ? .2f : .5f);
        hurry.End();
        Widgets.SetActive("wdg_buttons", true);
        isClick = true;
        while (!isReward) yield return null;
        float delay = delay_time_after_reward;
        HandOver();
        hurry.Begin();
        if (delay > 0) yield return hurry.Wait(delay);
        Close();
    }

    void HandOver()
    {
        bool flies = isGameEventPublish;
        _owed = false;
        isSave = true;
        isGameEventPublish = true;
        delay_time_after_reward = 1;
        if (flies) foreach (var (reward, slot) in rewards.Zip(list).ToArray()) Release(reward, slot);
    }

    void Release(Item reward, SceneObject slot)
    {
        var from = UIPosition.Instance.GetLocalPosition(slot);
        slot.Get<Widget>()!.Alpha = 0;
        BaseObjectMovement.delay = 0;
        Flights.Send(reward, from);
    }

    /// <summary>Ends the present use, also when the dialog is taken away before the player has collected.</summary>
    void Settle()
    {
        if (_owed) HandOver();
        var done = onComplete;
        onComplete = null;
        isClick = false;
        isReward = false;
        // If it fails, the dialog must close all the same: it has no other way out.
        if (done != null) Guard.Run(done);
    }

    public void OnReward()
    {
        if (!isClick || isReward) return;
        isReward = true;
        Widgets.SetActive("wdg_buttons", false);
        SoundManager2.Instance.Play("pickup_2");
    }

    public void OnMail()
    {
        if (!isClick) return;
        OnReward();
        UIPopupRoot.Instance.Close("town_event_shop");
        UIPopupRoot.Instance.Open("town_mails");
    }

    public void Close()
    {
        Settle();
        if (_owed) return;      // the completion has brought the next rewards
        var once = @event;
        @event = new();
        once.Run();
        End(true);
    }

    /// <summary>Only collecting closes it.</summary>
    public override void Esc() { }

    protected override void OnDisable()
    {
        if (!Object.Active) Settle();
    }
}
