using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// A character of the story. The record says whether it is there, and whether it asks the player for goods.
/// </summary>
public class NPC : Selectable
{
    /// <summary>The place in the record at which it stands on its pivot and has something to tell.</summary>
    const int AtPivot = 1;

    public KZMJob job;
    public SceneObject model = null!;
    /// <summary>The object that its bubble belongs to.</summary>
    public SceneObject ui = null!;
    public SceneObject pivot = null!;
    [Runtime] public NPCWidget? order_widget;

    /// <summary>How far it steps aside when the player has built on its post.</summary>
    const float LongestStep = 12;

    SceneObject? head;
    IDisposable? _storageWatch;
    Vector3? _post;

    public SceneObject HEAD => head != null ? head : head = model.FindDeep(Characters.Crown) ?? model;

    protected virtual bool IsThere => Place != 0;

    int Place => UserHelper.GetNpc(User.current).GetIndex(ID);
    int OrderId => UserHelper.GetNpc(User.me).GetOrder(ID);
    ChapterNpcOrderData? Order => GameDatabase.Instance.chapter_npc_order.Find(row => row.id == OrderId);

    public virtual void Init()
    {
        bool there = IsThere;
        model.Active = there;
        EnableCollider(there);
        if (there) TakePost();
        UpdateWidget();
        _storageWatch ??= GameEvent.onStorageUpdate.Subscribe(_ => RefreshWidget()).AddTo(this);
    }

    protected override void Start() => GameEvent.onPageCenterOpen.Where(_ => model.Active && IsAtPost).Subscribe(_ => TakePost()).AddTo(this);

    bool IsAtPost => model.WorldPosition == pivot.WorldPosition;

    /// <summary>Stands where the story wants it, or beside what the player has set down there.</summary>
    void TakePost()
    {
        var post = _post ??= pivot.WorldPosition;
        if (SceneTown.Instance.grid.IsBuiltOver(post)) Navigation.Nearest(post, LongestStep, out post);
        pivot.WorldPosition = model.WorldPosition = post;
        model.WorldRotation = pivot.WorldRotation;
    }

    public virtual void Stop()
    {
        model.Active = false;
        RemoveWidget();
    }

    public virtual bool IsNudge() => Place == AtPivot;

    public override void Select(bool long_press)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.NPC_SELECT, (int)job, 1);
        SceneTown.BuildingLandUnselect();
        if (order_widget != null) OpenOrder();
    }

    public void EnableCollider(bool enable)
    {
        if (Get<Collider>() is { } collider) collider.Enabled = enable;
    }

    public void SetNpcPositionAndRotation(
        SceneObject @object, float x, float y, float z, float rotation, string? motion)
    {
        @object.WorldPosition = new(x, y, z);
        @object.WorldRotation = Turn.FromAngles(Vector3.UnitY * rotation);
        if (!string.IsNullOrEmpty(motion) && @object.Get<Animator>() is { } animator) animator.Play(motion);
    }

    public void UpdateWidget()
    {
        if (OrderId < 1 || !SceneTown.owner) return;
        order_widget = SceneTownWidget.Instance.Add("npc_service_request", ui, HEAD, _ => OpenOrder());
        RefreshWidget();
    }

    public void RemoveWidget()
    {
        order_widget = null;
        if (ui != null) SceneTownWidget.Instance.Remove(ui);
    }

    /// <summary>Shows the first good that is short, or that all are there.</summary>
    public void RefreshWidget()
    {
        if (order_widget is not NPCServiceRequest bubble) return;
        // Another bubble has taken its place, and it may serve somebody else by now.
        if (bubble.target != ui) order_widget = null;
        else if (Order is { } order) bubble.Show(order.list);
        else RemoveWidget();
    }

    /// <summary>The finger stays until the bubble is tapped.</summary>
    public void PointAtWish()
    {
        if (order_widget is NPCServiceRequest { nudge: { } finger }) finger.Active = true;
    }

    void OpenOrder()
    {
        if (Order is not { } order)
        {
            RemoveWidget();
            return;
        }
        UIPopupRoot.Activate<UIPopupNpcOrder>("town_npc_order")!
            .Clear().SetDesc(order.script).AddRecipes(order.list).CallbackOk(Answer).Open();
    }

    void Answer()
    {
        foreach (var goods in Order?.list ?? []) GameEvent.Publish(GameEvent.BEHAVIOUR.NPC_BUY, goods.id, goods.count);
        UserHelper.GetNpc(User.me).SetOrder(ID, 0);
        RemoveWidget();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CHAPTER_NPC_ORDER_RESPONSE, ID, 1);
    }
}
