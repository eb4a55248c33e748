using System.Collections;
using static TOWN.StoryView;

namespace TOWN;

// The cut scenes about the resort and its guests. Each is started as "Scene" and the target of its row.
public partial class Chapter
{
    const float SunbedHeight = .2f;
    /// <summary>A turn of the view at which nothing stands before the first sunbed.</summary>
    const float PastThePalm = -12;

    static void BackToLina()
    {
        SetCameraPositionAndZoom(61.51f, 29.96f, Usual);
        ShowBuilding();
    }

    static void BackToGerold()
    {
        SetCameraPositionAndZoom(69.75f, 45.17f, Usual);
        ShowBuilding();
    }

    IEnumerator Reveal() => WaitForFadeOut(FadeSeconds, is_cutscene_skip_button_open: true);

    /// <summary>Fades, clears up as a skip would, and gives the town back.</summary>
    IEnumerator Curtain(Action? clearUp = null)
    {
        yield return WaitForFadeIn(2);
        (clearUp ?? skip)?.Invoke();
        yield return EndCutScene();
    }

    /// <summary>Gerold has found the old guest book.</summary>
    IEnumerator Scene1001()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(61, 31.2f, Faces);
        SetCameraRotation(30, 56, 0);
        var gerold = Cast.Gerold;
        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 285, "idle_basic");
        SetNpcPositionAndRotation(gerold, 59.2f, 0, 36.5f, 180, "idle_cut");
        skip = BackToGerold;
        yield return Reveal();
        yield return WaitForMoveNpc(gerold, 60, 32.2f, speed: 2);
        CrossFadeNpcMotion(gerold, "idle_cut");
        yield return WaitForCutSceneScript(49);
        yield return Curtain();
    }

    /// <summary>The first guest remembers the juice bar, unless it stands there already.</summary>
    IEnumerator Scene1002()
    {
        if (Town.FindBuildingWork<BuildingWork>(BuildingIds.JuiceBar) != null) yield break;
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(60.67f, 30.85f, Faces);
        var guest = Cast.Guest3;
        SetNpcPositionAndRotation(guest, 55.5f, 0, 34.5f, 120, "idle");
        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 288.6049f, "idle_basic");
        skip = BackToLina;
        yield return Reveal();
        yield return WaitForMoveNpc(guest, 60.374f, 31.695f, speed: 1.5f);
        CrossFadeNpcMotion(guest, "idle");
        RotateNpc(guest, 174.6166f);
        yield return WaitForCutSceneScript(50);
        // He goes round behind Lina, and the view makes room for her words.
        MoveCamera(61.7f, 31.9f, 1);
        StartRoutine(WaitForCutSceneScript(100));
        yield return WaitForMoveNpc(guest, 61.9f, 31.7f, speed: 1.5f);
        yield return WaitForMoveNpc(guest, 66.5f, 29.4f, speed: 1.5f);
        yield return Curtain();
    }

    /// <summary>A guest has had too many coconuts.</summary>
    IEnumerator Scene1003()
    {
        const string Sunbed = "1003_sunbed";
        yield return BeginCutScene();
        HideBuilding();
        SetCameraPositionAndZoom(57.5f, 26.25f, Faces);
        SetCameraRotation(30, PastThePalm, 0);
        var lina = Cast.Lina;
        var guest = Cast.Guest;
        SetNpcPositionAndRotation(lina, 61.47f, 0, 30.18f, 251.6049f, "idle_basic");
        SetNpcPositionAndRotation(guest, 57.5f, SunbedHeight, 26.25f, 180, "abdominal_pain_start");
        TurnOnCutSceneObject(Sunbed);
        skip = () =>
        {
            TurnOffCutSceneObject(Sunbed);
            BackToLina();
        };
        yield return Reveal();
        yield return WaitForSecond(4);
        CrossFadeNpcMotion(guest, "abdominal_pain_start_loop");
        yield return WaitForDialogue(101);
        MoveCamera(58.128536f, 26.162045f, 1);
        yield return WaitForMoveNpc(lina, 58.75707f, 26.07409f, speed: 3, "run");
        CrossFadeNpcMotion(lina, "idle_basic");
        Face(lina, 57.5f, 26.25f);
        yield return WaitForCutSceneScript(51);
        yield return WaitForFadeIn(FadeSeconds);

        SetCameraPositionAndZoom(59.15f, 24.6f, Faces);
        SetCameraRotation(30, -20, 0);
        SetNpcPositionAndRotation(lina, 59.63468f, 0, 23.91048f, 288.6049f, "idle_basic");
        SetNpcPositionAndRotation(guest, 58.69f, 0, 25.19f, 170, "toilet_lack");
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForCutSceneScript(52);
        yield return Curtain();
    }

    /// <summary>The first guest writes postcards.</summary>
    IEnumerator Scene1004()
    {
        const string Sunbed = "1004_sunbed";
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(58, 26.2f, Faces);
        SetCameraRotation(30, PastThePalm, 0);
        TurnOnCutSceneObject(Sunbed);
        var lina = Cast.Lina;
        SetNpcPositionAndRotation(Cast.Guest3, 57.5f, SunbedHeight, 26.25f, 180, "sunbed");
        SetNpcPositionAndRotation(lina, 61, 0, 25, 295, "idle_basic");
        skip = () =>
        {
            TurnOffCutSceneObject(Sunbed);
            BackToLina();
        };
        yield return Reveal();
        yield return WaitForMoveNpc(lina, 58.75707f, 26.07409f, speed: 2);
        Face(lina, 57.5f, 26.25f);
        CrossFadeNpcMotion(lina, "idle_basic");
        yield return WaitForCutSceneScript(48);
        yield return Curtain();
    }

    /// <summary>Two guests find nothing to take home.</summary>
    IEnumerator Scene1201()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(59.5f, 35, Close);
        var her = Cast.Guest2;
        var him = Cast.Guest3;
        SetNpcPositionAndRotation(her, 58.6f, 0, 36.78403f, 270, "idle");
        SetNpcPositionAndRotation(him, 59.6f, 0, 35.97099f, 270, "idle");
        SetNpcPositionAndRotation(Cast.Lina, 61.4f, 0, 30.22f, 270, "idle_basic");
        SetNpcPositionAndRotation(Cast.Gerold, 60.5f, 0, 32, 180, "idle_cut");
        MoveCamera(57.56f, 31.8f, 3.5f);
        Walk(her, 56.5f, 32.1f, 3.5f, "walk_left");
        Walk(him, 57.3f, 31.16f, 3.5f, "walk_right");
        skip = BackToLina;
        yield return Reveal();
        yield return WaitForSecond(2);
        CrossFadeNpcMotion(her, "idle");
        RotateNpc(her, 170);
        CrossFadeNpcMotion(him, "idle");
        RotateNpc(him, 280);
        yield return WaitForCutSceneScript(53);
        Walk(her, 52.86f, 30.89f, 3).OnFinished(() => CrossFadeNpcMotion(her, "idle"));
        Walk(him, 53.56f, 29.95f, 3).OnFinished(() => CrossFadeNpcMotion(him, "idle"));
        yield return WaitForSecond(2);
        MoveCamera(60.8f, 31, 2);
        yield return WaitForSecond(2);
        yield return WaitForCutSceneScript(54);
        yield return Curtain();
    }

    /// <summary>Gerold shows Lina where the market was.</summary>
    IEnumerator Scene1202()
    {
        yield return BeginCutScene();
        SetCameraPositionAndZoom(60.9f, 31.2f, Faces);
        HideBuilding();
        SetNpcPositionAndRotation(Cast.Gerold, 60.5f, 0, 32, 180, "idle_cut");
        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 270.6347f, "idle_basic");
        skip = BackToLina;
        yield return Reveal();
        yield return WaitForCutSceneScript(56);
        yield return WaitForFadeIn(FadeSeconds);

        SetCameraPositionAndZoom(65.5f, 64.2f, Close);
        SetNpcPositionAndRotation(Cast.Gerold, 65.1f, 0, 65.3f, 160, "idle_cut");
        SetNpcPositionAndRotation(Cast.Lina, 66.8f, 0, 64.3f, 285, "idle_basic");
        StartRoutine(WaitForFadeOut(FadeSeconds));
        StartRoutine(WaitMessage(1.5f));
        yield return WaitForCutSceneScript(57);
        MoveCamera(59, 52.5f, 1);
        ZoomCamera(-23, 1);
        ShowBuilding();
        yield return WaitForCutSceneScript(58);
        yield return Curtain();
    }

    /// <summary>The market has its first visitor from Coral Hill.</summary>
    IEnumerator Scene1203()
    {
        yield return BeginCutScene();
        SetCameraPositionAndZoom(60.9f, 31.2f, Faces);
        HideBuilding();
        var gerold = Cast.Gerold;
        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 285, "idle_basic");
        SetNpcPositionAndRotation(gerold, 60.22908f, 0, 32.2749f, 180, "idle_cut");
        skip = BackToLina;
        yield return Reveal();
        yield return WaitForCutSceneScript(59);
        yield return WaitForFadeIn(FadeSeconds);

        var mari = Cast.Mari;
        SetNpcPositionAndRotation(gerold, 58, 0, 37, 180, "idle_cut");
        SetNpcPositionAndRotation(mari, 58.9f, 0, 37, 180, "idle");
        yield return WaitMessage(2);
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForMoveNpcs([gerold, mari], [new(60, 32), new(61, 32)], speed: 2, "walk");
        CrossFadeNpcMotion(gerold, "idle_cut");
        CrossFadeNpcMotion(mari, "idle");
        yield return WaitForCutSceneScript(55);
        yield return Curtain();
    }
}
