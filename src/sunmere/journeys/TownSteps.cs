using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// The lines of a journey that touch the town. A place is the x,z of the world at a tile's south-west corner; a building stands at its
/// south-west tile, and is called by the name that the player reads or by its id.
/// </summary>
static class TownSteps
{
    const float LongestLoad = 60;
    public const float LongPress = .8f;

    static SceneTown Town => SceneTown.Instance != null ? SceneTown.Instance : throw new Refusal("no town is loaded");
    static Camera Eye => Town.camera.Value;
    static Selectable? Selected => SceneTown.objectSelected.Value;

    [Step("wait town")]
    public static void WaitForTown()
    {
        Journey.Until(() => SceneTown.done && !Pointer.IgnoreAll, "the town did not load", LongestLoad);
        Journey.Until(() => Chapter.Instance.initialize || UIPopupRoot.Instance.IsOpen(), "the view did not come down");
        Journey.Seconds(.6);
    }

    [Step("look at _")]
    public static void LookAt(Vector2 place)
    {
        Town.camera.MoveTo2(Ground(place), 0);
        Journey.Frames(2);
    }

    [Step("look at _ from _")]
    static void LookFrom(Vector2 place, float distance)
    {
        Town.camera.SetZoom(-distance);
        LookAt(place);
    }

    [Step("tap ground _")]
    static void TapGround(Vector2 place) => Hand.Tap(Aim(Ground(place + new Vector2(.5f))));

    [Step("tap slot _")]
    static void TapSlot(int index) => Hand.Tap(Aim(Town.FindDecoIndex(index)!.Object.WorldPosition + Vector3.UnitY * .02f));

    [Step("point at ground _")]
    static void PointAtGround(Vector2 place) => Hand.Move(Aim(Ground(place + new Vector2(.5f))));

    [Step("tap building _"), Step("tap building _ at _")]
    static void Tap(string name, Vector2 place = default)
    {
        var building = Find(name, place);
        while (!Pointer.Hears(Aim(building))) Journey.Frames(1);
        Press(building);
        Hand.Release();
    }

    [Step("drag _ onto building _")]
    static void DragOnto(Token what, string name)
    {
        var from = Hand.Aim(what);
        Hand.Drag(from, Aim(Find(name, default)) - from);
    }

    [Step("press building _")]
    static void Press(string name) => Press(Find(name, default));

    /// <summary>A long press, which picks it up.</summary>
    [Step("hold building _"), Step("hold building _ at _")]
    static void Hold(string name, Vector2 place = default)
    {
        Press(Find(name, place));
        Journey.Seconds(LongPress);
        Hand.Release();
    }

    /// <summary>Drags the building in the hand and lets go of the button; it is not put down yet.</summary>
    [Step("carry to _")]
    public static void Carry(Vector2 place)
    {
        Journey.Until(() => Selected is Building { Landed: false }, "no building is in the hand");
        var building = (Building)Selected!;
        // In stages that stay clear of the window's edges, where the view would begin to scroll.
        for (int stage = 0; stage < 40 && PlaceOf(building) != place; stage++)
        {
            var before = PlaceOf(building);
            var way = place - before;
            way = Vector2.Round(way * MathF.Min(1, 5 / way.Length()));
            LookAt(Level(building.Object.WorldPosition) + way / 2);
            var from = Aim(building);
            var grip = GroundUnder(from);
            Hand.Press(from);
            Hand.Move(from + new Vector2(30, 0));
            Hand.Slide(Pixel(Ground(Level(grip) + way)));
            Hand.Release();
            if (PlaceOf(building) == before) break;
        }
        if (PlaceOf(building) != place) throw new Refusal($"it came to {Text(PlaceOf(building))} instead");
    }

    [Step("drop _")]
    static void Drop(Vector2 place)
    {
        Carry(place);
        Hand.Tap(Hand.Aim(new("btn_ok", false)));
    }

    [Step("expect building _"), Step("expect building _ at _")]
    static void Expect(string name, Vector2 place = default) => Find(name, place);

    [Step("expect building _ at _ facing _")]
    static void ExpectFacing(string name, Vector2 place, Building.DIRECTION direction)
    {
        if (Find(name, place) is Building building && building.direction != direction) throw new Refusal($"it faces {building.direction}");
    }

