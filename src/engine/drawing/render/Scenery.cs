using System.Numerics;

namespace Engine;

/// <summary>A model as it stands. Hidden: a bit for each node that is switched off.</summary>
readonly record struct Stance(ModelShape? Shape, Matrix4x4 World, int Layer, bool Shadow, bool Lit, ulong Hidden);

/// <summary>
/// What the renderer remembers of a model. One that has stood for a while is settled: it casts a shadow and, unless its colours keep
/// changing, belongs to the kept picture. All others are drawn anew in every frame.
/// </summary>
sealed class Standing(Model model)
{
    const int SettleFrames = 45;

    // Eyelids and hats go with who wears them.
    bool? _isWorn;
    int _unmoved = SettleFrames, _unchanged = SettleFrames;

    public Model Model => model;
    public Stance Stance { get; private set; }
    public Finish Finish { get; private set; }
    /// <summary>Null while there is nothing to draw.</summary>
    public ModelMesh? Mesh { get; private set; }
    public Bounds Bounds { get; private set; }

    /// <summary>A joint has left its rest pose; from then on joints are drawn one by one, in every frame.</summary>
    public bool Posed { get; private set; }
    public bool Settled { get; private set; }
    public bool Kept { get; private set; }
    public bool Casts => Settled && Stance.Shadow;

    /// <summary>Looks at the model again, and tells the scenery what has become stale.</summary>
    public void Renew(bool wait)
    {
        _isWorn ??= model.Object.Parent?.GetInParents<Model>()?.Shape is { IsFigure: true };
        var shape = model.Running && model.Shape?.Mesh.Load(wait) == true ? model.Shape : null;
        var stance = shape == null
            ? default
            : new Stance(shape, model.Object.WorldMatrix, model.Object.Layer, model.Shadow, model.Lit, HiddenNodes());
        var finish = new Finish(model.Tint, model.Mark, model.Lit, Unshaded: model.Unshaded);
        bool same = stance == Stance, again = shape != null && shape == Stance.Shape;
        bool posed = shape != null && (again && Posed || HasMovedJoint(shape));
        _unmoved = again && !same && stance.World != Stance.World ? 0 : Math.Min(_unmoved + 1, SettleFrames);
        _unchanged = again && finish != Finish ? 0 : Math.Min(_unchanged + 1, SettleFrames);
        bool settled = shape is { IsFigure: false } && _isWorn == false && _unmoved == SettleFrames && stance.Layer != Layers.Guest;
        bool kept = settled && _unchanged == SettleFrames && finish.Tint.A >= 1 && stance.Layer != Layers.Overlay
            && (Kept || !Scenery.IsPictureHeld);
        bool newShadow = !same || settled != Settled, newPicture = newShadow || kept != Kept || posed != Posed;
        if (newPicture) Tell(newShadow, casts: settled && stance.Shadow, takenUp: stance.Layer == Layers.Overlay);
        Stance = stance;
        Finish = finish;
        Mesh = shape?.Mesh;
        Posed = posed;
        Settled = settled;
        Kept = kept;
        if (!same && shape != null) Bounds = shape.Bounds.Moved(stance.World);
        if (newPicture) Tell(newShadow, casts: true);
    }

    // What is taken up stays in the kept picture for another frame, behind itself in the hand, and so does its shadow: they are dear, and that
    // frame has enough to do.
    void Tell(bool shadow, bool casts, bool takenUp = false)
    {
        if (Kept) (takenUp ? Scenery.LeftPictures : Scenery.StalePictures).Add((Bounds, Stance.Layer));
        if (shadow && Casts) (casts ? Scenery.StaleShadows : Scenery.LeftShadows).Add((Bounds, Glow, Reach, Stance.Layer));
    }

    /// <summary>The ground that it darkens or lights, its shadow left aside.</summary>
    public Rect Glow
    {
        get
        {
            var glow = Bounds.Floor.Grow(1);
            foreach (var (at, radius) in Stance.Shape!.Lamps) glow = glow.Join(Lamp(at, radius));
            return glow;
        }
    }

    /// <summary>The same with the ground on which people may tread the grass down because of it.</summary>
    public Rect Reach => Stance.Shape is { IsPaving: false, Door: null } ? Glow : Glow.Grow(Trails.Longest);

    public Rect Lamp(Vector3 at, float radius)
    {
        var place = Vector3.Transform(at, Stance.World);
        return Rect.Around(new(place.X, place.Z), new(radius * 2));
    }

    // A path has the joints switched off that would lead to no neighbour. The others rest with it.
    bool IsWhole => !Posed && Stance.Hidden == 0;

    public bool Shows(int node) => model.Nodes[node] is { ActiveInTree: true, Destroyed: false };

    /// <summary>From the triangles of a node, which are stored in rest pose, to the world.</summary>
    public Matrix4x4 WorldOf(int node) => Stance.Shape!.Unrest[node] * model.Nodes[node].WorldMatrix;

