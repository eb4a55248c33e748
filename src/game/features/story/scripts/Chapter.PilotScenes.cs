using System.Collections;
using Engine;
using static TOWN.StoryView;

namespace TOWN;

// The cut scenes in which Cyndi comes down on Sunmere, and stays.
public partial class Chapter
{
    /// <summary>Her engine gives up over the island.</summary>
    IEnumerator Scene1101()
    {
        const string Flight = "1101_trouble";
        const float SputterSeconds = 1.904f;
        yield return BeginCutScene();
        Town.camera.world_ui.Active = false;
        var flight = TurnOnCutSceneObject(Flight);
        var plane = flight.FindDeep("fbx_Airplane")!.Get<Animator>()!;
        var pilot = flight.FindDeep("fbx_Cyndi")!.Get<Animator>()!;
        plane.Play("airplane_scene_move");
        pilot.Play("idle_sit");
        skip = () =>
        {
            TurnOffCutSceneObject(Flight);
            BackToGerold();
            WaitFadeoutForEndCutScene = false;
            Town.camera.world_ui.Active = true;
        };
        yield return Reveal();
        yield return .5f;
        PlaySound("cyndi_1");
        yield return 1f;
        loop_delay = SputterSeconds;
        StartRoutine(nameof(LoopDelayEvent), (Action)(() => PlaySound("cyndi_2")));
        yield return WaitForCutSceneScript(33);
        plane.Play("airplane_scene_move_1");
        pilot.Play("danger");
        yield return 1f;
        yield return WaitForCutSceneScript(35);
        StopRoutine(nameof(LoopDelayEvent));
        plane.Play("airplane_scene_move_2");
        PlaySound("cyndi_3");
        yield return 3f;
        yield return WaitForFadeIn(FadeSeconds);
        TurnOffCutSceneObject(Flight);
        HideBuilding();
        yield return WaitMessage(2);
        yield return GeroldFindsCyndi();
        yield return Curtain();
    }

    IEnumerator GeroldFindsCyndi()
    {
        SetCameraPositionAndZoom(70.7f, 42, Faces);
        var gerold = Cast.Gerold;
        var cyndi = Cast.Cyndi;
        SetNpcPositionAndRotation(gerold, 70.13f, 0, 47.12f, 176.3823f, "walk");
        MoveNpc(gerold, 70.26f, 45.1f, 3);
        SetNpcPositionAndRotation(cyndi, 71.17f, 0, 41.689f, 230, "stun");
        StartRoutine(WaitForFadeOut(FadeSeconds));
        yield return 3f;
        yield return WaitForCutSceneScript(25);
        MoveNpc(gerold, 71.096f, 42.502f, 1, "run");
        yield return 1f;
        yield return WaitForCutSceneScript(26);
        yield return WaitForFadeIn(FadeSeconds);

        SetNpcPositionAndRotation(gerold, 70.31443f, 0, 42.57376f, 176.3823f, "idle_cut");
        SetNpcPositionAndRotation(cyndi, 70.95f, 0, 41.3f, -84.78f, "idle");
        yield return WaitMessage(2);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForCutSceneScript(27);
    }

    /// <summary>She gives away what her plane had on board.</summary>
    IEnumerator Scene1102()
    {
        var gift = TownGlobalSetting.Instance.game_reward.cyndi;
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(70.7f, 42, Faces);
        SetNpcPositionAndRotation(Cast.Gerold, 70.42f, 0, 42.6f, 176.3823f, "idle_cut");
        SetNpcPositionAndRotation(Cast.Cyndi, 70.95f, 0, 41.3f, -84.78f, "idle");
        PromiseGift(gift);
        skip = BackToGerold;
        yield return Reveal();
        yield return WaitForCutSceneScript(28);
        yield return WaitForPopupClose(SceneTownDialogue.Popup);
        yield return WaitForGift(gift, title: "372 A gift from Cyndi");
        yield return WaitForCutSceneScript(29);
        yield return Curtain();
    }

    /// <summary>The runway is open again.</summary>
    IEnumerator Scene1103()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        SetCameraPositionAndZoom(90.8f, 13, Faces);
        SetCameraRotation(30, 5, 0);
        SetNpcPositionAndRotation(Cast.Gerold, 90.2f, 0, 13.6f, 175.0944f, "applause");
        SetNpcPositionAndRotation(Cast.Cyndi, 91.5f, 0, 12.5f, 295.5094f, "applause");
        skip = () => SetCameraPositionAndZoom(85.04f, 16.98f, Usual);
        yield return Reveal();
        yield return WaitForCutSceneScript(30);
        yield return Curtain();
    }
}
