using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A block as widgets: its rock, what grows on it, and what lies in it once it has been seen.</summary>
public class ZorvMineBlock : MineBlock
{
    public Sprite insideUITexture = null!, surfaceUITexture = null!, iconUITexture = null!;

    protected override void OnSetInsideTexture(string texture) => insideUITexture.Image = texture;
    protected override void OnSetSurfaceTexture(string texture) => surfaceUITexture.Image = texture;

    protected override void OnRefreshed(MineGame game)
    {
        if (item_id > 0) itemTexture ??= AssetHelper.GetResource(item_id);
        iconUITexture.Image = itemTexture ?? "";
        iconUITexture.Alpha = sight ? 1 : 0;
        if (brockenSprites.Length > 0 && maxHealth / 2 >= health) brockenSprites[0].Active = true;
        if (brockenSprites.Length > 1 && health < maxHealth) brockenSprites[1].Active = true;
    }
}

/// <summary>A block that flinches when it is hit, and bursts into chips from which its find rises.</summary>
public class VexaSpriteMineBlock : ZorvMineBlock
{
    /// <summary>For blocks of one point, and for harder ones.</summary>
    public VexaSpriteMineEffect[] effects = [];
    public VexaSpriteMineItemEffect itemEffect = null!;

    int _shownHealth;

    protected override void OnRefreshed(MineGame game)
    {
        base.OnRefreshed(game);
        if (health < _shownHealth) Object.PunchScale(new(-.16f, -.16f, 0), .3f);
        _shownHealth = health;
    }

    public override void Remove(MineGame game)
    {
        if (effects.Length > 0) effects[maxHealth < 2 ? 0 : 1].Play(game, position);
        if (itemTexture != null)
            ((VexaSpriteMineItemEffect)itemEffect.Play(game, position)).spriteRenderer.Image = itemTexture;
        base.Remove(game);
    }
}

/// <summary>A short show at a cell. The template keeps those of its copies that are idle.</summary>
public class VexaSpriteMineEffect : MineEntity
{
    public float duration = .4f;

    readonly Stack<VexaSpriteMineEffect> _idle = [];
    VexaSpriteMineEffect @object = null!;
    MineGame game = null!;
    double time;

    public VexaSpriteMineEffect Play(MineGame game, Vector2 cell)
    {
        if (!_idle.TryPop(out var effect)) effect = Object.Copy(Object.Parent).Get<VexaSpriteMineEffect>()!;
        effect.@object = this;
        effect.position = cell;
        game.entirys.Add(effect);
        effect.Refresh(game);
        return effect;
    }

    public override void Refresh(MineGame game)
    {
        this.game = game;
        time = Time.Now + duration;
        Object.Active = true;
    }

    public override void Remove(MineGame game)
    {
        game.entirys.Remove(this);
        Object.Active = false;
        @object._idle.Push(this);
    }

    protected override void Update()
    {
        if (Time.Now >= time) Remove(game);
    }
}

public class VexaSpriteMineItemEffect : VexaSpriteMineEffect
{
    public Sprite spriteRenderer = null!;
}

public class ZorvMineFog : MineFog
{
    static readonly string[] tileset = [.. Enumerable.Range(0, 16).Select(code => $"mine_fog_{code}")];

    public override void Refresh(MineGame game)
    {
        Object.Active = id > 0;
        if (id > 0) Get<Sprite>()!.Image = tileset[id];
    }

    public override void OnRemove()
    {
        Get<Widget>()!.FadeTo(0, time);
        base.OnRemove();
    }
}

/// <summary>The miner as widgets: one object for each pose.</summary>
public class ZorvMinePlayer : MinePlayer
{
    public Label oxygenLabel = null!;
    public SceneObject[] actions = [];

    public override void SetAction(ACTION pose)
    {
        // Switching a pose on plays it from its start.
        foreach (var other in actions) other.Active = false;
        actions[(int)pose].Active = true;
    }

    public override ACTION GetCurrentAction() =>
        (ACTION)Math.Max(0, Array.FindIndex(actions, pose => pose.ActiveInTree));
    public override void SetOxygenCountText(string count) => oxygenLabel.Text = count;
}

/// <summary>Carries places between the interface and the shaft, which may be drawn apart from it.</summary>
public class MinePositionTransferer : Component
{
    public enum TransferingType { DISTANCE, CAMERA, OFFSET }

    /// <summary>None while both are drawn by the interface: then a place is the same for both.</summary>
    public Camera? main, map;
    public SceneObject mainRoot = null!, mapRoot = null!;
    public Vector3 offset;

    public static MinePositionTransferer? Instance { get; private set; }

    protected override void Awake()
    {
        if (Instance != null) Destroy();
        else Instance = this;
    }

    public Vector3 TransferPositionToMineMapFromMain(Vector3 position, TransferingType transferingType) =>
        transferingType switch
        {
            TransferingType.CAMERA => Between(main, map, position),
            TransferingType.OFFSET => position + offset,
            _ => position + mapRoot.Position - mainRoot.Position + offset,
        };

    public Vector3 TransferPositionToMainFromMineMap(Vector3 position, TransferingType transferingType) =>
        transferingType switch
        {
            TransferingType.CAMERA => Between(map, main, position),
            TransferingType.OFFSET => position - offset,
            _ => position + mainRoot.Position - mapRoot.Position + offset,
        };

    static Vector3 Between(Camera? from, Camera? to, Vector3 position) =>
        from == null || to == null ? position : MineGameHelper.SwitchToOtherScreenPosition(from, to, position);
}
