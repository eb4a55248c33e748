using System.Numerics;

namespace Engine.Tests;

/// <summary>Rays and spheres find what a slow search over plain triangles finds.</summary>
public class Raycasts
{
    readonly Random _random = new(11);

    public Raycasts() => World.Reset();

    float Next(float low, float high) => low + (high - low) * _random.NextSingle();
    Vector3 Within(float size) => new(Next(-size, size), Next(-size, size), Next(-size, size));

    static readonly Vector3[] Cube = [.. from sides in (int[][])[[0, 1, 3, 2], [4, 6, 7, 5], [0, 4, 5, 1], [2, 3, 7, 6], [0, 2, 6, 4], [1, 5, 7, 3]]
        from corner in (int[])[0, 1, 2, 0, 2, 3]
        select new Vector3(sides[corner] & 1, sides[corner] >> 1 & 1, sides[corner] >> 2) - new Vector3(.5f)];

    /// <summary>Some triangles, with the collider that stands for them.</summary>
    (Collider Collider, Vector3[] Corners) Something(int kind, SceneObject parent)
    {
        var thing = new SceneObject("thing", parent)
        {
            Position = Within(12),
            Angles = Within(180),
            Layer = _random.Next(4),
            Scale = new(Next(.5f, 3), Next(.5f, 3), Next(.5f, 3)),
        };
        if (kind == 0)
            return (thing.Add(new BoxCollider { Centre = new(.5f, 0, 1), Size = new(2, 1, 3) }),
                [.. Cube.Select(c => c * new Vector3(2, 1, 3) + new Vector3(.5f, 0, 1))]);
        var corners = Enumerable.Range(0, 90).Select(_ => Within(2)).ToArray();
        return (thing.Add(new MeshCollider { Shape = new(corners) }), corners);
    }