    /// <summary>Something below it, by its name: a part of its model, or steam.</summary>
    [Step("expect _ of building _ to move"), Step("expect _ of building _ at _ to move")]
    static void ExpectMotion(string part, string name, Vector2 place = default)
    {
        var moving = Find(name, place).Object.FindDeep(part) ?? throw new Refusal("it has no such part");
        var (at, turn) = (moving.Position, moving.Rotation);
        Journey.Until(() => moving.Position != at || moving.Rotation != turn || moving.GetAllBelow<Particles>().Exists(steam => steam.Playing),
            "it stands still");
    }

    [Step("expect _ of building _ to rest"), Step("expect _ of building _ at _ to rest")]
    static void ExpectRest(string part, string name, Vector2 place = default)
    {
        var resting = Find(name, place).Object.FindDeep(part) ?? throw new Refusal("it has no such part");
        var (at, turn) = (resting.Position, resting.Rotation);
        Journey.Seconds(2);
        if (resting.Position != at || resting.Rotation != turn) throw new Refusal("it moves");
    }

    [Step("expect no building _"), Step("expect no building _ at _")]
    static void ExpectNone(string name, Vector2 place = default) => Journey.Until(() => !Standing(name, place).Any(), "it stands there");

    [Step("expect _ buildings _")]
    static void ExpectCount(int count, string name) =>
        Journey.Until(() => Standing(name).Count() == count, () => $"there are {Standing(name).Count()}");

    /// <summary>From the other map the town is known by its record alone.</summary>
    [Step("expect the record to tell what stands here")]
    static void ExpectRecorded()
    {
        var standing = SceneTown.Instance.build.GetAllBelow<BuildingBase>().Where(building => building.Index > 0).Select(building => $"{building.ID} as {building.Index}");
        var recorded = Maps.Buildings(SceneTown.map_id).Where(place => place.Index > 0).Select(place => $"{place.Data.id} as {place.Index}");
        var (here, told) = (standing.ToHashSet(), recorded.ToHashSet());
        if (!here.SetEquals(told)) throw new Refusal($"only here: {string.Join(", ", here.Except(told))}; only in the record: {string.Join(", ", told.Except(here))}");
    }

    [Step("expect selected _")]
    static void ExpectSelected(string name) => Journey.Until(() => Selected is BuildingBase building && Is(building, name), TellSelection);

    [Step("expect nothing selected")]
    static void ExpectNoSelection() => Journey.Until(() => Selected == null, TellSelection);

    static string TellSelection() =>
        $"selected is {(Selected is BuildingBase { data: { } data } ? data.name : Selected != null ? Selected.Name : "nothing")}";

    [Step("expect ground _ under the pointer")]
    static void ExpectUnderPointer(Vector2 place)
    {
        var seen = Level(GroundUnder(Input.Mouse));
        if (Vector2.Distance(seen, place + new Vector2(.5f)) > .6f) throw new Refusal($"the pointer is over {Text(seen)}");
    }

    [Step("expect view at _")]
    static void ExpectView(Vector2 place) => Journey.Until(
        () => Vector2.Distance(Level(Town.camera.root.Position), place) < 1, () => $"the view is at {Text(Level(Town.camera.root.Position))}");

    [Step("expect view from _")]
    static void ExpectDistance(float distance) =>
        Journey.Until(() => MathF.Abs(Town.camera.ZoomAbsolute - distance) < 1, () => $"the view is from {Town.camera.ZoomAbsolute:0}");

    [Step("expect view turned by _")]
    static void ExpectTurn(float degrees) =>
        Journey.Until(() => MathF.Abs(Town.camera.rotaion.value.X - degrees) < 1, () => $"the view is turned by {Town.camera.rotaion.value.X:0}");

    /// <summary>Sets a case up: the player has exactly this much of a currency, a good or a stored building.</summary>
    [Step("have _ of _")]
    static void Have(int count, int id)
    {
        SceneTownCurrency.Instance.Add(id, count - AssetHelper.GetCount(id));
        if (id.IsIDType(KZMType.Building)) AssetHelper.AddCount(id, count - AssetHelper.GetCount(id));
        else AssetHelper.SetCount(id, count);
        if (AssetHelper.GetCount(id) != count) throw new Refusal($"the count of {id} cannot be set");
        GameEvent.Publish(GameEvent.BEHAVIOUR.STORAGE_UPDATE);
    }

    [Step("give _ of _")]
    static void Give(int count, int id) => Have(AssetHelper.GetCount(id) + count, id);

    [Step("have _ of every material")]
    static void HaveMaterials(int count)
    {
        foreach (var material in GameDatabase.Instance.materials) Have(count, material.id);
    }

    [Step("have level _")]
    static void HaveLevel(int level)
    {
        USER.User.me.info.Rank = level;
        GameEvent.Publish(GameEvent.BEHAVIOUR.EXP_UPDATE);
    }

