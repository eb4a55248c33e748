using System.Text.Json.Nodes;
using Engine;
using USER;

namespace Game.Tests;

/// <summary>A new player and the tables that the game ships with.</summary>
public abstract class PlayerFixture : IDisposable
{
    protected PlayerFixture()
    {
        World.Reset();
        GameDatabase.Instance.Initialize();
    }

    public virtual void Dispose()
    {
        (Archive.save_all, TOWN.SceneTown.map_id) = (true, 0);
        World.Reset();
    }

    protected static User Me => User.me;

    /// <summary>From JSON in which ' stands for ".</summary>
    protected static IData Data(string json) => UserHelper.data_creator.AddInstanceFromJSON(json.Replace('\'', '"'));
    protected static string Text(IData data) => data.toJSON().Replace('"', '\'');
    protected static JsonObject Json(IData data) => JsonNode.Parse(data.toJSON())!.AsObject();

    /// <summary>Every kind of change that play makes to the record, each with values by chance.</summary>
    protected static Action[] Plays(Archive archive, Random random)
    {
        int Of(params int[] choices) => choices[random.Next(choices.Length)];
        int Few() => random.Next(1, 5);
        int Building() => Of(52094, 52001, 54108, 54001);
        int Achievement() => Of(90100, 90200) + random.Next(3);
        int Present() => UserHelper.GetGuest().items.GetRandom()?.id ?? 0;
        void Toil()
        {
            int index = Few();
            Me.work.Add(index);
            Me.work.Get(index)!.AddNumber("end", 638712000000000001 + Few());
            archive.WorkUpdate(index);
        }
        return
        [
            () => archive.Town2Update(Few(), Building(), Few(), Few()),
            () => archive.Town2Remove(Few(), Building(), Few()),
            () => archive.TownAddInstanceID(),
            () => archive.TownUpdate(Few(), Building(), Few(), 2),
            () => archive.TownRemove(Few()),
            Toil,
            () => archive.WorkRemove(Few()),
            () => archive.GuestUpdate(archive.GuestAddInstanceID(), Few()),
            () => archive.GuestUpdate(Present(), Few()),
            () => archive.GuestRemove(Present()),
            () => archive.GuestEnter(Few() > 2),
            () => archive.GuestAddEvent(Few(), Data($"{{'kick':{Few()}}}")),
            () => archive.GuestRemoveEvent(Few()),
            () => archive.AchievementAdd(Of(90100, 90200)),
            () => archive.AchievementValue(Achievement(), Few()),
            () => archive.AchievementNext(Achievement()),
            () => AssetHelper.AddCount(Of(10002, 33018, 40001, 54108), Of(3, -2)),
            () => Me.land.AddMaterial(Few(), Few()),
            () => Me.building_storage.AddCount("0", Building(), Of(2, -1)),
            () => Archive.save_all = Few() > 1,
            () => archive.Run = Few() > 1,
            () => TOWN.SceneTown.map_id = Of(0, 0, 1),
            archive.Flush,
            archive.Flush,
        ];
    }

    protected static void AssertStored(ISaveable part, JsonObject stored)
    {
        var own = Json(part.ToData());
        // The work is found by id, so a repeated batch may change its order.
        foreach (var record in part is Work ? new[] { stored, own } : [])
            record["list"] = new JsonArray([.. record["list"]!.AsArray().OrderBy(item => (long)item!["id"]!).Select(item => item!.DeepClone())]);
        Assert.True(JsonNode.DeepEquals(own, stored), $"{part.GetKey()}\n{own.ToJsonString()}\n{stored.ToJsonString()}");
    }
}
