using System.Diagnostics;
using AzureClient;
using Engine;

namespace Sunmere;

/// <summary>The lines of a journey about starting, loading and saving.</summary>
static class StartSteps
{
    /// <summary>Starts this journey once more, in the same folder, while it runs.</summary>
    [Step("expect second game told _")]
    static void SecondGame(string answer) => GameIn("", answer);

    /// <summary>The same in a folder below this one. A star at the end of the answer stands for anything.</summary>
    [Step("expect game in _ told _")]
    static void GameIn(string folder, string answer)
    {
        var start = Session.Another("journey", Journey.Arguments.Names[0], $"home={Path.Combine(Storage.Root, folder)}", "stretch=0");
        start.RedirectStandardError = true;
        using var second = Process.Start(start)!;
        string said = second.StandardError.ReadToEnd().Trim();
        second.WaitForExit();
        bool fits = answer.EndsWith('*') ? said.StartsWith(answer[..^1]) : said == answer;
        if (second.ExitCode == 0 || !fits) throw new Refusal($"it ended with {second.ExitCode} and said \"{said}\"");
    }

    /// <summary>The back end has everything that the player has done.</summary>
    [Step("wait saved")]
    static void WaitSaved()
    {
        var save = GameSparksContents.Instance.save;
        Journey.Until(() => save.queue.Count == 0 && !USER.Archive.Instance.HasChanged, () => $"{save.queue.Count} changes are unsent", seconds: 60);
    }

    /// <summary>As if the back end had sent it.</summary>
    [Step("notice _")]
    static void Notice(string text) => new ScriptMessage(new AZRequestData().AddString("extCode", "GAME_SYSTEM_MESSAGE")
        .AddObject("data", new AZRequestData().AddString("message", text).AddNumber("count", 1))).NotifyListeners();

    [Step("expect closed")]
    static void Closed() => Journey.Until(() => Window.Closed, "the game runs on");

    [Step("ask _ at the title")]
    static void AskAtTitle(string question) => MainSceneMessageSystem.Open("A question", "map", question, 1, ok: Window.Close);

    [Step("offer _ of _")]
    static void Offer(int count, int id) => TOWN.UIPopupReward.Popup().Add(id, count).Open(false);

    [Step("travel to map _")]
    static void Travel(int map) => SceneLoader.Instance.LoadTown(map, map_move: map != TOWN.SceneTown.map_id);
}
