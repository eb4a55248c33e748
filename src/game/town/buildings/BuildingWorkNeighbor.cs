namespace TOWN;

/// <summary>A piece of road or wall, whose look depends on the pieces beside it.</summary>
public class BuildingWorkNeighbor : BuildingWork
{
    /// <summary>It is being taken away: the others no longer join it.</summary>
    public bool demolish;

    public virtual void CheckNeighbor(bool check_neighbor) { }

    /// <summary>Shows the joints of these bits: 1 towards -x, 4 towards +x, 8 towards -y, 2 towards +y.</summary>
    public virtual void SetState(int state) { }
}
