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

    public void Dispose()
    {
        (Archive.save_all, TOWN.SceneTown.map_id) = (true, 0);
        World.Reset();
    }

    protected static User Me => User.me;

    /// <summary>From JSON in which ' stands for ".</summary>
    protected static IData Data(string json) => UserHelper.data_creator.AddInstanceFromJSON(json.Replace('\'', '"'));
    protected static string Text(IData data) => data.toJSON().Replace('"', '\'');
    protected static JsonObject Json(IData data) => JsonNode.Parse(data.toJSON())!.AsObject();
}
