namespace TOWN;

/// <summary>The mine. It cannot be entered yet, and its fuel does not recharge.</summary>
public class BuildingWorkMine : BuildingWork
{
    public int maxFuel = 10;

    public int Fuel => AssetHelper.GetCount((int)KZMType.Bell);

    public int GetHighestRecordDistance() => 0;

    /// <summary>Books the fuel that has recharged as bells.</summary>
    public void Flush() { }

    public void Use(int amount)
    {
        AssetHelper.AddCount(KZMType.Bell, -amount);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BELL_UPDATE);
    }
}
