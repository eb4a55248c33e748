using System.Numerics;
using Engine;

/// <summary>
/// The eyes and mouth of a figure. A figure is modelled with the look "idle", in its node EXPRESSION; any other look is
/// the
/// small model "expression_NAME", which takes that node's place.
/// </summary>
public abstract class Face : Component
{
    const string Modelled = "idle";

    // Blinking is only for the eye, and takes nothing from the dice of the game.
    static readonly Well512 Blinks = new(1);

    /// <summary>The figure; when not set, the first model here or below.</summary>
    public Model? faceRenderer;
    /// <summary>In the long phase between two blinks.</summary>
    [Runtime] public bool open = true;
    /// <summary>Seconds left of the phase.</summary>
    [Runtime] public float time;

    FaceLooks? _looks;

    /// <summary>The look that is on show.</summary>
    public string Look { get; private set; } = Modelled;

    protected override void Awake()
    {
        if (faceRenderer == null) faceRenderer = Object.GetBelow<Model>();
    }

    /// <summary>Counts real time, and tells whether a new phase has begun.</summary>
    protected bool NextPhase(float blink, Vector2 between)
    {
        time -= Time.RealDelta;
        if (time > 0) return false;
        open = !open;
        time = open ? float.Lerp(between.X, between.Y, Blinks.Next() / (float)uint.MaxValue) : blink;
        return true;
    }

    protected void Show(string look)
    {
        Look = look;
        if (faceRenderer == null) return;
        if (_looks == null) _looks = faceRenderer.Object.GetOrAdd<FaceLooks>();
        _looks.Show(look);
    }

    /// <summary>The looks that a figure has shown so far. Several faces may take turns with it.</summary>
    sealed class FaceLooks : Component
    {
        readonly Dictionary<string, SceneObject> _known = [];
        SceneObject? _shown;

        public void Show(string look)
        {
            if (_shown == null && !FindNode()) return;
            if (!_known.TryGetValue(look, out var wanted))
                _known[look] = wanted = Model.Make("expression_" + look, _known[Modelled].Parent).Object;
            if (wanted == _shown) return;
            _shown!.Active = false;
            wanted.Layer = Object.Layer;
            wanted.Active = true;
            _shown = wanted;
        }

        // Animals and machines have no such node, and keep the face they have.
        bool FindNode()
        {
            _shown = Object.FindDeep("EXPRESSION");
            if (_shown == null) return false;
            _known.Clear();
            _known[Modelled] = _shown;
            return true;
        }
    }
}

/// <summary>A face with four expressions, which blinks while it is idle.</summary>
public class FaceIdle : Face
{
    public enum EMOTION { IDLE, ANGRY, SMILE, CLOSE }

    const float BlinkTime = .05f;

    /// <summary>The looks, in the order of the emotions.</summary>
    static readonly string[] Looks = ["idle", "angry", "smile", "close"];

    /// <summary>The shortest and the longest time between two blinks.</summary>
    public Vector2 range = new(.5f, 1.2f);
    public EMOTION @default;

    EMOTION emotion;

    [Runtime] public EMOTION Emotion { get => emotion; set => SetEmotion(value); }

    // A state that was played at once has given it a look already.
    protected override void Start() => SetEmotion(emotion == EMOTION.IDLE ? @default : emotion);

    protected override void Update()
    {
        if (NextPhase(BlinkTime, range) && emotion == EMOTION.IDLE)
            Show(Looks[(int)(open ? EMOTION.IDLE : EMOTION.CLOSE)]);
    }

    public void SetEmotion(EMOTION emotion)
    {
        if (faceRenderer == null || !Enum.IsDefined(emotion)) return;
        this.emotion = emotion;
        Show(Looks[(int)emotion]);
    }

    /// <summary>For the events of clips; an unknown word does nothing.</summary>
    public void SetEmotionString(string text) => SetEmotion((EMOTION)Array.IndexOf(Looks, text));
}

/// <summary>A face whose expressions are each a round of looks, shown for a short and a long phase in turn.</summary>
public class FaceEmotion : Face
{
    public enum EMOITION { IDLE, SMILE_1, SMILE_2, EXCITE, QUESTION, SUPRISE, SLEEP, EAT, WRONG }

    [Record]
    public class FACE
    {
        public EMOITION emotion;
        /// <summary>Its looks.</summary>
        public string[] texture = [];
        public float open_time = .05f;
        public Vector2 range = new(.5f, 1.2f);
    }

    public FACE[] face = [];
    public EMOITION emotion;
    public Color skin_color = Color.White;

    /// <summary>What has brought the present emotion on.</summary>
    [Runtime] public object? Cause;

    FACE? current;
    int index;

    protected override void OnEnable() => Apply(emotion);
    protected override void Start() => Apply(emotion);

    /// <summary>An emotion that this face does not have stops it as it is.</summary>
    public void Apply(EMOITION emotion)
    {
        current = Array.Find(face, one => one.emotion == emotion);
        if (current == null) return;
        this.emotion = emotion;
        open = true;
        time = 0;
        index = 0;
        Show(current.texture[index]);
    }

    protected override void Update()
    {
        if (current == null || !NextPhase(current.open_time, current.range)) return;
        Show(current.texture[index]);
        index = (index + 1) % current.texture.Length;
    }

    /// <summary>Tints the figure as a whole: skin and clothes are one model.</summary>
    public void SetSkinColor(Color color)
    {
        if (faceRenderer != null) faceRenderer.Tint = color;
    }

    /// <summary>The colour that the figure came with, whatever was set since.</summary>
    public Color GetSkinColor() => skin_color;
}
