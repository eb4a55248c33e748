using System.Collections;
using Engine;
using static TOWN.StoryView;

namespace TOWN;

// The cut scenes of those who come to stay: Aria on her terrace, and Popo with his boat.
public partial class Chapter
{
    const int AriaId = 20801;
    /// <summary>Beside the jetty, where Popo moors.</summary>
    const float MooringX = 93.23f, MooringZ = 37.31f;

    static void BackToJetty() => SetCameraPositionAndZoom(MooringX, MooringZ, Usual);

    /// <summary>Aria finds the terrace, and then Lina.</summary>
    IEnumerator Scene1401()
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        SetCameraPositionAndZoom(79.6f, 56.6f, Faces);
        skip = () =>
        {
            UserHelper.GetNpc().SetIndex(AriaId, 1);
            ShowBuilding();
        };
        yield return Reveal();
        var aria = Cast.Aria;
        SetNpcPositionAndRotation(aria, 81.2f, 0, 57.4f, 230, "appearance");
        PlaySound("aria_1");
        yield return WaitForSecond(2);
        BlockActive(true);
        yield return WaitForMoveNpc(aria, 79.5f, 56.4f, speed: 2);
        CrossFadeNpcMotion(aria, "idle");
        yield return WaitForDialogue(102);
        BlockActive(true);
        yield return WaitForFadeIn(FadeSeconds);

        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 285, "idle_basic");
        SetNpcPositionAndRotation(aria, 61.167f, 0, 37.4f, 200, "idle");
        SetCameraPositionAndZoom(60.809f, 30.537f, Faces);
        StartRoutine(WaitForFadeOut(FadeSeconds));
        yield return WaitForMoveNpc(aria, 60.67f, 31.5f, speed: 2);
        CrossFadeNpcMotion(aria, "idle");
        Face(aria, 61.47f, 30.18f);
        yield return WaitForDialogue(103);
        BlockActive(true);
        yield return Curtain();
    }

    /// <summary>She and Lina look at what the garden needs.</summary>
    IEnumerator Scene1402() => TalkOnTheTerrace(104);

    /// <summary>The garden is ready for its first song.</summary>
    IEnumerator Scene1403() => TalkOnTheTerrace(105);

    IEnumerator TalkOnTheTerrace(int dialogue)
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        skip = ShowBuilding;
        SetCameraPositionAndZoom(79.6f, 56.6f, Faces);
        SetNpcPositionAndRotation(Cast.Aria, 79.2f, 0, 57.1f, 140, "idle");
        SetNpcPositionAndRotation(Cast.Lina, 80, 0, 56.1f, 320, "idle_basic");
        yield return Reveal();
        yield return WaitForDialogue(dialogue);
        BlockActive(true);
        yield return Curtain();
    }

    /// <summary>A small boat brings a man who measures everything in fish.</summary>
    IEnumerator Scene1501()
    {
        const string Boat = "1501_boat";
        yield return BeginCutScene();
        PlaySceneMusic();
        SetCameraPositionAndZoom(101.51f, 48.39f, Close);
        var boat = TurnOnCutSceneObject(Boat);
        var wake = boat.FindDeep("ship_effect")!;
        var seat = boat.FindDeep("dm_guest_0")!;
        wake.Active = true;
        boat.KillTweens();
        boat.WorldPosition = new(120, 0, 34);
        var popo = Cast.Popo;
        StartRoutine(nameof(LoopEvent), (Action)(() =>
        {
            popo.WorldPosition = seat.WorldPosition;
            popo.WorldRotation = seat.WorldRotation;
        }));
        SetNpcPositionAndRotation(Cast.Gerold, 100.6f, 0, 47.2f, 100, "idle");
        skip = () =>
        {
            wake.Active = false;
            TurnOffCutSceneObject(Boat);
            BackToJetty();
        };
        yield return Reveal();
        yield return WaitForDialogue(111);
        boat.MoveTo(new(103.21f, 0, 48.4f), 2);
        yield return 2.1f;
        wake.Active = false;
        yield return WaitForDialogue(112);
        yield return WaitForFadeIn(FadeSeconds);
        StopRoutine(nameof(LoopEvent));
        TurnOffCutSceneObject(Boat);
        PopoAshore();
        yield return WaitForFadeOut(FadeSeconds);
        yield return WaitForDialogue(113);
        yield return Curtain();
    }

    static void PopoAshore()
    {
        SetCameraPositionAndZoom(97.95f, 48.47f, Faces);
        SetNpcPositionAndRotation(Cast.Gerold, 97.2f, 0, 48.2f, 120, "idle");
        SetNpcPositionAndRotation(Cast.Popo, 98.45f, 0, 47.55f, 300, "idle");
    }

    /// <summary>He pays for his mooring with what the sea gave him.</summary>
    IEnumerator Scene1502()
    {
        var gift = TownGlobalSetting.Instance.game_reward.popo;
        yield return BeginCutScene();
        PlaySceneMusic();
        PopoAshore();
        PromiseGift(gift);
        skip = BackToJetty;
        yield return Reveal();
        yield return WaitForDialogue(114);
        yield return WaitForGift(gift, title: "373 A gift from Popo");
        CrossFadeNpcMotion(Cast.Popo, "idle");
        yield return WaitForDialogue(117);
        yield return Curtain();
    }

    /// <summary>The fish of legend shows its back.</summary>
    IEnumerator Scene1503()
    {
        const string Fish = "1503_fish_of_legend";
        yield return BeginCutScene();
        PlaySceneMusic();
        var fish = TurnOnCutSceneObject(Fish);
        SetCameraPositionAndZoom(101.5f, 47.4f, Faces);
        PlayCutSceneMotion(Fish, "idle");
        SetNpcPositionAndRotation(Cast.Gerold, 100.9f, 0, 47.3f, 120, "idle");
        SetNpcPositionAndRotation(Cast.Popo, 102.6f, 0, 47.5f, 150, "idle");
        skip = () =>
        {
            fish.Active = false;
            BackToJetty();
        };
        yield return Reveal();
        yield return WaitForDialogue(115);
        BlockActive(true);
        MoveCamera(114.85f, 21.17f, 1);
        yield return 2f;
        PlayCutSceneMotion(Fish, "move");
        yield return 3f;
        yield return WaitForDialogue(116);
        BlockActive(true);
        yield return Curtain();
    }

    /// <summary>Lina has read the harbour master's letter.</summary>
    IEnumerator Scene1601() => LinaAlone(118, skippable: true);

    /// <summary>Somebody has lit a lamp on Coral Hill.</summary>
    IEnumerator Scene1701() => LinaAlone(119, skippable: false);

    IEnumerator LinaAlone(int dialogue, bool skippable)
    {
        yield return BeginCutScene();
        PlaySceneMusic();
        HideBuilding();
        skip = BackToLina;
        SetCameraPositionAndZoom(61.69f, 30.22f, Faces);
        SetNpcPositionAndRotation(Cast.Lina, 61.47f, 0, 30.18f, 245, "idle_basic");
        yield return WaitForFadeOut(FadeSeconds, skippable);
        yield return WaitForDialogue(dialogue);
        yield return Curtain();
    }
}
