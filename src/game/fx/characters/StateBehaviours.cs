using Engine;

/// <summary>Draws which idle comes next, into a parameter that the ways out of its state ask.</summary>
public class AnimatorIdle : StateBehaviour
{
    /// <summary>Written "index:rate".</summary>
    public readonly record struct RATE(int index, int rate)
    {
        public static RATE Parse(string text) => text.Split(':') is [var index, var rate]
            ? new(int.Parse(index), int.Parse(rate))
            : throw new FormatException($"'{text}' is not index:rate");
    }

    public RATE[] rates = [];
    public string parameter_name = "idle_index";

    Chances<RATE>? chance;

    protected override void OnEnter(Animator animator)
    {
        if (chance == null)
        {
            chance = new();
            foreach (var idle in rates) chance.Push(idle.rate, idle);
        }
        animator.SetInteger(parameter_name, chance.Get().index);
    }
}

/// <summary>Gives a state its expression.</summary>
public class AnimatorNPCEmotion : StateBehaviour
{
    public FaceIdle.EMOTION emotion;

    FaceIdle? face;
    bool initialize;

    protected override void OnEnter(Animator animator)
    {
        if (!initialize) face = animator.Object.GetBelow<FaceIdle>();
        initialize = true;
        if (face != null) face.Emotion = emotion;
    }
}

/// <summary>Gives a state one of the livelier expressions, in place of the usual face, for as long as it lasts.</summary>
public class AnimatorNPCFeeling : StateBehaviour
{
    public FaceEmotion.EMOITION emotion;

    protected override void OnEnter(Animator animator)
    {
        if (animator.Object.Get<FaceEmotion>() is not { } face) return;
        face.Cause = this;
        face.emotion = emotion;
        face.Enabled = false;
        face.Enabled = true;
        Usual(animator, false);
    }

    // During a fade the next state has begun already, and may have a feeling of its own.
    protected override void OnExit(Animator animator)
    {
        if (animator.Object.Get<FaceEmotion>() is not { } face || face.Cause != this) return;
        face.Enabled = false;
        Usual(animator, true);
    }

    static void Usual(Animator animator, bool on)
    {
        if (animator.Object.Get<FaceIdle>() is not { } usual) return;
        usual.Enabled = on;
        if (on) usual.SetEmotion(usual.Emotion);
    }
}

/// <summary>Holds up a welcome sign, turned a little towards the camera, for as long as its state lasts.</summary>
public class NPCRinaWelcome : StateBehaviour
{
    public SceneObject? item;
    public float rotate = 10;

    SceneObject? clone;

    protected override void OnEnter(Animator animator)
    {
        DropSign();
        if (item != null)
        {
            clone = item.Copy(animator.Object.FindDeep("Item_01"), active: true);
            clone.ResetLocal();
        }
        animator.Object.Angles = new(0, rotate, 0);
    }

    protected override void OnExit(Animator animator)
    {
        DropSign();
        animator.Object.Angles = default;
    }

    void DropSign()
    {
        if (clone != null) clone.Destroy();
    }
}
