using System.Collections;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Brings guests whenever the town has room for more. Without a model they simply appear.</summary>
public class BuildingWorkResortShip : Component
{
    const float SecondsBetweenGuests = 4, OutOfSight = .95f;

    public PATH path = new();
    public MODEL model = new();

    int max_player_rank;
    /// <summary>The town rank that is in force.</summary>
    DecoScoreData? data;

    [Record]
    public class PATH
    {
        public SceneObject @object = null!;
        public Animator animator = null!;
    }

    [Record]
    public class MODEL
    {
        public SceneObject? @object;
        public Animator? animator;
        public AudioSource? source;

        public void Show() => SetShown(true);
        public void Hide() => SetShown(false);
        public void Move() => SetMoving(true);
        public void Idle() => SetMoving(false);

        public void PlaySound()
        {
            if (source == null || !Option.Instance.sound_effect) return;
            FollowVolume();
            source.Play();
        }

        /// <summary>The engine is as loud as the effects, also when the player sets them while it runs.</summary>
        public void FollowVolume() => source!.Volume = SoundManager2.Instance.Volume;

        public void StopSound()
        {
            if (source != null) source.Stop();
        }

        void SetShown(bool shown)
        {
            if (@object != null) @object.Active = shown;
        }

        void SetMoving(bool moving)
        {
            if (animator != null) animator.SetBool("move", moving);
        }
    }

    static USER.Guest Record => UserHelper.GetGuest(User.current);
    static UIPopupRoot Popups => UIPopupRoot.Instance;

    protected override void Awake() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.AD_SOUND_OFF).Subscribe(_ => model.StopSound()).AddTo(this);

    protected override void Start() => StartRoutine(Ferry());

    protected override void Update()
    {
        if (!SceneTown.done || model.source == null || !model.source.Playing) return;
        model.source.MaxDistance = SceneTown.Instance.camera.ZoomAbsolute;
        model.FollowVolume();
    }

    public bool CheckGuestEnter()
    {
        if (SceneTown.Instance.EditMode) return false;
        int rank = UserHelper.GetTownRank(User.current);
        if (data == null || data.rank < max_player_rank && data.rank != rank) data = RowOf(rank);
        return Record.Count() < GuestHelper.Limited(data?.guest ?? 0);
    }

    static DecoScoreData? RowOf(int rank) => GameDatabase.Instance.deco_scores.FindLast(row => row.rank <= rank);

    IEnumerator Ferry()
    {
        while (!SceneTown.done) yield return null;
        model.Hide();
        if (SceneTown.map_id > 0 && !Record.enter) Archive.Instance.GuestEnter(true);
        while (!Record.enter) yield return null;
        max_player_rank = UserHelper.GetTownRankMax();
        while (true)
        {
            while (!SceneTown.done || Popups.IsOpen() || !CheckGuestEnter()) yield return null;
            if (model.@object != null) yield return SailIn();
            while (SceneTown.done && CheckGuestEnter())
            {
                Land();
                yield return SecondsBetweenGuests;
            }
            if (model.@object != null) yield return SailOut();
            yield return null;
        }
    }

    void Land()
    {
        var arriving = NPCFSMStateFactory.Create(NPCFSMStateType.ENTER);
        var guest = SceneTown.Instance.guest.Enter(Object.WorldPosition, arriving, GuestHelper.ChooseKind().id);
        GuestEvent.onEnterTown.OnNext(guest.Get<NPCGuest>()!);
    }

    IEnumerator SailIn()
    {
        // The story may have brought it already.
        if (!IsIn("Ship_Enter") && !IsIn("Ship_idle"))
        {
            model.Show();
            CastOff("Enter");
        }
        while (!IsIn("Ship_idle")) yield return null;
        SoundManager2.Instance.Play("bell_2");
        model.Idle();
        model.StopSound();
    }

    IEnumerator SailOut()
    {
        CastOff("Exit");
        while (!IsIn("Ship_Exit")) yield return null;
        while (IsIn("Ship_Exit") && path.animator.State.NormalizedTime < OutOfSight) yield return null;
        model.Hide();
        model.StopSound();
    }

    void CastOff(string trigger)
    {
        path.animator.SetTrigger(trigger);
        model.Move();
        if (!SoundManager2.Instance.isStop) model.PlaySound();
    }

    bool IsIn(string state) => path.animator.State.Is(state);
}
