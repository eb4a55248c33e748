using System.Collections;
using Engine;

namespace TOWN;

/// <summary>
/// Celebrates a new town rank: the emblem, then what the rank brings, then the lobby's new look. It does not answer
/// "OnClose", so that the second popup can open over it.
/// </summary>
public class UIPopupResortStyleUp : UIPopupBase
{
    const float EmblemSeconds = 4, GlideSeconds = .25f, LobbySeconds = 2;

    public SceneObject root = null!;
    public Animator? anim;
    public bool lobby_upgrade = true;

    [Runtime] public int rank;

    public void Open(int rank)
    {
        this.rank = rank;
        root.Active = true;
        StopRoutines();
        StartRoutine(_Play());
        Begin();
        BGMManager.Instance.SpecialBGMVolumeDown();
    }

    IEnumerator _Play()
    {
        var ladder = GameDatabase.Instance.deco_scores;
        var prev = ladder.At(rank - 1);
        var next = ladder.At(prev.rank + 1);
        FillData(prev, next);
        AnimPlay();
        yield return EmblemSeconds;
        yield return _Reward(prev, next);
        yield return _LobbyUpdate();
        Close();
    }

    public void FillData(DecoScoreData prev, DecoScoreData next) => Widgets
        .SetEmblem("img_current_back", prev).SetText("txt_current", prev.name)
        .SetEmblem("img_next_back", next).SetText("txt_next", next.name);

    public void AnimPlay()
    {
        if (anim != null) anim.Play("town_next_styleup", 0);
    }

    public bool UpdateInfoCheck(DecoScoreData prev, DecoScoreData next) => prev.guest != next.guest;

    static IEnumerator _Reward(DecoScoreData prev, DecoScoreData next)
    {
        var brings = UIPopupRoot.Instance.Open("town_resort_style_reward", prev, next)!;
        while (brings.Active) yield return null;
    }

    IEnumerator _LobbyUpdate()
    {
        root.Active = false;
        var town = SceneTown.Instance;
        if (town == null || town.FindBuildingWorkResort() is not { resource_change: true } lobby) yield break;
        town.camera.MoveTo2(lobby.Object.WorldPosition, GlideSeconds);
        while (town.camera.tween_moving) yield return null;
        PutUpLobby();
        SoundManager2.Instance.Play("upgrade_2");
        yield return LobbySeconds;
    }

    static void PutUpLobby()
    {
        if (SceneTown.Instance == null || SceneTown.Instance.FindBuildingWorkResort() is not { resource_change: true } lobby) return;
        lobby.resource_change = false;
        lobby.UpdateMesh(lobby.resource, true);
    }

    public void Onclose() => Close();

    public void Close()
    {
        // Who has seen enough gets the new look all the same.
        PutUpLobby();
        BGMManager.Instance.SpecialBGMVolumeUp();
        if (lobby_upgrade) GameEvent.Publish(GameEvent.BEHAVIOUR.TOWNRANK_POPUP_CLOSE, count: 1);
        End(false);
    }
}
