using Engine;

namespace MiniGame.SideScrolling;

/// <summary>Something in the water that the swimmer can touch.</summary>
public class SideScrollingObject : Component
{
    public const int Enemy = 1;

    /// <summary>Any other than <see cref="Enemy"/> is picked up, and names the effect that shows it.</summary>
    public int type;
    /// <summary>Further bodies of the same thing.</summary>
    public SideScrollingObjectChild[] children = [];
    public List<ObjectValue> object_effects = [];
    /// <summary>Its kind, and its number among those of the kind.</summary>
    [Runtime] public int pool_id;
    [Runtime] public long object_id;

    Action<SideScrollingObject>? return_to_pool;

    public virtual int GetObjectType() => type;
    public virtual void SetParent(SideScrollingObject parent) { }
    public virtual SideScrollingObject GetParent() => this;
    public virtual void ReturnToPool() => return_to_pool?.Invoke(this);
    public virtual void SetReturnToPoolEvent(Action<SideScrollingObject> callback) => return_to_pool = callback;
    public virtual List<ObjectValue> GetEffects() => object_effects;

    public virtual void Init(int pool_id, long object_id)
    {
        this.pool_id = pool_id;
        this.object_id = object_id;
        foreach (var child in children)
        {
            child.Init(pool_id, object_id);
            child.SetParent(this);
        }
    }

    public void SetEffects(IEnumerable<ObjectValue> values) =>
        object_effects = [.. values.Select(one => new ObjectValue { type = one.type, value = one.value })];
}

public class SideScrollingObjectChild : SideScrollingObject
{
    SideScrollingObject? parent;

    public override int GetObjectType() => parent != null ? parent.GetObjectType() : 0;
    public override void SetParent(SideScrollingObject parent) => this.parent = parent;
    public override SideScrollingObject GetParent() => parent != null ? parent : this;
    public override List<ObjectValue> GetEffects() => parent != null ? parent.GetEffects() : [];

    public override void ReturnToPool()
    {
        if (parent != null) parent.ReturnToPool();
    }
}

public class SideScrollingObjectAnimated : SideScrollingObject;

/// <summary>It comes with one of its looks. Look r has the index 1 / r, the first has 0.</summary>
public class SideScrollingShark : SideScrollingObject
{
    public SceneObject[] looks = [];
    /// <summary>So many of the looks are for swimming.</summary>
    public int ani_count = 2;

    static float IndexOf(int look) => look == 0 ? 0 : 1f / look;

    protected override void OnEnable() => PlayAniamtion(IndexOf(Dice.Range(0, ani_count)));

    public void PlayAniamtion(float index)
    {
        for (int look = 0; look < looks.Length; look++) looks[look].Active = IndexOf(look) == index;
    }
}

public class SideScrollingJellyfish : SideScrollingObject
{
    public Tween[] tweeners = [];

    // One that has been in a fight drifts again when it is used anew.
    protected override void OnEnable()
    {
        foreach (var tweener in tweeners) tweener.Enabled = true;
    }

    public void StopAllTweeners()
    {
        foreach (var tweener in tweeners)
        {
            tweener.Enabled = false;
            tweener.Object.Position = default;
        }
    }
}

public class SideScrollingStartPoint : Component;

public class SideScrollingAnimaitedObject : Component;

/// <summary>Follows behind the screen and takes back what the swimmer has missed.</summary>
public class SideScrollingObjectDestoryer : Component
{
    [Runtime] public SideScrollingGame? game;

    public void OnTriggerEnter(Body2D other)
    {
        if (other.Get<SideScrollingObject>() is not { } thing) return;
        if (game != null) thing.ReturnToPool();
        else thing.GetParent().Object.Destroy();
    }
}