    ulong HiddenNodes()
    {
        ulong hidden = 0;
        for (int i = 1; i < model.Nodes.Count; i++) if (!Shows(i)) hidden |= 1ul << i;
        return hidden;
    }

    bool HasMovedJoint(ModelShape shape)
    {
        for (int i = 1; i < shape.Nodes.Count; i++)
        {
            var (joint, rest) = (model.Nodes[i], shape.Nodes[i]);
            if (joint.Position != rest.Position || joint.Rotation != rest.Rotation || joint.Scale != rest.Scale) return true;
        }
        return false;
    }

    /// <summary>Adds all of it as it is posed now.</summary>
    public void AddWhole(Pieces to, int level, in Finish finish)
    {
        if (IsWhole) to.Add(Mesh!, Mesh!.Levels[level].Whole, Stance.World, finish);
        else
        {
            to.Add(Mesh!, Mesh!.Levels[level].Nodes[0], Stance.World, finish);
            AddJoints(to, level, finish);
        }
    }

    /// <summary>Adds its joints as they are posed now, and tells the box around them.</summary>
    public Bounds AddJoints(Pieces to, int level, in Finish finish)
    {
        var (nodes, all) = (Mesh!.Levels[level].Nodes, Bounds.Nothing);
        for (int i = 1; i < nodes.Length; i++)
        {
            if (!Shows(i)) continue;
            var world = WorldOf(i);
            to.Add(Mesh, nodes[i], world, finish);
            all = all.Join(Mesh.NodeBounds[i].Moved(world));
        }
        return all;
    }

    /// <summary>Adds what does not move of it, as far as it can face an eye.</summary>
    public void AddFixed(Pieces to, int level, Vector3 eye)
    {
        var (runs, world) = (Mesh!.Levels[level], Stance.World);
        var view = Vector3.Normalize(eye - Bounds.Center);
        bool upright = world is { M12: 0, M32: 0, M22: > 0 } && MathF.Abs(world.X.Length() - world.M22) < .01f;
        float yaw = MathF.Atan2(view.X, view.Z) - MathF.Atan2(world.M31, world.M33);
        int side = (int)MathF.Round(yaw / MathF.Tau * ModelLevel.SideCount + 2 * ModelLevel.SideCount) % ModelLevel.SideCount;
        to.Add(Mesh, upright && view.Y is > BakedModel.LowestView and < BakedModel.HighestView ? runs.Sides[side] : runs.Nodes[0], world, Finish);
        if (IsWhole) to.Add(Mesh, runs.Joints, world, Finish);
        else if (!Posed) AddJoints(to, level, Finish);
    }
}

/// <summary>The models that are enabled, and the places where what was drawn of them is no longer true.</summary>
static class Scenery
{
    static int _frame = -1;

    public static List<Standing> All { get; } = [];
    /// <summary>The kept picture waits for the shadows, so nothing can come into it.</summary>
    public static bool IsPictureHeld { get; set; }
    public static List<(Bounds Bounds, int Layer)> StalePictures { get; } = [];
    public static List<(Bounds Bounds, Rect Glow, Rect Reach, int Layer)> StaleShadows { get; } = [];
    /// <summary>Where something has been taken up. They become stale in the next frame.</summary>
    public static List<(Bounds Bounds, int Layer)> LeftPictures { get; } = [];
    /// <summary>Those of things that cast none any more. They, too, become stale in the next frame.</summary>
    public static List<(Bounds Bounds, Rect Glow, Rect Reach, int Layer)> LeftShadows { get; } = [];

    /// <summary>Has the renderer look at a model before it draws again.</summary>
    public static void Add(Model model)
    {
        if (model.Standing == null) All.Add(model.Standing = new(model));
        _frame = -1;
    }

    /// <summary>Sends a few models to the card that have been baked meanwhile; false when there are none.</summary>
    public static bool LoadSome()
    {
        const int Some = 10;
        int left = Some;
        foreach (var standing in All)
        {
            if (standing.Model.Shape?.Mesh is not { Baked: true, Loaded: false } mesh) continue;
            mesh.Load(wait: false);
            if (--left == 0) break;
        }
        return left < Some;
    }

    /// <summary>Looks at every model, once a frame. One appears when it is baked.</summary>
    public static void Renew()
    {
        if (_frame == Time.Frame && !Screen.Photographed) return;
        _frame = Time.Frame;
        TakeLeft();
        int kept = 0;
        for (int i = 0; i < All.Count; i++)
        {
            var standing = All[i];
            standing.Renew(wait: Screen.Photographed);
            if (standing.Model.Running) All[kept++] = standing;
            else standing.Model.Standing = null;
        }
        All.RemoveRange(kept, All.Count - kept);
        if (Screen.Photographed) TakeLeft();
    }

    static void TakeLeft()
    {
        StalePictures.AddRange(LeftPictures);
        LeftPictures.Clear();
        StaleShadows.AddRange(LeftShadows);
        LeftShadows.Clear();
    }
}