    static float Cast(Vector3[] corners, in Matrix4x4 world, Ray ray)
    {
        float best = float.PositiveInfinity;
        for (int i = 0; i < corners.Length; i += 3)
        {
            Vector3 a = Vector3.Transform(corners[i], world), b = Vector3.Transform(corners[i + 1], world), c = Vector3.Transform(corners[i + 2], world);
            var normal = Vector3.Cross(b - a, c - a);
            float far = Vector3.Dot(a - ray.Origin, normal) / Vector3.Dot(ray.Direction, normal);
            var at = ray.At(far);
            if (far > 0 && far < best && In(a, b) && In(b, c) && In(c, a)) best = far;
            bool In(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, at - from), normal) >= 0;
        }
        return best;
    }

    [Fact]
    public void Rays_meet_what_a_slow_search_meets()
    {
        var town = new SceneObject("town");
        var things = Enumerable.Range(0, 120).Select(i => Something(i % 2, town)).ToList();
        var hits = new List<RayHit>();
        int met = 0;
        for (int n = 0; n < 600; n++)
        {
            if (n % 50 == 0) (town.Position, town.Angles) = (Within(5), Within(180));       // seen at once, no frame between
            if (n % 7 == 0) things[n % 120].Collider.Object.Active ^= true;
            var ray = new Ray(Within(1) + new Vector3(40, 0, 0), Within(1) - new Vector3(1.5f, 0, 0));
            uint mask = (uint)_random.Next(16);
            var wanted = things.Where(t => t.Collider.Running && (mask >> t.Collider.Object.Layer & 1) != 0)
                .Select(t => (t.Collider, Far: Cast(t.Corners, t.Collider.Object.WorldMatrix, new(ray.Origin, Vector3.Normalize(ray.Direction)))))
                .Where(t => t.Far < 50).OrderBy(t => t.Far).ToList();
            Physics.CastAll(ray, hits, mask, 50);
            Assert.Equal(wanted.Select(w => w.Collider), hits.Select(h => h.Collider));
            Assert.All(hits.Zip(wanted), h => Assert.Equal(h.Second.Far, h.First.Distance, .002f));
            Assert.Equal(wanted.Count > 0, Physics.Cast(ray, out var first, mask, 50));
            if (wanted.Count == 0) continue;
            met++;
            Assert.Equal(hits[0], first);
            Assert.True(Vector3.Dot(first.Normal, ray.Direction) < 0);
            Assert.True(hits[^1].Collider.Cast(ray, out var alone) && alone == hits[^1]);
        }
        Assert.InRange(met, 100, 590);
    }

    [Fact]
    public void Spheres_touch_what_a_slow_search_touches()
    {
        var town = new SceneObject("town") { Angles = new(0, 30, 0) };
        var things = Enumerable.Range(0, 80).Select(i => Something(i % 2, town)).ToList();
        var found = new Collider[80];
        for (int n = 0; n < 60; n++)
        {
            var (centre, radius) = (Within(14), Next(.2f, 4));
            var touching = found.AsSpan(0, Physics.Touching(centre, radius, found)).ToArray();
            foreach (var (collider, corners) in things)
            {
                float far = Distance(corners, collider.Object.WorldMatrix, centre);
                if (collider is BoxCollider box && Inside(box, centre)) far = 0;
                if (MathF.Abs(far - radius) > .1f) Assert.Equal(far < radius, touching.Contains(collider));
            }
        }
        Assert.Equal(3, Physics.Touching(default, 99, found.AsSpan(0, 3)));

        static bool Inside(BoxCollider box, Vector3 point)
        {
            var local = Vector3.Abs(box.Object.ToLocal(point) - box.Centre) - box.Size / 2;
            return local.X < 0 && local.Y < 0 && local.Z < 0;
        }

        // From a net of points over each triangle.
        static float Distance(Vector3[] corners, in Matrix4x4 world, Vector3 point)
        {
            float best = float.PositiveInfinity;
            for (int i = 0; i < corners.Length; i += 3)
                for (int u = 0; u <= 40; u++)
                    for (int v = 0; v <= 40 - u; v++)
                    {
                        var at = corners[i] + (corners[i + 1] - corners[i]) * (u / 40f) + (corners[i + 2] - corners[i]) * (v / 40f);
                        best = MathF.Min(best, Vector3.Distance(point, Vector3.Transform(at, world)));
                    }
            return best;
        }
    }

    [Fact]
    public void Balls_are_met_in_front_and_not_from_inside()
    {
        var ball = new SceneObject("ball") { Position = new(3, 0, 0), Scale = new(2, 1, 1) }.Add(new SphereCollider { Radius = 1 });
        Assert.True(Physics.Cast(new(default, new(9, 0, 0)), out var hit));
        Assert.Equal((new Vector3(1, 0, 0), -Vector3.UnitX, 1f), (hit.Point, hit.Normal, hit.Distance));
        Assert.False(Physics.Cast(new(new(3.5f, 0, 0), Vector3.UnitX), out _));
        Assert.False(Physics.Cast(new(default, Vector3.UnitX), out _, length: .9f));
        ball.Enabled = false;
        Assert.False(Physics.Cast(new(default, Vector3.UnitX), out _));
    }

    [Fact]
    public void Searching_a_town_allocates_nothing()
    {
        var ground = new Vector3[130 * 130 * 6];
        for (int i = 0; i < ground.Length; i++)
        {
            var (tile, corner) = (i / 6, (int[])[0, 2, 1, 1, 2, 3]);
            ground[i] = new(tile % 130 + (corner[i % 6] & 1), 0, tile / 130 + (corner[i % 6] >> 1));
        }
        var land = new SceneObject("land").Add(new MeshCollider { Shape = new(ground) });
        for (int i = 0; i < 400; i++) new SceneObject("house") { Position = new(i % 20 * 6, 1, i / 20 * 6), Layer = 1 }.Add<BoxCollider>();
        float height = 0;
        Assert.Equal(0, Memory.Taken(() =>
        {
            for (int i = 0; i < 1000; i++)
            {
                land.Cast(new(new(i % 130 + .3f, 100, i / 13), -Vector3.UnitY), out var hit, 1000);
                height += hit.Point.Y + (Physics.Cast(new(new(60, 40, -30), new(i % 20 - 10, -20, 40)), out hit) ? 0 : 1);
            }
        }));
        Assert.Equal(0, height, .01f);
    }
}
