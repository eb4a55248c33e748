using Engine;

namespace Game.Tests;

public class Effects
{
    public Effects() => World.Reset();

    static void Run(float seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    [Fact]
    public void A_pool_hands_out_what_is_switched_off_and_grows_when_nothing_is()
    {
        var pool = new SceneObject("pool").Add<GameObjectPool>();
        var spark = SceneObject.Detached("spark").Add<DelayPoolDestroy>().Object;
        pool.Register(spark, 1);
        var (first, second) = (pool.Create("spark")!, pool.Create("spark")!);
        Assert.NotSame(first, second);
        first.DestroyNow();
        Run(1.1f);
        Assert.Same(second, pool.Create("spark"));
        Assert.Null(pool.Create("unknown"));

        var rented = pool.Rent(spark)!;
        pool.Return(spark, rented);
        pool.Return(spark, rented);
        Assert.Same(rented, pool.Rent(spark));
        Assert.NotSame(rented, pool.Rent(spark));
    }

    [Fact]
    public void An_emitter_keeps_its_cap_runs_out_and_bursts_again_when_it_reappears()
    {
        var emitter = new SceneObject("e").Add(new UIParticleSystem { EmissionRate = 10, MaxParticles = 5, ParticleLifespan = 2, Duration = 1 });
        Run(1.5f);
        Assert.Equal((5, false), (emitter.Particles.Count, emitter.IsPlaying));
        Run(1.1f);
        Assert.Empty(emitter.Particles);
        emitter.Object.Active = false;
        emitter.Object.Active = true;
        Run(.5f);
        Assert.NotEmpty(emitter.Particles);
    }

    [Fact]
    public void An_outline_lies_behind_its_picture()
    {
        var sprite = new SceneObject("s").Add<Sprite>();
        sprite.Object.Add(new UISpriteEffect { mEffectStyle = UIWidgetEffect.Effect.Outline8 });
        var mesh = new WidgetMesh();
        mesh.Quad(new(0, 0, 10, 10), default, Rgba.White, Rgba.White);
        sprite.AfterFill!(mesh);
        var corners = mesh.Vertices.Take(mesh.Count).Where((_, i) => i % 4 == 0).ToList();
        Assert.Equal(9, corners.DistinctBy(corner => corner.Place).Count());
        Assert.Equal(8, corners.FindIndex(corner => corner.Color == Rgba.White));
    }

    [Fact]
    public void Only_the_newest_dimmer_darkens_whichever_closes_first()
    {
        var all = Enumerable.Range(0, 3).Select(_ => new SceneObject("dim").Add<Sprite>()).ToList();
        all.ForEach(sprite => sprite.Object.Add<UIWidgetBlack>());
        all[1].Object.Active = false;
        Assert.Same(all[2], Assert.Single(all, sprite => sprite.Running));
        all[2].Object.Active = false;
        Assert.Same(all[0], Assert.Single(all, sprite => sprite.Running));
    }
}
