using System.Collections;
using Engine;
using static TOWN.StoryView;

namespace TOWN;

// The cut scenes of the gate and of Coral Hill. They begin with a town that may still be loading, and only the last can be skipped.
public partial class Chapter
{
    const int MariId = 20301, GateIndex = 32;
    const long HeliportIndex = 53;      // long, as an index is: an int would be taken for an id
    const string Helicopter = "fbx_HelicopterA";

    static IEnumerator WaitForTown()
    {
        while (!SceneTown.done) yield return null;
    }

    /// <summary>Mari looks over from her side of the gate.</summary>
    IEnumerator Scene1702() => MariAtHerHouse(120);

    /// <summary>She has laid the table for two.</summary>
    IEnumerator Scene1703() => MariAtHerHouse(121);

    IEnumerator MariAtHerHouse(int dialogue)
    {
        yield return WaitForTown();
        yield return BeginCutScene();
        PlaySceneMusic();
        var mari = World.Find("map/land/fbx_newmari");
        if (mari == null) SetNpcPositionAndRotation(mari = Cast.Mari, 77.26f, 0, 17.82f, 245);
        MoveCamera(mari.WorldPosition.X, mari.WorldPosition.Z, 2);
        yield return 2f;
        RotateNpc(mari, 245);
        SceneTownNpc.PlayMotion(mari, "idle_basic");
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForDialogue(dialogue);
        yield return Curtain();
    }

    /// <summary>Mari comes down beside the gate.</summary>
    IEnumerator Scene1801()
    {
        const string Flight = "1801_heli";
        yield return WaitForTown();
        yield return BeginCutScene();
        PlaySceneMusic();
        var mari = Cast.Mari;
        mari.Active = false;
        var parked = Town.FindBuilding(BuildingIds.IslandGate)?.goWork is BuildingWorkIslandGate { helicopter: { } left } ? left : null;
        SetCameraPositionAndZoom(7.8f, 115.4f, Close);
        skip = () =>
        {
            TurnOffCutSceneObject(Flight);
            SetCameraPositionAndZoom(6.3f, 113, Usual);
            if (parked != null) parked.Active = true;
        };
        var flight = TurnOnCutSceneObject(Flight).Get<Timeline>()!;
        flight.Play();
        flight.Time = .5f;
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForSecond(6);
        mari.Active = true;
        SetNpcPositionAndRotation(mari, 9.8f, 0, 114.6f, 270);
        yield return WaitForMoveNpc(mari, 8.6f, 115.4f, speed: 2.5f);
        yield return WaitForMoveNpc(mari, 7, 115.2f, speed: 2);
        SceneTownNpc.PlayMotion(mari, "idle_cut");
        yield return WaitForDialogue(119);
        yield return Curtain();
    }

    /// <summary>The first flight to Coral Hill: the island from above, the landing, and Mari at the pad.</summary>
    IEnumerator Scene1802()
    {
        const string Flight = "1805_heli", Landing = "1802_heli";
        yield return WaitForTown();
        ShowBubbles(false);
        TurnOnCutSceneObject(Flight);
        UIPageBase.fast = true;
        yield return BeginCutScene(fade_in: false);
        UIPageBase.fast = false;
        var parked = Town.FindBuilding(HeliportIndex) is { goWork: { } work } ? work.Object.FindDeep(Helicopter) : null;
        if (parked != null) parked.Active = false;
        skip = () =>
        {
            TurnOffCutSceneObject(Flight);
            TurnOffCutSceneObject(Landing);
            Town.camera.Value.Show(true, "Building1");
            if (parked != null) parked.Active = true;
            ShowBubbles(true);
        };
        var flight = CutSceneManager.Instance.Find(Flight)!;
        var cruising = flight.FindDeep("Intro_idle")!.Get<Timeline>()!;
        cruising.Play();
        yield return WaitForDialogue(123);
        cruising.Stop();
        flight.FindDeep("Intro_stop")!.Get<Timeline>()!.Play();
        yield return WaitForSecond(7.5f);
        yield return WaitForFadeIn(.5f);
        TurnOffCutSceneObject(Flight);

        SetCameraPositionAndZoom(95.36f, 14.58f, Close);
        Town.camera.Value.Show(false, "Building1");
        UserHelper.GetNpc().SetIndex(MariId, 1);
        var mari = Cast.Mari;
        mari.Active = false;
        PlaySceneMusic();
        TurnOnCutSceneObject(Landing).Get<Timeline>()!.Play();
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForSecond(3);
        yield return WaitForCameraMoveTo(new(77.26f, 0, 17.82f), speed: 1);
        mari.Active = true;
        SetNpcPositionAndRotation(mari, 80.13f, 0, 17.82f, -90, "idle_cut");
        yield return WaitForMoveNpc(mari, 77.26f, 17.82f, speed: 2.5f);
        SetNpcPositionAndRotation(mari, 77.26f, 0, 17.82f, 251.6049f, "idle_cut");
        yield return WaitForDialogue(120);
        yield return Curtain();
    }

