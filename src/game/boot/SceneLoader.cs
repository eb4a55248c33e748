using System.Collections;
using Engine;
using TOWN;
using USER;

/// <summary>
/// Builds a playable town behind the loading screen, from the scenes "cutscene" and "ui", the map, "lobby" and the map's batch, and from
/// the record of <see cref="User.current"/>. A load that is asked for while one runs is dropped.
/// </summary>
public class SceneLoader : Singleton<SceneLoader>
{
    /// <summary>The tables are ready.</summary>
    public static bool pre_load_complete;
    /// <summary>The record and the services have arrived, and no town has been built from them yet.</summary>
    public static bool download_complete;
    /// <summary>The next <see cref="Load"/> builds the interface anew.</summary>
    public static bool reload_scene_ui;

    string map_scene = "", batch_scene = "";
    Routine? ahead;

    public bool run { get; private set; }

    static UISplashScreen Splash => UISplashScreen.Instance;

    public bool IsRun() => run;

    bool travels;
    /// <summary>It loads another town from a record that is there. The load at a start waits for its record.</summary>
    public bool IsTravelling => run && travels;

    /// <summary>At the start of the game: waits for the record, then builds the town in which the player wants to start.</summary>
    public void Load()
    {
        if (!run) StartRoutine(Guarded(_Load(), travels: false));
    }

    /// <summary>A visit, the way home or a move between the player's own maps. The caller has set <see cref="User.current"/>.</summary>
    public void LoadTown(int map_id, bool map_move)
    {
        if (!run) StartRoutine(Guarded(_LoadTown(map_id, map_move), travels: true));
    }

    // The routine logs an exception and disposes of us. The player must not be left before a bar that stands still.
    IEnumerator Guarded(IEnumerator load, bool travels)
    {
        (run, this.travels) = (true, travels);
        bool finished = false;
        try
        {
            yield return load;
            finished = true;
        }
        finally
        {
            if (!finished && Running)
            {
                run = Pointer.IgnoreAll = false;
                Splash.AskToRetry(Localization.Get("boot.unbuilt"), NetEventManager.Instance.Restart);
            }
        }
    }

    IEnumerator _Load()
    {
        var (player, map) = SceneTown.done && SceneTown.owner ? (UserHelper.GetID(), SceneTown.map_id) : (null, 0);
        SceneTown.done = Archive.Instance.Run = false;
        Splash.Show().SetDesc(Localization.Get("boot.connecting"), true);
        // Also from a visit it leads home.
        if (!SceneTown.owner) Splash.SetTitle(TownMap.Instance?.GetUITitleLog(User.me.map_state.start_map_id));
        TearDown();
        User.current = null;
        GameSparksVisit.data.Reset();
        if (reload_scene_ui)
        {
            Scene.Find("ui")?.Unload();
            Scene.Find("cutscene")?.Unload();       // a story scene that was cut off has left its props standing
        }
        reload_scene_ui = false;
        SceneTown.owner = true;         // the interface wakes before the town does
        yield return _LoadScene("cutscene");
        while (!pre_load_complete || !download_complete) yield return null;
        download_complete = false;
        Pointer.IgnoreAll = true;
        // Who had only put the game aside goes on where he was.
        SceneTown.map_id = player == UserHelper.GetID() && Maps.IsOpen(map) ? map : User.me.map_state.start_map_id;
        Splash.SetTitle(TownMap.Instance?.GetUITitleLog(SceneTown.map_id)).SetDesc(Localization.Get("boot.island"), true);
        // After the record, so that nothing in it wakes to the numbers of a new player.
        yield return _LoadScene("ui");
        yield return Build(from: Splash.GetSliderValue());
        Archive.player_id = GameSparksHelpers.GetPlayerID();
        yield return Announce();
        yield return PrepareView();
        Open();
        GameEvent.onPostLoadComplete.OnNext(0);
    }

    IEnumerator _LoadTown(int map_id, bool map_move)
    {
        GameEvent.onLoadTown.OnNext(0);
        Pointer.IgnoreAll = true;
        SceneTown.done = false;
        Splash.Show().SetTitle(TownMap.Instance?.GetUITitleLog(map_id)).SetDesc(Localization.Get("526 Travelling"), true).SetSlider(0);
        if (!User.current.own) Splash.SetHost(User.current.info.name);
        yield return .3f;
        UIPopupRoot.Instance.Close();
        UIPageManager.Instance.Open(-1);
        Archive.Instance.WriteRecords();
        TearDown();
        yield return null;
        SceneTown.map_id = map_id;
        if (User.current.own) ComeHome();
        yield return Build(from: .1f);
        yield return Announce();
        GameEvent.onPostLoadComplete.OnNext(0);
        if (map_move) GameEvent.onMapMoveComplete.OnNext(0);
        yield return PrepareView();
        Open();
        GameEvent.onLoadFinish.OnNext(0);
    }

