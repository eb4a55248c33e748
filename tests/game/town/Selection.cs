using System.Numerics;
using Engine;
using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Game.Tests;

/// <summary>The selection, the bubbles and the score of a town.</summary>
public sealed class Selection : SmallTown
{
    static SceneTown Town => SceneTown.Instance;

    Building Put(int id) => Place(id, building => new TOWN.ECS.BuildingDeco(building));

    [Fact]
    public void A_building_with_nowhere_to_stand_keeps_the_selection()
    {
        var (lifted, other) = (Put(54001), new SceneObject().Add<Selectable>());
        lifted.attribute = Selectable.Attribute.None;
        Town.BuildingSelect(lifted);
        Town.BuildingSelect(other);
        Assert.Same(lifted, SceneTown.objectSelected.Value);

        SceneTown.BuildingLandUnselect();
        Town.BuildingSelect(other);
        Assert.Same(other, SceneTown.objectSelected.Value);
    }

    [Fact]
    public void Items_over_the_town_find_what_they_belong_to()
    {
        var (tool, ray) = (new SceneObject("tool").Add<UIRepairItem>(), Town.PointerRay);
        var ruin = new SceneObject("ruin") { Position = ray.Origin + ray.Direction * 9 }.Add<BuildingWorkRepair>();
        ruin.Object.Add<SphereCollider>();
        tool.FindRepair();
        Assert.Same(ruin, tool.work_repair);
        ruin.Object.Position = ray.Origin - ray.Direction * 9;
        tool.FindRepair();
        Assert.Null(tool.work_repair);

        var hint = new SceneObject("hint").Add(new UIEditModeItem { offset = new(0, -50, 0) });
        SceneTown.objectSelected.Value = Put(54001);
        Pass(.1);
        Assert.Equal(UITools.GetPosition(SceneTown.objectSelected.Value.Object, new(0, -.4f, 0)).Y + 50, hint.Object.Position.Y);
    }

    [Fact]
    public void The_tutorial_allows_one_building_once()
    {
        Selectable wanted = new SceneObject().Add(new Selectable { ID = 7 }), other = new SceneObject().Add(new Selectable { ID = 8 });
        Town.tutorialSelectId = 7;
        Town.BuildingSelect(other);
        Assert.Null(SceneTown.objectSelected.Value);
        Town.BuildingSelect(wanted);
        Town.BuildingSelect(other);
        Assert.Same(other, SceneTown.objectSelected.Value);
    }

    [Fact]
    public void The_rank_rises_with_finished_buildings_and_never_falls()
    {
        Offer(new BuildingData { id = 52001, town_exp = 60 });
        Tables.map_deco_scores[0] = [new() { rank = 1 }, new() { rank = 2, exp = 100 }];
        var heard = Listen(TOWNRANK_UP);
        Put(52001);
        Put(52001).Index = 5;
        Me.construct.Add(5, long.MaxValue, false, 1);
        Assert.Equal((60, 1), Score());

        Me.construct.Remove(5);
        SceneTown.owner = false;
        Assert.Equal((60, 1), Score());
        SceneTown.owner = true;
        Assert.Equal((120, 2), Score());

        Town.FindBuilding(5L)!.Object.DestroyNow();
        Assert.Equal((60, 2), Score());
        Assert.Single(heard, "TOWNRANK_UP 2 1");

        static (int, int) Score()
        {
            Town.CalcScore();
            return (UserHelper.GetTownExp(), UserHelper.GetTownRank());
        }
    }

    [Fact]
    public void A_target_has_one_bubble_which_is_used_again_when_the_target_is_gone()
    {
        foreach (string name in (string[])["sleepy", "hungry"])
            Content.File($"layouts/bubbles/{name}.xml", """<layout><node size="40"><component class="TOWN.NPCWidget"/></node></layout>""");
        Resources.Use(Resources.Root);
        var layer = new SceneObject("bubbles");
        var bubbles = layer.Add(new SceneTownWidget { ui = layer, ui_cutscene = layer });
        SceneObject hut = new("hut") { Position = new(3, 1, 4) }, barn = new("barn");
        int made = 0;

        var sleepy = bubbles.Add("sleepy", hut, hut, onInit: _ => made++)!;
        Assert.Same(sleepy, bubbles.Add("sleepy", hut, hut, onInit: _ => made++));
        Assert.Equal((1, new Vector3(3, 1, 4)), (made, sleepy.Object.Position));

        var hungry = bubbles.Add("hungry", hut, hut)!;
        Assert.False(sleepy.Object.Active);
        hut.DestroyNow();
        Pass(.1);
        Assert.False(hungry.Object.Active || bubbles.Contains(hut));
        Assert.Same(hungry, bubbles.Add("hungry", barn, barn));
        Assert.Null(bubbles.Add("unheard_of", barn, barn));
    }

    [Theory]
    [InlineData(0, .5f, true)]          // the trunk
    [InlineData(.7f, .5f, false)]       // beside it, under the crown
    [InlineData(.7f, 2.2f, true)]       // the crown
    public void A_ray_passes_between_the_parts_of_a_model(float x, float y, bool hits)
    {
        Content.File("models/palette.txt", "wood #884422\n").File("models/icons.txt", "")
            .File("models/tree.model", "box .2,2,.2 wood\nbox 2,.5,2 wood at=0,2,0\n");
        Resources.Use(Resources.Root);
        var tree = Model.Make("tree");
        tree.Object.Position = new(10, 0, 0);
        Assert.Equal(hits, tree.AddCollider().Cast(new(new(10 + x, y, -9), Vector3.UnitZ), out _));
    }
}
