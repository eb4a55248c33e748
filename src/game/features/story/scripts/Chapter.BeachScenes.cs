using System.Collections;
using Engine;
using static TOWN.StoryView;

namespace TOWN;

// The cut scenes of Ted, the beach guard.
public partial class Chapter
{
    const string Tube = "1301_tube", Dive = "1301_ted", Splashes = "1301_fighting", Onlookers = "1301_guests";
    const int OnWatch = 1, InBed = 2;
    const float Wading = -.28f;

    static void LeaveTed(int placement) => UserHelper.GetNpc().SetIndex(SceneTownNpc.TedId, placement);

    /// <summary>He saves a guest from a shark that only wants the swim ring.</summary>
    IEnumerator Scene1301()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        skip = () =>
        {
            ClearUp();
            LeaveTed(InBed);
        };
        yield return TedSeesTheFin();
        yield return TedWrestles();
        yield return TedComesAshore();
        SitAtTedsBed();
        yield return WaitMessage(2);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForCutSceneScript(32);
        yield return Curtain(ClearUp);

        void ClearUp()
        {
            foreach (string prop in (string[])[Dive, Tube, Splashes, Onlookers, NPCTed.Bed])
                TurnOffCutSceneObject(prop);
            SetCameraPositionAndZoom(63.74f, 24.85f, Usual);
            ShowBuilding();
            WaitFadeoutForEndCutScene = false;
        }
    }

    IEnumerator TedSeesTheFin()
    {
        SetCameraPositionAndZoom(46.6f, 24, Faces);
        var ted = Cast.Ted;
        var swimmer = Cast.Guest;
        SetNpcPositionAndRotation(ted, 53, 0, 24, 270, "walk");
        SetNpcPositionAndRotation(Cast.Shark, 46.28f, 0, .59f, 0, "idle_ring");
        SetNpcPositionAndRotation(swimmer, 46.29f, -.22f, .31f, 270, "cut_scene_tube_swim");
        MoveNpc(ted, 46.29f, 24, 3);
        var tube = TurnOnCutSceneObject(Tube);
        var waist = swimmer.FindDeep("BODY")!;
        StartRoutine(nameof(LoopEvent), (Action)(() =>
        {
            tube.WorldPosition = waist.WorldPosition;
            tube.WorldRotation = waist.WorldRotation;
        }));
        StartRoutine(Reveal());
        yield return 3f;
        CrossFadeNpcMotion(ted, "left_view");
        yield return WaitForCutSceneScript(41);
        MoveCamera(46.2f, .3f, 4);
        yield return 4f;
        yield return WaitForCutSceneScript(42);
        MoveCamera(46.2f, 3.4f, 2);
        ted.Active = false;
        var dive = TurnOnCutSceneObject(Dive).Get<Timeline>()!;
        PlaySound("water_2");
        yield return dive.Duration;
        PlaySound("water_1");
        yield return WaitForFadeIn(FadeSeconds);
        StopRoutine(nameof(LoopEvent));
        TurnOffCutSceneObject(Dive);
        TurnOffCutSceneObject(Tube);
        swimmer.Active = false;
    }

    IEnumerator TedWrestles()
    {
        SetCameraPositionAndZoom(46.2f, 2.9f, Faces);
        SetNpcPositionAndRotation(Cast.Ted, 46.29f, Wading, 3.4f, 180, "swim_fighting");
        SetNpcPositionAndRotation(Cast.Shark, 46.28f, 0, 2.5f, 0, "attack");
        TurnOnCutSceneObject(Splashes);
        PlaySound("ted_1");
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForCutSceneScript(43);
        yield return WaitForFadeIn(FadeSeconds);
        TurnOffCutSceneObject(Splashes);
    }

    IEnumerator TedComesAshore()
    {
        SetCameraPositionAndZoom(44.94f, 24.6f, Close);
        MoveCamera(46, 26.6f, 3);
        var ted = Cast.Ted;
        var lina = Cast.Lina;
        var gerold = Cast.Gerold;
        SetNpcPositionAndRotation(ted, 46.29f, 0, 22.23f, 0, "walk");
        SetNpcPositionAndRotation(lina, 45.04382f, 0, 28.30038f, 158.175f, "idle_basic");
        SetNpcPositionAndRotation(gerold, 47.47608f, 0, 28.41314f, 206.5155f, "idle_cut");
        MoveNpc(ted, 46.29f, 25.88f, 3);
        TurnOnCutSceneObject(Onlookers);
        PlayCutSceneMotion(Onlookers, "cut_scene_applause");
        CrossFadeNpcMotion(lina, "applause");
        PlaySound("applause");
        yield return WaitMessage(2);
        StartRoutine(WaitForFadeOut(FadeSeconds));
        yield return 1f;
        CrossFadeNpcMotion(ted, "stand_idle");
        yield return WaitForCutSceneScript(44);
        CrossFadeNpcMotion(ted, "fall");
        yield return .5f;
        PlaySound("ted_2");
        yield return 1f;
        CrossFadeNpcMotion(lina, "surprise_basic");
        CrossFadeNpcMotion(gerold, "surprise");
        PlayCutSceneMotion(Onlookers, "cut_scene_surprise");
        yield return WaitForCutSceneScript(45);
        yield return WaitForFadeIn(FadeSeconds);
        TurnOffCutSceneObject(Onlookers);
    }

    static void SitAtTedsBed()
    {
        SetCameraPositionAndZoom(62.9f, 24.2f, Faces);
        // Past the guard tower.
        SetCameraRotation(StageAngles.X, -5, 0);
        SetNpcPositionAndRotation(Cast.Lina, 63.27f, 0, 24.97f, 197.1219f, "idle_basic");
        SetNpcPositionAndRotation(Cast.Gerold, 62.297f, 0, 24.623f, 143.3321f, "idle_cut");
        NPCTed.PutToBed(Cast.Ted);
    }

    /// <summary>He is back on watch.</summary>
    IEnumerator Scene1302()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(45, 24.6f, Faces);
        var ted = Cast.Ted;
        var lina = Cast.Lina;
        var gerold = Cast.Gerold;
        SetNpcPositionAndRotation(lina, 49.48f, 0, 32.04f, 217.188f, "idle_basic");
        SetNpcPositionAndRotation(gerold, 46.69f, 0, 34.66f, 201.0277f, "idle_cut");
        SetNpcPositionAndRotation(ted, 49.9f, 0, 24, 270, "walk");
        MoveNpc(ted, 45.67f, 24, 3);
        skip = () => ClearUp(InBed);
        StartRoutine(Reveal());
        yield return 3f;
        CrossFadeNpcMotion(ted, "stand_idle");
        Walk(lina, 45.09238f, 25.36575f, 2, "run");
        Walk(gerold, 43.68228f, 25.21238f, 2, "run");
        yield return 2f;
        CrossFadeNpcMotion(lina, "idle_basic");
        RotateNpc(lina, 189.9626f);
        CrossFadeNpcMotion(gerold, "idle_cut");
        RotateNpc(gerold, 163.2536f);
        yield return WaitForCutSceneScript(46);
        yield return Curtain(() => ClearUp(OnWatch));

        static void ClearUp(int placement)
        {
            LeaveTed(placement);
            SetCameraPositionAndZoom(54.15f, 22.35f, Usual);
            ShowBuilding();
        }
    }

    /// <summary>He is still asleep.</summary>
    IEnumerator Scene1303()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SitAtTedsBed();
        skip = () =>
        {
            ClearUp();
            LeaveTed(InBed);
        };
        yield return Reveal();
        yield return WaitForCutSceneScript(60);
        yield return Curtain(ClearUp);

        static void ClearUp()
        {
            TurnOffCutSceneObject(NPCTed.Bed);
            BackToLina();
        }
    }
}