    static void ShowBubbles(bool shown) => Town.camera.WorldUI.Show(shown, "World_UI");

    /// <summary>Mari explains the pad.</summary>
    IEnumerator Scene1803()
    {
        yield return WaitForTown();
        yield return BeginCutScene();
        SetNpcPositionAndRotation(Cast.Mari, 88.388f, 0, 10.355f, 242.7327f, "idle_cut");
        SetCameraPositionAndZoom(88.388f, 10.355f, Faces);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForDialogue(122);
        yield return Curtain();
    }

    /// <summary>The first VIP arrives with more luggage than words.</summary>
    IEnumerator Scene1804()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        Town.camera.world_ui.Active = false;
        skip = () => Town.camera.world_ui.Active = true;
        var guest = Cast.GuestVip;
        SetNpcPositionAndRotation(Cast.Mari, 76.5f, 0, 19, 130, "idle_cut");
        SetNpcPositionAndRotation(guest, 82, 0, 18.07f, 270, "idle");
        SetCameraPositionAndZoom(77, 18.7f, Faces);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForMoveNpc(guest, 77.26f, 17.82f, speed: 2, "carrier");
        CrossFadeNpcMotion(guest, "change");
        yield return WaitForSecond(2 / 3f);
        CrossFadeNpcMotion(guest, "idle");
        yield return WaitForDialogue(121);
        yield return Curtain();
    }

    /// <summary>Raymond presents himself, as briefly as dignity allows.</summary>
    IEnumerator Scene1901()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        SetNpcPositionAndRotation(Cast.Raymond, 82.827f, 0, 26.636f, 150, "idle_cut");
        SetNpcPositionAndRotation(Cast.Mari, 83.776f, 0, 25.558f, 330, "idle");
        SetCameraPositionAndZoom(83.4f, 26, Faces);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForDialogue(124);
        yield return Curtain();
    }

    /// <summary>Both towns on the steps of the gate. Only the one who took their picture is missing, and Gerold has a pencil.</summary>
    IEnumerator Scene2001()
    {
        const float MiddleX = 6.5f, Apart = .6f, Terrace = 114.55f, Steps = 113.5f, OnTread = .13f, ChairX = 7.1f, ChairZ = 110.5f;
        yield return WaitForTown();
        yield return BeginCutScene();
        PlaySceneMusic();
        // Some never unwrapped it after their first flight.
        if (Town.FindBuilding(BuildingIds.IslandGate)?.goWork is BuildingWorkComplete wrapped) wrapped.CompletedWork();
        Stand(Terrace, 0, Cast.Cyndi, Cast.Raymond, Cast.Mari, Cast.Aria, Cast.Mao);
        Stand(Steps, OnTread, Cast.Ted, Cast.Popo, Cast.Lina, Cast.Gerold, Cast.Guest3);
        // From further away nobody has a face.
        SetCameraPositionAndZoom(MiddleX, (Terrace + Steps) / 2, Close);
        skip = () => SetCameraPositionAndZoom(MiddleX, Steps, Usual);
        yield return Reveal();
        yield return WaitForDialogue(125);
        BlockActive(true);
        MoveCamera(ChairX, ChairZ, 1.5f);
        ZoomCamera(Faces, 1.5f);
        yield return WaitForSecond(1.5f);
        yield return WaitForDialogue(126);
        yield return Curtain();

        static void Stand(float z, float height, params SceneObject[] people)
        {
            foreach (var (place, one) in people.Index())
                SetNpcPositionAndRotation(one, MiddleX + (place - people.Length / 2) * Apart, height, z, 205, "idle_cut");
        }
    }
}