    static void ComeHome()
    {
        var services = GameSparksContents.Instance;
        services.work_center.ResetToMyData();
        if (!GameSparksVisit.isReturnToHome) return;
        GameSparksVisit.isReturnToHome = false;
        services.like.LOAD_Like(@lock: false);
        services.visitor.Reload(@lock: false);
    }

    void TearDown()
    {
        if (Scene.Find("lobby") is not { } lobby) return;
        // Buildings and guests take their leave of a town that is still there.
        Scene.Find(batch_scene)?.Unload();
        lobby.Unload();
    }

    IEnumerator Build(float from)
    {
        const float Filled = .3f;
        var map = TownMap.Instance?.Get(SceneTown.map_id) ?? throw new InvalidDataException($"There is no map {SceneTown.map_id}");
        if (map_scene != map.scene.map) Scene.Find(map_scene)?.Unload();
        map_scene = map.scene.map;
        batch_scene = map.scene.batch;
        Camera.Covered = true;
        Reach(.05f);
        if (Scene.Find(map_scene) == null) yield return Map.Find(map_scene)?.Prepare();
        yield return _LoadScene(map_scene);
        Reach(.15f);
        yield return _LoadScene("lobby");
        yield return _LoadScene(batch_scene);
        TownFiller.Bind(Scene.Find(batch_scene)!);
        Reach(.2f);
        yield return null;
        TownFiller.Buildings();
        TownFiller.Decorations();
        Reach(Filled);
        ahead = StartRoutine(PrepareAhead());
        yield return .1f;
        TownFiller.Guests();
        // After the first start the models come from the cache, and are there by now.
        for (float all = Model.Unbaked; Model.Unbaked is > 0 and var left;)
        {
            Reach(float.Lerp(1, Filled, Math.Min(1, left / all)));
            yield return .1f;
        }
        Reach(1);
        yield return null;
        SceneTown.done = Archive.Instance.Run = true;

        void Reach(float share) => Splash.SetSlider(float.Lerp(from, 1, share));
    }

    static IEnumerator _LoadScene(string scene_name)
    {
        if (Scene.Find(scene_name) != null) yield break;
        if (Resources.File("scenes/" + scene_name, ".xml") == null) throw new FileNotFoundException($"There is no scene '{scene_name}'");
        yield return SceneLoad.Begin(scene_name);
    }

    // What starts with the town has time to subscribe, and to settle before it is seen.
    static IEnumerator Announce()
    {
        yield return .1f;
        GameEvent.Publish(GameEvent.BEHAVIOUR.LOAD_COMPLETE, count: 1);
        GameEvent.onLoadComplete.OnNext(0);
        // The pause hides it. The town before, and what reading this one has left over, would stay in memory for long.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        yield return .2f;
    }

    // What the last pauses of a load leave over of their frames.
    static IEnumerator PrepareAhead()
    {
        const int PartsAFrame = 2;
        while (Camera.Covered)
        {
            Camera.PrepareNext(PartsAFrame);
            yield return null;
        }
    }

    // Drawing a whole town for the first time takes long. The loading picture moves on meanwhile.
    IEnumerator PrepareView()
    {
        const int MostFrames = 100;
        ahead?.Stop();
        for (int left = MostFrames; left > 0 && Camera.PrepareNext(); left--) yield return null;
    }

    void Open()
    {
        // Not before the camera stands where it will.
        Camera.Covered = false;
        Splash.Hide();
        run = Pointer.IgnoreAll = false;
        StartRoutine(BuildScreens());
    }

    // The large screens that a player opens first. Building one takes long enough to be felt, unless the town rests meanwhile.
    static IEnumerator BuildScreens()
    {
        foreach (var name in (string[])["edit_mode", "town_shop", "store"])
        {
            if (Layouts.Screens.FirstOrDefault(screen => screen.Name == name) is not { Unbuilt: true } screen) continue;
            do yield return .3f;
            while (Input.AnyHeld);
            if (screen == null) continue;
            screen.BuildAhead();
            yield return null;
            foreach (var _ in Engine.Widget.DrawAhead(screen)) yield return null;
        }
    }
}
