using System.Collections;
using Engine;
using USER;

/// <summary>The first thing that runs: options, music, the loading screen, the tables. Then the town's loader takes over.</summary>
public class StartScene : Component
{
    protected override void Awake()
    {
        Option.Instance.Deserialize(Preferences.Text(Option.Instance.key));
        Texts.Language = GameDatabaseLanguage.LANGUAGES_STR[GameDatabaseLanguage.GetCurrentLanguageEnum()];
    }

    protected override void Start()
    {
        Option.Instance.default_width = Screen.Width;
        Option.Instance.default_height = Screen.Height;
        NativeManager.Instance.ClearLocalPush();
        FirebaseManager.Instance.SetFCM();
        _ = BGMManager.Instance;
        UISplashScreen.Instance.Show().SetSlider(0).SetSlider1(0).SetDesc(Localization.Get("boot.connecting"), true);
        StartRoutine(Preload());
    }

    public void OnApplicationTerminate() => Window.Close();

    /// <summary>
    /// For a control of the title: empties an older note of the player's id, which nothing reads any more, and reads the copies of the
    /// record that lie on this machine. The account stays signed in.
    /// </summary>
    public void OnSocial()
    {
        Preferences.Set("USER.PlayerID", "");
        Archive.Load();
    }

    IEnumerator Preload()
    {
        SceneLoader.pre_load_complete = false;
        SceneLoader.download_complete = false;
        // The player sees the title before the work begins.
        yield return null;
        // Most days begin on the first map, and building its land takes longer than signing in.
        Map.Find(TOWN.TownMap.Instance?.GetSceneMap(0) ?? "")?.Prepare();
        try
        {
            GameDatabase.Instance.Initialize();
            TOWN.BadgeBuilder.Init();
        }
        catch (Exception e)
        {
            Log.Error(e, "The tables");
            Alerts.Show(Localization.Get("boot.trouble"), UISplashScreen.WithLog(Localization.Get("boot.damaged")),
                _ => OnApplicationTerminate(), Localization.Get("boot.quit"));
            yield break;
        }
        SceneLoader.pre_load_complete = true;
        SceneLoader.Instance.Load();
    }
}
