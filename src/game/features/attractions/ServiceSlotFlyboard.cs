using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The guest rises on two jets of water, hovers, and shows one trick after another.</summary>
public class ServiceSlotFlyboard : ServiceSlotScripted
{
    const string Hovering = "Waterflyboard_0";
    /// <summary>How far before or behind its spot a guest may hover.</summary>
    const float Scatter = 2;
    const float ShortestPause = 1, LongestPause = 3, Moment = .1f;

    static readonly int animator_intro = Animator.Hash("Waterflyboard_Intro");
    static readonly int[] animator_motion =
        [.. Enumerable.Range(1, 4).Select(trick => Animator.Hash($"Waterflyboard_{trick}"))];

    public Sound? sound;

    /// <summary>Its spot.</summary>
    Vector3 position;

    public override void Init(BuildingWorkServiceBase work)
    {
        base.Init(work);
        position = _transform.Position;
    }

    public override void SetNpcAniamtion() => Motion.Play(animator_intro);

    protected override void Prepare() => _transform.Position = position + Vector3.UnitZ * Dice.Range(-Scatter, Scatter);

    protected override Do[] Script() =>
    [
        Change(),
        Do.Call(BeginPlay),
        Do.Call(UpdateNpcTransform),
        Do.Wait(Moment),
        Do.While(IsPlayTime,
            Do.UntilState(Motion, Hovering),
            Do.Wait(Dice.Range(ShortestPause, LongestPause)),
            Do.Call(ShowTrick),
            Do.Wait(Moment)),
    ];

    // In every frame, and not only between tricks: the building may be carried away meanwhile.
    protected override void LateUpdate()
    {
        base.LateUpdate();
        if (play) UpdateNpcTransform();
    }

    void ShowTrick()
    {
        Motion.Play(CommonUtility.RandomSelect(animator_motion));
        AttractionSound.Play(sound, _transform);
    }
}
