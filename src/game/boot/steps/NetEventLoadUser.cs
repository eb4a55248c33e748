using System.Collections;
using Engine;
using USER;

/// <summary>Loads the player's record and then each service, and lets the town be built.</summary>
public class NetEventLoadUser : NetEventBase
{
    /// <summary>Where the loading bar stands after the last service.</summary>
    public float progress_end = .6f;

    /// <summary>The record in memory is that of an island which the player has left.</summary>
    static bool forget_record;

    /// <summary>This machine has lost the island that it was showing. Nothing of it may be saved into the next.</summary>
    public static void LeaveIsland()
    {
        GameSparksContents.Instance.save.RemoveAllLocalStorage();
        forget_record = true;
    }

    public override void Enter()
    {
        base.Enter();
        UISplashScreen.Instance.SetDesc(Localization.Get("boot.record"), true);
        StartRoutine(Walk());
    }

    /// <summary>What waits can never be stored, and would keep the player out for ever.</summary>
    void AskToGoBack() => Alerts.Show(Localization.Get("save.title"), Localization.Get("save.too_large_start"), button =>
    {
        if (button != 0)
        {
            Window.Close();
            return;
        }
        LeaveIsland();
        BeginAgain();
    }, Localization.Get("save.go_back"), Localization.Get("boot.quit"));

    static void Begin(GameSparksItem service)
    {
        service.Init();
        service.IsLoadComplete = false;         // what it holds may be of another island, or older than a payment
        Guard.Run(service.Load);
    }

    IEnumerator Walk()
    {
        var contents = GameSparksContents.Instance;
        if (forget_record)
        {
            User.me.Reset();
            contents.save.RemoveAllLocalStorage();
            forget_record = false;
        }
        // What is still unsent would be missing from the record that comes back.
        if (!contents.save.Restore())
        {
            (state, trouble) = (STATE.FAILURE, Localization.Format("boot.no_folder", Storage.Root));
            yield break;
        }
        yield return contents.save.Drain(NetworkHelper.Patience / 1000f);
        if (contents.save.queue.Count > 0)
        {
            if (contents.save.IsTooLarge) AskToGoBack();
            else Fail("boot.unreachable");
            yield break;
        }
        User.me.info.player_id = Auth.token;
        var list = contents.LoadedAtStart;
        var asking = new Queue<GameSparksItem>();
        float loaded = 0, total = list.Sum(service => service.GetProgressValue());
        bool complete = true;
        foreach (var service in list)
        {
            Begin(service);
            asking.Enqueue(service);
            // The services need the record, but not each other: while one is being answered, the next request already waits.
            int ahead = service is GameSparksUser || service == list[^1] ? 0 : 1;
            while (asking.Count > ahead || !complete && asking.Count > 0)
            {
                var first = asking.Dequeue();
                while (first.GetState() == GameSparksItem.STATE.RUNNING) yield return null;
                if (complete && !first.IsLoadComplete)
                {
                    // On a line that breaks off now and then, hardly a round would get through them all.
                    Begin(first);
                    while (first.GetState() == GameSparksItem.STATE.RUNNING) yield return null;
                }
                complete &= first.IsLoadComplete;
                loaded += first.GetProgressValue();
                UISplashScreen.Instance.SetSlider(float.Lerp(progress, progress_end, loaded / total));
            }
            if (!complete)
            {
                Fail(GameSparksLoadUser.Trouble);
                yield break;
            }
            if (service == contents.users[^1]) StartRoutine(TOWN.TownFiller.ReadModels(User.me));
        }
        contents.month_resort.Init();       // it loads with the town
        contents.ranking.SET_TOWNRANK2(0, () => contents.ranking.SET_TOWNRANK2(1));
        SceneLoader.download_complete = true;
        Succeed();
    }
}
