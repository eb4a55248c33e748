using Engine;

namespace TOWN.ACTION;

/// <summary>Starts or stops the steam by which a working building is known: from its chimneys, else its roof.</summary>
public class BusyAction : Action
{
    const string Effect = "working";

    public bool busy = true;

    public override void Execute()
    {
        var work = Object.GetInParents<BuildingWork>()!;
        var vents = work.Get<Model>()!.Spots.Where(spot => spot.Name == "smoke").DefaultIfEmpty(work.mark);
        foreach (var vent in vents)
        {
            var steam = vent.Find(Effect);
            if (steam != null) steam.Active = busy;
            else if (busy) Particles.Make(Effect, vent).Name = Effect;
        }
    }
}
