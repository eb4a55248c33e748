using System.Numerics;
using Engine;

/// <summary>The places of the HUD that gains fly to, in the space of <see cref="pivot"/>.</summary>
public class UIPosition : Component
{
    public static UIPosition Instance { get; private set; } = null!;

    /// <summary>The lower left corner of the screen, in front of all popups: the parent of what flies.</summary>
    public SceneObject pivot = null!;

    readonly List<(string Place, SceneObject Widget)> _claims = [];

    public SceneObject exp => this["exp"];
    public SceneObject coin => this["coin"];
    public SceneObject cash => this["cash"];
    public SceneObject redstone => this["redstone"];
    public SceneObject clover => this["clover"];
    public SceneObject barn => this["barn"];
    public SceneObject barn2 => this["barn2"];
    public SceneObject heart => this["heart"];
    public SceneObject friend_heart => this["friend_heart"];
    public SceneObject people => this["people"];
    public SceneObject town_rank => this["town_rank"];
    public SceneObject side_menu => this["side_menu"];
    public SceneObject build => this["build"];
    public SceneObject island_event => this["island_event"];

    public Vector3 Exp => GetLocalPosition(exp);
    public Vector3 Coin => GetLocalPosition(coin);
    public Vector3 Cash => GetLocalPosition(cash);
    public Vector3 Redstone => GetLocalPosition(redstone);
    public Vector3 Clover => GetLocalPosition(clover);
    public Vector3 Barn => GetLocalPosition(barn);
    public Vector3 Barn2 => GetLocalPosition(barn2);
    public Vector3 Heart => GetLocalPosition(heart);
    public Vector3 FriendHeart => GetLocalPosition(friend_heart);
    public Vector3 People => GetLocalPosition(people);
    public Vector3 TownRank => GetLocalPosition(town_rank);
    public Vector3 SideMenu => GetLocalPosition(side_menu);
    public Vector3 Build => GetLocalPosition(build);
    public Vector3 IslandEvent => GetLocalPosition(island_event);

    /// <summary>The widget that shows a place, else the child of that name, which marks it roughly.</summary>
    public SceneObject this[string place] =>
        Shown(place) ?? Object.Find(place) ?? throw new ArgumentException($"no place '{place}'");

    /// <summary>False while a popup hides the counter that a gain flies to.</summary>
    public bool Shows(string place) => Shown(place) != null;

    // A popup's purse comes before the HUD, which has been there longer.
    SceneObject? Shown(string place) => _claims.FindLast(claim => claim.Place == place).Widget;

    internal void Claim(string place, SceneObject widget) => _claims.Add((place, widget));
    internal void Release(string place, SceneObject widget) => _claims.Remove((place, widget));

    protected override void Awake() => Instance = this;

    public Vector3 GetLocalPosition(SceneObject transform) => pivot.ToLocal(transform.WorldPosition);
    public Vector3 GetLocalPosition(float x, float y, float z) => pivot.ToLocal(new(x, y, z));
}

/// <summary>While it is on the screen, its widget is one of the places of <see cref="UIPosition"/>: <c>place="coin"</c>.</summary>
public class UIAnchor : Component
{
    public string place = "";

    protected override void OnEnable() => UIPosition.Instance.Claim(place, Object);
    protected override void OnDisable() => UIPosition.Instance.Release(place, Object);
}
