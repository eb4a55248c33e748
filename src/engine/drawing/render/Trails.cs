using System.Numerics;

namespace Engine;

/// <summary>Where people have trodden the grass down: from the doors of buildings to the nearest paving, be it the map's or laid by the player.</summary>
sealed class Trails(Map map)
{
    /// <summary>No trail ends further away from its door, in tiles.</summary>
    public const int Longest = 4;
    public const float HalfWidth = .3f;

    const int Steps = 8;

    readonly HashSet<(int, int)> _laid = [];

    /// <summary>Takes over the paving among what stands there.</summary>
    public void Look(List<Standing> scenery)
    {
        _laid.Clear();
        foreach (var standing in scenery)
            if (standing.Stance.Shape!.IsPaving) _laid.Add(map.TileAt(standing.Stance.World.Translation));
    }

    /// <summary>The places (x, z) along the trail that leaves a building; none when it has no door, or no paving near it.</summary>
    public Vector2[] From(Standing building)
    {
        if (building.Stance.Shape!.Door is not { } door) return [];
        var world = building.Stance.World;
        Vector3 foot = Vector3.Transform(door, world), ahead = Vector3.Normalize(foot - world.Translation);
        if (FindPaving(foot, ahead) is not { } end) return [];
        Vector2 from = new(foot.X, foot.Z), bend = from + new Vector2(ahead.X, ahead.Z) * Vector2.Distance(from, end) / 2;
        var trail = new Vector2[Steps + 1];
        for (int i = 0; i <= Steps; i++)
        {
            float t = i / (float)Steps;
            trail[i] = Vector2.Lerp(Vector2.Lerp(from, bend, t), Vector2.Lerp(bend, end, t), t);
        }
        return trail;
    }

    // People rather go on than turn round.
    Vector2? FindPaving(Vector3 foot, Vector3 ahead)
    {
        var ((left, bottom), best, end) = (map.TileAt(foot), (float)Longest, default(Vector2?));
        int terrace = map[left, bottom].Terrace;
        for (int z = bottom - Longest; z <= bottom + Longest; z++)
            for (int x = left - Longest; x <= left + Longest; x++)
            {
                var tile = map[x, z];
                if (tile.Terrace != terrace || tile.Cover is not (Cover.Paving or Cover.Asphalt or Cover.Planks) && !_laid.Contains((x, z))) continue;
                var way = map.Middle(x, z) - foot;
                float far = new Vector2(way.X, way.Z).Length(), turned = 1 - (way.X * ahead.X + way.Z * ahead.Z) / (far + .01f);
                if (far * (1 + turned * .6f) is var cost && cost < best) (best, end) = (cost, new(foot.X + way.X, foot.Z + way.Z));
            }
        return end;
    }
}
