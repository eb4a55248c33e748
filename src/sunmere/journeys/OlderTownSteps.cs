using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Marks and bubbles of the town that no building asks for any more.</summary>
static class OlderTownSteps
{
    static BuildingBase Standing(int id) => SceneTown.Instance.FindBuilding(id) ?? throw new Refusal($"no {id} stands in the town");

    static T Bubble<T>(string name, int id) where T : NPCWidget =>
        (T)SceneTownWidget.Instance.Add(name, Standing(id).Object, Standing(id).goWork!.mark)!;

    [Step("let a guest of _ make up a review")]
    static void Review(int id) => Bubble<NPCWidgetGuestReview>("guest_review", id).Set(1, 0, 5);

    [Step("let a guest of _ give _ stars")]
    static void Reviewed(int id, string stars) => Bubble<NPCWidgetGuestReviewComplete>("guest_review_complete", id).Set(1, 0, stars, 5);

    [Step("let _ guests of _ complain")]
    static void Complain(int count, int id) => Bubble<NPCWidgetOutBreak>("outbreak", id).label.Text = $"{count}";

    [Step("clear the bubbles of _")]
    static void Clear(int id) => SceneTownWidget.Instance.Remove(Standing(id).Object);

    /// <summary>As the group would tell it whose members have something to collect.</summary>
    [Step("let the reward of _ wait")]
    static void Reward(int id)
    {
        var work = Standing(id).goWork!;
        work.Object.Add(new BuildingReward { work = work }).OnEntityAdded(work, work.building.entity);
    }

    [Step("let the reward of _ be gone")]
    static void RewardGone(int id)
    {
        var work = Standing(id).goWork!;
        work.Get<BuildingReward>()!.OnEntityRemoved(work, work.building.entity);
    }

    /// <summary>Green where the building may stand.</summary>
    [Step("show the squares under _")]
    static void Squares(int id)
    {
        var building = Standing(id);
        var squares = new SceneObject("squares", building.Object);
        squares.Add(new BuildingGrid { pivot = squares.Add(new FlatMesh { OnTop = true }) }).Init(building);
    }
}
