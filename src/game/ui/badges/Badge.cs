using Engine;

namespace TOWN;

/// <summary>A named node of a tree of <typeparamref name="T"/>.</summary>
public class TNode<T>(string name = "") where T : TNode<T>
{
    public readonly string name = name;
    public readonly List<T> childs = [];
    public T? parents;

    public void Attach(T child)
    {
        child.parents = (T)this;
        childs.Add(child);
        OnChanged();
    }

    public void Detach(T child)
    {
        child.parents = null;
        childs.Remove(child);
        OnChanged();
    }

    /// <summary>Removes every child of this name.</summary>
    public void Remove(string name)
    {
        childs.RemoveAll(child => child.name == name);
        OnChanged();
    }

    protected virtual void OnChanged() { }
}

/// <summary>A node of the tree that notice marks ask. It counts what wants attention, at most once a frame.</summary>
public class Badge(string name = "") : TNode<Badge>(name)
{
    int value;
    int updated_frame = -1;

    protected static GameSparksContents Services => GameSparksContents.Instance;
    protected static GameDatabaseImpl Tables => GameDatabase.Instance;
    protected static SyncTimeControl Clock => SyncTimeControl.Instance;
    protected static EventManager Calendar => EventManager.Instace;
    protected static int Level => UserHelper.GetRank();

    public virtual int GetValue()
    {
        if (updated_frame == Time.Frame) return value;
        value = Count();
        updated_frame = Time.Frame;
        return value;
    }

    public int GetSubNodeValue()
    {
        int sum = 0;
        foreach (var child in childs) sum += child.GetValue();
        return sum;
    }

    /// <summary>Has everything from here down counted anew, even within this frame.</summary>
    public void Clear()
    {
        value = 0;
        updated_frame = -1;
        foreach (var child in childs) child.Clear();
    }

    /// <summary>The rule of a leaf. What is not loaded yet counts 0.</summary>
    protected virtual int Count() => GetSubNodeValue();

    protected override void OnChanged() => BadgeBuilder.ForgetNames();
}

/// <summary>A leaf that is simply set or not.</summary>
public abstract class BadgeFlag(string name) : Badge(name)
{
    protected abstract bool IsSet { get; }

    protected sealed override int Count() => IsSet ? 1 : 0;
}

/// <summary>
/// Hangs a leaf of the marked class into the tree. Its constructor takes the name, then the arguments.
/// </summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public sealed class BadgeLeafAttribute(string parent, string name, params object[] arguments) : Attribute
{
    public string Parent => parent;
    public string Name => name;
    public object[] Arguments => arguments;
}
