using Engine;

namespace TOWN.ACTION;

/// <summary>Starts or stops the steam by which a working building is known: from its chimneys, else its roof.</summary>
public class BusyAction : Action
{
    public string effect = "working";
    public bool busy = true;

    public override void Execute()
    {
        var work = Object.GetInParents<BuildingWork>()!;
        var vents = work.Get<Model>()!.Spots.Where(spot => spot.Name == "smoke").DefaultIfEmpty(work.mark);
        foreach (var vent in vents)
        {
            var steam = vent.Find(effect);
            if (steam != null) steam.Active = busy;
            else if (busy) Particles.Make(effect, vent).Name = effect;
        }
    }
}

/// <summary>
/// Moves what a working building has to move, like the key of the toy workshop. It halts where it is, and goes on from there.
/// </summary>
public class RunAction : Action
{
    public bool busy = true;

    public override void Execute()
    {
        var work = Object.GetInParents<BuildingWork>()!;
        if (work.Get<Model>()!.Nodes.Count == 1) return;
        var player = work.Object.GetOrAdd<ClipPlayer>();
        bool runs = busy && !OPTION.OptionFlow.IsSavingPower;
        if (runs) player.Play("run");
        player["run"]!.Speed = runs ? 1 : 0;
    }
}
