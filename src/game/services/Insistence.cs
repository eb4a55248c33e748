using System.Collections;
using Engine;
using TOWN;

/// <summary>For what the game asks by itself: if one answer is lost, nobody else would ask again.</summary>
public static class Insistence
{
    const int MostRepeats = 5;
    const float FirstPause = 20;

    /// <summary>
    /// Asks now, and a few times more until it is heard, but not during a visit or an outage: it then goes on afterwards. Nobody waits for it.
    /// </summary>
    /// <param name="ask">Sends the question, and calls what it is given when the answer has come or is no longer needed.</param>
    public static void Insist(this Component asker, Action<Action> ask) => asker.StartRoutine(Asking(ask));

    static IEnumerator Asking(Action<Action> ask)
    {
        bool isHeard = false;
        ask(Heard);
        float pause = FirstPause;
        for (int left = MostRepeats; !isHeard && left > 0; left--)
        {
            yield return pause;
            pause *= 2;         // a slow line may stay so for minutes
            while (!isHeard && !(SceneTown.done && SceneTown.owner && AzureMessageSync.IsAnswered)) yield return null;
            if (!isHeard) ask(Heard);
        }

        void Heard() => isHeard = true;
    }
}
