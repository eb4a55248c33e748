using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Guests on the seats of a service building's model, for a picture.</summary>
static class Sitters
{
    static readonly string[] Figures = ["guest_beach_girl", "guest_student", "guest_grandmother", "guest_surfer"];

    public static void Seat(Model building, float seconds)
    {
        if (GameObjectPool.Instance == null) new SceneObject("props").Add<GameObjectPool>();
        var work = building.Object.Add<BuildingWorkServiceBase>();
        ServiceSeats.Instance!.Furnish(work);
        foreach (var (i, slot) in work.slots.OfType<ServiceSlot>().Where(slot => slot.pivot != null).Index())
        {
            var figure = Characters.Make(Figures[i % Figures.Length], slot.pivot);
            figure.Get<NPCCloth>()!.Change(slot.cloth);
            foreach (var prop in slot.items) figure.Get<NPCAccessory>()!.Equip(prop.part, prop.item);
            figure.Get<Animator>()!.Play(slot.clip);
            figure.Get<Animator>()!.Advance(seconds);
        }
    }
}
