using Engine;

namespace Game.Tests;

public class Characters
{
    public Characters() => World.Reset();

    static string[] Shown(Model figure) =>
    [
        .. figure.Object.FindDeep("HEAD")!.Children
            .Where(child => child.Active && child.Name.StartsWith("expression", StringComparison.OrdinalIgnoreCase))
            .Select(child => child.Name),
    ];

    static HashSet<string> SeenInTwoSeconds(Model figure)
    {
        HashSet<string> seen = [];
        for (int frame = 0; frame < 120; frame++)
        {
            World.Step();
            seen.Add(Assert.Single(Shown(figure)));
        }
        return seen;
    }

    [Fact]
    public void Only_an_idle_face_blinks()
    {
        var figure = Model.Make("guest_ben");
        var face = figure.Object.Add<FaceIdle>();
        Assert.Equal(["EXPRESSION", "expression_close"], SeenInTwoSeconds(figure));
        face.SetEmotionString("angry");
        face.SetEmotionString("puzzled");
        Assert.Equal(["expression_angry"], SeenInTwoSeconds(figure));
    }

    [Fact]
    public void A_vip_smiles_while_it_cheers()
    {
        GameDatabase.Instance.Initialize();
        var vip = new SceneObject("vip").Add<TOWN.NPCGuestVIP>();
        vip.Init(0);
        Assert.Contains(vip.data, GameDatabase.Instance.guests_vip);
        var face = vip.model.Get<FaceIdle>()!;
        vip.animator.Play("happy_touch");
        World.Step();
        Assert.Equal("smile", face.Look);
        vip.animator.Play("locomotion");
        Assert.Equal("idle", face.Look);
    }

    [Fact]
    public void A_guest_chews_while_it_eats_and_blinks_again_when_it_leaves()
    {
        var figure = TOWN.Characters.Make("guest_ben", null).Get<Model>()!;
        var animator = figure.Object.Get<Animator>()!;
        animator.Play("seat_eat");
        Assert.Equal(["expression_chew", "expression_eat"], SeenInTwoSeconds(figure).Order());
        animator.CrossFade("locomotion", .3f);
        for (int frame = 0; frame < 30; frame++) World.Step();
        Assert.Equal(["EXPRESSION", "expression_close"], SeenInTwoSeconds(figure));
    }

    [Fact]
    public void New_clothes_keep_what_a_hand_holds()
    {
        var figure = Model.Make("guest_ben");
        var glass = new SceneObject("glass", figure.Object.FindDeep("ARM_R"));
        figure.Object.Add<SkinnedMeshUpdater>().UpdateMeshRenderer(ModelShape.Find("guest_mia")!);
        Assert.Equal("guest_mia", figure.Src);
        Assert.Same(glass, figure.Object.FindDeep("glass"));
    }

    [Fact]
    public void A_portrait_rig_seats_one_figure_at_a_time()
    {
        var template = SceneObject.Detached("rig");
        new SceneObject("eye", template).Add<Camera>();
        _ = new SceneObject("slot", template);
        var studio = new SceneObject("studio").Add(new RenderToGuestFace { item = template });
        studio.Add();
        var first = Model.Make("guest_ben").Object;
        studio.SetModel(0, first);
        studio.SetModel(0, Model.Make("guest_mia").Object);
        World.Step();
        Assert.Equal("guest_mia", Assert.Single(studio.Object.FindDeep("slot")!.Children).Name);
        Assert.Equal([null, 256, null], Enumerable.Range(-1, 3).Select(index => studio.GetTarget(index)?.Width));
    }

    [Fact]
    public void A_random_player_goes_on_after_each_clip_until_it_is_stopped()
    {
        var figure = Model.Make("guest_ben").Object;
        var player = figure.Add<AnimationRandomPlay>();
        int begun = 0;
        R3.ObservableSubscribeExtensions.Subscribe(player.onEnter, _ => begun++);
        player.Set(figure.Add<Animator>(), [new() { name = "wave", rate = 1 }]);
        player.Play();
        int framesOfClip = (int)(player.animator!.State.Length / Time.Step);
        for (int frame = 0; frame < framesOfClip * 5; frame++)
        {
            if (frame == framesOfClip * 5 / 2) player.Stop();
            World.Step();
        }
        Assert.Equal(3, begun);
    }
}
