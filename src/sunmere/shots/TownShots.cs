using System.IO.Enumeration;
using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>Pictures of models, maps, effects and scenes in three dimensions.</summary>
static class TownShots
{
    public const float FieldOfView = 18;

    [Shot]
    static bool Draw(Arguments arguments, string file)
    {
        // The names stay as they are for other kinds of pictures.
        var names = arguments.Names.FindAll(name => name is not ("night" or "evening" or "parcels" or "kinds" or "hud" or "seated"));
        if (names is ["gallery"]) ModelSheet.DrawGallery(arguments, file);
        else if (names is ["icons"]) IconSheet.Draw(file);
        else if (names.Count > 0 && names.TrueForAll(name => ModelsLike(name).Any()))
            ModelSheet.Draw([.. names.SelectMany(ModelsLike)], arguments, file);
        else if (names is [var name] && Stand(name, arguments)) Save(arguments, file);
        else return false;
        return true;
    }

    // "building_52*" stands for many; "guest_ben:walk" is posed by a clip.
    static IEnumerable<string> ModelsLike(string name) => name.Contains('*')
        ? ModelShape.Names.Where(model => FileSystemName.MatchesSimpleExpression(name, model))
        : ModelShape.Exists(name.Split(':')[0]) ? [name] : [];

    static bool Stand(string name, Arguments arguments)
    {
        string scene = name.Replace("scenes/", "");
        if (name == "full-town") _ = new FullTown();
        else if (name.StartsWith("effects/") && Resources.File(name, ".xml") != null) ShowEffect(name["effects/".Length..]);
        else if (Resources.File("scenes/" + scene, ".xml") is { } file && File.ReadAllText(file).Contains("<ground")) Session.Load(scene);
        else if (Map.Find(name.Replace("maps/", "")) is { } map) Lay(map);
        else return false;
        if (Ground.Current is { Map: not null } ground) Dress(ground, arguments);
        return true;
    }

    public static Ground Lay(Map map) => new SceneObject("ground") { Layer = Layers.Land }.Add(new Ground { Map = map });

    public static Camera MakeCamera() => new SceneObject("camera").Add(new Camera { FieldOfView = FieldOfView });

    /// <summary>A lawn around the origin.</summary>
    public static Ground LayLawn() =>
        Lay(new("lawn.map", "origin -32 -32\nground\n" + string.Concat(Enumerable.Repeat($"  {new string('0', 64)}\n", 64))));

    static void ShowEffect(string effect)
    {
        LayLawn();
        MakeCamera().Aim(new(0, 2, 0), 28);
        Particles.Make(effect).Object.Position = new(0, .12f, 0);
    }

    static void Dress(Ground ground, Arguments arguments)
    {
        var map = ground.Map!;
        if (arguments["wild"] is { } wild)
            foreach (int parcel in map.Parcels) ground.SetWild(parcel, wild == "all" || wild.Split(',').Contains($"{parcel}"));
        bool parcels = arguments.Take("parcels");
        if (!parcels && !arguments.Take("kinds")) return;
        var flat = new SceneObject("numbers").Add<FlatMesh>();
        for (int z = 0; z < map.Depth; z++)
            for (int x = 0; x < map.Width; x++)
                if ((parcels ? map[x, z].Parcel : map[x, z].Kind) is not 0 and var number)
                    flat.Tile(map.Middle(x, z) - new Vector3(.5f, 0, .5f), new(number * .618f % 1, number * .379f % 1, number * .857f % 1, .55f));
    }

    public static void SetLight(Arguments arguments)
    {
        float hour = arguments.Number("hour", arguments.Take("night") ? Light.Midnight : arguments.Take("evening") ? Light.Evening : -1);
        if (hour >= 0) new SceneObject("light").Add<Light>().Hour = hour;
    }

    static void Save(Arguments arguments, string file)
    {
        SetLight(arguments);
        if (arguments.Take("hud")) FullTown.ShowHud();
        var camera = World.FindAny<Camera>() ?? Overview(Ground.Current?.Map ?? throw new Refusal("This scene has neither a camera nor a map."));
        var (eye, forward) = (camera.Object.WorldPosition, camera.Object.Forward);
        float distance = eye.Y / MathF.Max(.1f, -forward.Y);
        var point = eye + forward * distance;
        if (arguments["at"] is { } at)
            point = at.Split(',') is [var x, var z] && float.TryParse(x, out point.X) && float.TryParse(z, out point.Z)
                ? point
                : throw new Refusal($"at={at}: write x,z.");
        distance = arguments.Number("distance", distance / arguments.Number("zoom", 1));
        camera.Aim(point, distance, camera.Object.Angles.Y + arguments.Number("turn", 0), arguments.Number("pitch", camera.Object.Angles.X));
        camera.Near = distance / 4;
        camera.Far = distance * 4;
        if (arguments.Has("level")) camera.Detail = Math.Clamp((int)arguments.Number("level", 0), 0, 2);
        for (int frame = 0; frame < arguments.Number("after", 1.2f) / Time.Step; frame++) World.Step();
        Session.SavePicture(file);
    }

    static Camera Overview(Map map)
    {
        var camera = MakeCamera();
        camera.Aim(new(map.Area.Center.X, 0, map.Area.Center.Y), (map.Width + map.Depth) * 1.6f);
        return camera;
    }
}