    /// <summary>It holds until the score is counted again.</summary>
    [Step("have town rank _")]
    static void HaveTownRank(int rank) => USER.User.me.info.TownRank = rank;

    /// <summary>A shot from the view page without its buttons, as its camera takes one.</summary>
    [Step("photograph _")]
    static void Photograph(string name)
    {
        var page = World.FindAny<UIPageView>()?.Object ?? throw new Refusal("the view page is not open");
        TweenAlpha.Begin(page, 0, 0);
        ScreenSteps.Shot(name);
        TweenAlpha.Begin(page, 0, 1);
    }

    [Step("expect _ of _")]
    static void ExpectHeld(int count, int id) =>
        Journey.Until(() => AssetHelper.GetCount(id) == count, () => $"the player has {AssetHelper.GetCount(id)}");

    static bool Is(BuildingBase building, string name) => $"{building.ID}" == name || building.data is { } data && Wording.Fits(data.name, name);

    static IEnumerable<BuildingBase> Standing(string name, Vector2 place = default) => Town.build.GetAllBelow<BuildingBase>()
        .Where(building => Is(building, name) && building is not (Building { Landed: false } or BuildingInside))
        .Where(building => place == default || PlaceOf(building) == place);

    static BuildingBase Find(string name, Vector2 place)
    {
        Journey.Until(() => Standing(name, place).Any(), () => Standing(name).Any()
            ? $"it stands at {string.Join(" and ", Standing(name).Select(other => Text(PlaceOf(other))))}" : $"no {name} stands in the town");
        return Standing(name, place).First();
    }

    static Vector2 PlaceOf(BuildingBase building) => building is Building placed
        ? placed.tilePos + Town.grid.TransformPoint2
        : Vector2.Round(Level(building.Object.WorldPosition) - new Vector2(building.data?.x ?? 0, building.data?.y ?? 0) / 2);

    /// <summary>A pixel at which a touch reaches the building. The view goes to it when there is none.</summary>
    static Vector2 Aim(BuildingBase building)
    {
        if (Reach(building) == null) LookAt(Level(building.Object.WorldPosition));
        Journey.Until(() => Reach(building) != null, $"{building.data?.name} is hidden behind something");
        return Reach(building)!.Value;
    }

    public static Vector2? Reach(BuildingBase building)
    {
        var foot = Pixel(building.Object.WorldPosition);
        var around = Enumerable.Range(0, 200).Select(i => foot + Vector2.Create(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * MathF.Sqrt(i) * 6);
        foreach (var pixel in around.Where(IsInside)) if (Reaches(building, pixel)) return pixel;
        return null;
    }

    static bool Reaches(BuildingBase building, Vector2 pixel)
    {
        uint mask = building.Object.GetBelow<Collider>() is { Object.Layer: Layers.Overlay } ? Layers.Mask("Overlay") : Town.pickMask;
        return Physics.Cast(Eye.RayAt(pixel), out var hit, mask) && Town.BuildingFromObject(hit.Object) == building && IsFree(pixel);
    }

    /// <summary>Bubbles slide and pop up while the hand is on its way: it looks again before it presses.</summary>
    static void Press(BuildingBase building)
    {
        Journey.Until(() =>
        {
            var at = Aim(building);
            Hand.Move(at);
            return Reaches(building, at);
        }, $"bubbles keep sliding over {building.data?.name}");
        Hand.PressAtOnce();
    }

    static Vector2 Aim(Vector3 point)
    {
        if (!IsFree(Pixel(point))) LookAt(Level(point));
        return Pixel(point);
    }

    static bool IsInside(Vector2 pixel) => new Rect(0, 0, Screen.Width, Screen.Height).Grow(-60).Contains(pixel);
    static bool IsFree(Vector2 pixel) => IsInside(pixel) && Sight.HitAt(pixel) == null;
    public static Vector2 Pixel(Vector3 point) => Eye.ToScreen(point).AsVector2();
    static Vector2 Level(Vector3 point) => new(point.X, point.Z);
    public static Vector3 Ground(Vector2 place) => new(place.X, Town.grid.Map.HeightAt(new(place.X, 0, place.Y)), place.Y);
    public static Vector3 GroundUnder(Vector2 pixel) => Physics.Cast(Eye.RayAt(pixel), out var hit, Town.gridMask) ? hit.Point : default;
    static string Text(Vector2 place) => $"{place.X:0.#},{place.Y:0.#}";
}
