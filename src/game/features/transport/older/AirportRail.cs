using Engine;
using static TOWN.BuildingWorkAirport;

namespace TOWN;

/// <summary>One container in the older airport's popup. Orders and rewards roll in from the left.</summary>
public class AirportRail : Component
{
    const float SlideSeconds = 1, SlideWidth = 710;

    public SceneObject locked = null!, request = null!, wait = null!, reward = null!, buy = null!;
    public SceneObject[] request_items = [], reward_items = [];

    CONTAINER container = null!;
    SceneObject? current;
    long _shownSecond;

    public void Build(CONTAINER shown)
    {
        container = shown;
        Show(SceneTown.owner || container.state == STATE.REQUEST ? Due : null);
    }

    /// <summary>During the pause between two orders the page stays as it is.</summary>
    SceneObject? Due => !container.open ? UserHelper.GetRank() < container.rank ? locked : buy : container.state switch
    {
        STATE.REQUEST => request,
        STATE.DELIVERY => wait,
        STATE.REWARD => reward,
        _ => current,
    };

    void Show(SceneObject? page)
    {
        current = page;
        foreach (var one in (SceneObject[])[locked, request, wait, reward, buy])
        {
            one.KillTweens();
            one.Position = default;
            one.Active = one == page;
        }
        Refresh();
    }

    protected override void Update()
    {
        if (container == null || !SceneTown.owner) return;
        if (Due != current) SlideTo(Due!);
        long second = TimeControl.Now / TimeSpan.TicksPerSecond;
        if (second == _shownSecond) return;
        _shownSecond = second;
        if (current == wait) Refresh();
    }

    void SlideTo(SceneObject page)
    {
        if (page == wait && current == request)
        {
            current = wait;
            request.MoveLocalTo(new(-SlideWidth, 0, 0), SlideSeconds).OnFinished(() => Show(wait));
            return;
        }
        Show(page);
        page.Position = new(-SlideWidth, 0, 0);
        page.MoveLocalTo(default, SlideSeconds);
    }

    public void Refresh()
    {
        long left = Math.Max(0, container.time - TimeControl.Now);
        Object.GetWidgetHelper()
            .SetText("txt_locked", StringUtility.ComplexFormat(Localization.Get("220 Opens at level {0}."), container.rank))
            .SetPrice("btn_buy", KZMType.Gold, container.cost).SetActive("btn_send", container.IsComplete)
            .SetText("txt_time", StringUtility.toTime(left))
            .SetPrice("btn_finish", KZMType.BlueStone, TimeControl.Instance.toCash(left, 1));
        foreach (var (index, cell) in request_items.Index())
        {
            cell.Active = index < container.requests.Count;
            if (cell.Active) PaintBox(cell, container.requests[index]);
        }
        foreach (var (index, parcel) in reward_items.Index())
        {
            parcel.Active = index < container.rewards.Count;
            if (parcel.Active)
                BoxCell.PaintParcel(parcel, container.rewards[index].Whole, container.rewards[index].complete);
        }
    }

    static void PaintBox(SceneObject cell, ITEM box)
    {
        var help = box.Help;
        bool helped = help != null && !help.IsEmpty() && help.helper != USER.User.current.info.player_id;
        BoxCell.Paint(cell, box, asked: help?.IsEmpty() == true, helped ? help!.helper_name : null);
        cell.GetWidgetHelper().SetTexture("tex_photo", ProfileManager.Instance.@default);
    }
}
