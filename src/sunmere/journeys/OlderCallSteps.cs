using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Calls of services and screens that no button makes.</summary>
static class OlderCallSteps
{
    static GameSparksContents Services => GameSparksContents.Instance;

    /// <summary>The back end believes it at the next start.</summary>
    [Step("pretend _ days away")]
    static void PretendAbsence(int days) => Services.save.OnReturnTimeUpdate(-days);

    [Step("pretend a return")]
    static void PretendReturn() => Services.save.OnReturnInfotestUpdate(false);

    [Step("expect a return at level _")]
    static void ExpectReturn(int level) => Journey.Until(
        () => USER.User.me.achievement.return_rank == level, () => $"it is noted at level {USER.User.me.achievement.return_rank}");

    /// <summary>A building that stands comes there only by code.</summary>
    [Step("lift _ on the page for new buildings")]
    static void Lift(int id)
    {
        SceneTown.objectSelected.Value = SceneTown.Instance.FindBuilding(id);
        UIPageManager.Instance.Open("store");
    }

    [Step("store what is in the hand")]
    static void Store() => ((UIPageStore)UIPageManager.Instance.current_page!).OnStorage();

    [Step("expect the pass to know _")]
    static void ExpectPassFriend(string name)
    {
        FacebookManager.Instance.LoadLikes();
        FacebookManager.Instance.LoadFriends();
        Journey.Until(() => FacebookManager.Instance.GetFriends().Any(friend => friend.name == name), "it does not");
    }

    [Step("let the center give back _")]
    static void GiveBack(int id) => Services.work_center.RemoveWork(Services.work_center.List.Find(entry => entry.id == id)!.index, null);

    [Step("let the older boat come back in _")]
    static void SendBoat(TimeSpan time)
    {
        var clock = UIPageManager.Instance.current_page!.Object.GetBelow<UIWidgetAutoFishRemainTime>(inactive: true)!;
        clock.Object.Active = true;
        clock.SetTime(TimeControl.Now + time.Ticks);
    }

    /// <summary>A background for popups: a picture of the town as it stands now.</summary>
    [Step("cover the screen with the blurred town")]
    static void BlurTown()
    {
        var cover = new SceneObject("blurred_town", UIPosition.Instance.pivot) { Position = new(UITools.Half, 0) };
        cover.Add(new Picture { Size = UITools.Half * 2 });
        cover.Add<UIWidgetBackgroundBlur>();
    }

    [Step("turn over the card with _")]
    static void TurnOver(Token what) =>
        World.FindAny<UIPopupEventItems>()!.GoBoardReverse(Sight.Find(what).First().Object, isGo: true);

    [Step("list the workshops as they come in the game")]
    static void SortWorkshops() => World.FindAny<UIPopupBuildingUpgrade>()!.factory.DataSort();

    [Step("show page _ of the missions")]
    static void ShowMissions(int page) => UIPopupRoot.Activate<UIPopupMissionList>("town_mission_list")!.ShortcutsTab(page);

    /// <summary>The host's notices that are pictures.</summary>
    [Step("turn the notice board to its pictures")]
    static void ShowPictureNotices() => World.FindAny<UIPopupNotice>()!.OpenServerPage();
}
