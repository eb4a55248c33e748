using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>One cell of the shaft. An open one has no health.</summary>
public class MineBlock : MineEntity
{
    /// <summary>The first is shown from half health on, the second from the first stroke on.</summary>
    public SceneObject[] brockenSprites = [];
    public SceneObject? buff_mark;
    public int layer = 1;

    [Runtime] public string[] insideImages = [], surfaceimages = [];
    /// <summary>The picture of what lies in it.</summary>
    [Runtime] public string? itemTexture;
    [Runtime] public bool isInvincibility, sight;
    [Runtime] public int health, maxHealth, item_id, item_count;

    public bool IsDestroy => health < 1;
    /// <summary>There is rock, and it gives way.</summary>
    public bool IsBreakable => !IsDestroy && !isInvincibility;

    public void Damage(int attack) => health = Math.Max(health - attack, 0);

    public void Fill(MineBlockInfo kind)
    {
        id = kind.id;
        health = maxHealth = kind.MaxHP;
        isInvincibility = kind.IsUnbreakable;
        itemTexture = MineGameHelper.GetRandomValue(kind.item_resources);
        insideImages = kind.block_resources_inside;
        surfaceimages = kind.block_resources_surface;
        RefreshTextures();
    }

    protected override void OnEnable() => RefreshTextures();

    public void RefreshTextures()
    {
        if (MineGameHelper.GetRandomValue(insideImages) is { } inside) OnSetInsideTexture(inside);
        if (MineGameHelper.GetRandomValue(surfaceimages) is { } surface) OnSetSurfaceTexture(surface);
    }

    public override void Refresh(MineGame game) => OnRefreshed(game);

    public override void Remove(MineGame game)
    {
        if (item_id > 0) Pay(game);
        base.Remove(game);
    }

    void Pay(MineGame game)
    {
        var type = (KZMType)IDHelper.GetType(item_id);
        var reward = new Item(item_id, item_count);
        if (GameDatabase.Instance.item_boxs.FindAll(row => row.id == item_id).GetRandom() is { } content)
            reward = new(content.item_id, 1);
        if (type == KZMType.Currency && item_id != MineGame.FUEL_ID)
        {
            var start = game.transferer.TransferPositionToMineMapFromMain(
                UIPosition.Instance.GetLocalPosition(Object), MinePositionTransferer.TransferingType.OFFSET);
            GameEvent.Obtain(reward.id, reward.count, start);
            return;
        }
        float rate = BuffHelper.BonusItemRateInMine(User.me, SyncTimeControl.Instance.date_time_now);
        if (rate > 0 && Dice.Value <= rate) reward.count++;
        GameEvent.Obtain(reward.id, reward.count);
        // Fuel flies nowhere, so its counter must be told.
        if (reward.id == MineGame.FUEL_ID) SceneTownCurrency.Instance.Add(reward.id, reward.count);
    }

    protected virtual void OnRefreshed(MineGame game) { }
    protected virtual void OnSetInsideTexture(string texture) { }
    protected virtual void OnSetSurfaceTexture(string texture) { }
}

public static class MineGameHelper
{
    public static T? GetRandomValue<T>(IReadOnlyList<T>? list) => list.IsNullOrEmpty() ? default : list.GetRandom();

    /// <summary>The point right before one camera that lies where another sees a place.</summary>
    public static Vector3 SwitchToOtherScreenPosition(Camera from, Camera to, Vector3 worldPos)
    {
        var ray = to.RayAt(from.ToScreen(worldPos).AsVector2());
        return ray.At(to.Near / Vector3.Dot(ray.Direction, to.Object.Forward));
    }
}
