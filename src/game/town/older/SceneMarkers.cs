using Engine;

namespace TOWN;

/// <summary>Marks a town that has bungalows, and holds their addresses and the cart that serves them.</summary>
public class SceneTownBungalow : Component
{
    public static SceneTownBungalow? Instance { get; private set; }

    public INFO[] info = [];
    public CART cart = new();

    protected override void Awake() => Instance = this;

    [Record]
    public class INFO
    {
        public Building? building;
        public int address;
        public float start, wait, end;
    }

    [Record]
    public class CART
    {
        public SceneObject? model, npc;

        public bool IsIdle() => model != null && model.Get<Animator>()?.State.Name == "idle";
    }
}

/// <summary>The objects of the town that belong to challenges.</summary>
public class SceneTownChallenge : Component
{
    public ITEM[] items = [];

    [Record]
    public class ITEM
    {
        public int id;
        public SceneObject @object = null!;
    }
}

/// <summary>Marks a town in which an event takes place.</summary>
public class SceneTownEvent : Component;

public class SceneTownArchive;
