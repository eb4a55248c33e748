using System.Collections;
using AzureClient;
using Engine;

/// <summary>The older analytics queue. It records nothing: reports go through <see cref="LogEvent"/>.</summary>
public class GameSparksAnalytics : Component
{
    public record ANALYTIC(string key, AZData data);

    public readonly Queue<ANALYTIC> queue = [];
    [Runtime] public ANALYTIC? current;

    public void Record(string key, params object[] args) { }
    public void Record(string key, AZData data) { }

    public IEnumerator _Update()
    {
        while (!AZ.Available || GameSparksHelpers.GetPlayerID() == "") yield return null;
        while (true)
        {
            if (current == null && queue.TryDequeue(out current)) Record(current.key, current.data);
            yield return null;
        }
    }
}
