using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Giant keys on the ground. The guest's motion steps on them; one under a foot lights and sounds.</summary>
public class ServiceSlotPiano : ServiceSlotScripted
{
    static readonly string[] FootBones = ["Bip001 L Foot", "Bip001 R Foot"];

    public string clip = "";
    public PIANO_KEYS piano_keys = new();
    /// <summary>How far below a foot a key still counts as pressed.</summary>
    public float foot_ray_distance = .7f;

    readonly List<SceneObject?> foots = [];

    /// <summary>For each key its lit and its unlit look, the box on its top, and its note.</summary>
    [Record]
    public class PIANO_KEYS
    {
        public SceneObject[] on = [], off = [];
        public Collider[] colliders = [];
        public Sound[] notes = [];
    }

    public override void SetNpcAniamtion() => Motion.Play(clip);

    protected override void Start()
    {
        for (int key = 0; key < piano_keys.on.Length; key++) Light(key, false);
    }

    protected override void Prepare()
    {
        foots.Clear();
        foots.AddRange(FootBones.Select(guest!.model.FindDeep));
    }

    protected override void Leave() => foots.Clear();

    protected override void LateUpdate()
    {
        if (sequence != null && Runs) UpdatePianoKey();
        base.LateUpdate();
    }

    void UpdatePianoKey()
    {
        for (int key = 0; key < piano_keys.colliders.Length; key++)
        {
            bool pressed = IsUnderFoot(piano_keys.colliders[key]);
            if (pressed && !piano_keys.on[key].Active) AttractionSound.Play(piano_keys.notes.Get(key), Object);
            Light(key, pressed);
        }
    }

    bool IsUnderFoot(Collider key)
    {
        foreach (var foot in foots)
            if (foot != null && key.Cast(new(foot.WorldPosition, -Vector3.UnitY), out _, foot_ray_distance))
                return true;
        return false;
    }

    void Light(int key, bool lit)
    {
        piano_keys.on[key].Active = lit;
        piano_keys.off[key].Active = !lit;
    }
}
