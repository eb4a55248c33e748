using System.Numerics;
using Engine;

/// <summary>The foam behind a boat: there while it sails ahead, fainter when it is slow, and gone once it lies still.</summary>
public class Wake : Component
{
    const float FullSpeed = .8f, SecondsToSettle = 1.5f;
    const int Steps = 10;

    /// <summary>Of the boat, at the water line.</summary>
    public float width = .5f;
    /// <summary>How far behind the middle of the boat its stern is.</summary>
    public float stern = .6f;

    FlatMesh _foam = null!;
    Vector3 _before;
    float _strength;

    protected override void Awake()
    {
        _foam = Object.Add(new FlatMesh { Lit = true, Enabled = false });
        Wave(1);
        Wave(-1);
        Band(width * 3, along => (0, width * (.46f - .1f * along), .7f * (1 - along)));
    }

    protected override void OnEnable() => (_before, _strength) = (Object.WorldPosition, 0);

    protected override void Update()
    {
        if (Time.Delta == 0) return;
        float speed = Vector3.Dot(Object.WorldPosition - _before, Object.Forward) / Time.Delta;
        _before = Object.WorldPosition;
        float wanted = Math.Clamp(speed / FullSpeed, 0, 1);
        _strength += (wanted - _strength) * MathF.Min(1, Time.Delta / SecondsToSettle);
        _foam.Enabled = _strength > .02f;
        _foam.Color = Color.White with { A = _strength };
    }

    // It leaves a corner of the stern, bends outwards, and grows broad and faint.
    void Wave(int side) => Band(width * 4,
        along => (side * width * (.44f + .95f * MathF.Pow(along, .8f)), width * (.11f + .2f * along), 1 - along));

    /// <summary>Foam from the stern backwards. It has no edges: it fades to both sides.</summary>
    /// <param name="shape">Its middle, half its breadth and how white it is, at 0 to 1 of its length.</param>
    void Band(float length, Func<float, (float Middle, float Breadth, float White)> shape)
    {
        for (int step = 0; step < Steps; step++)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                _foam.Fade(At(step, 0), At(step + 1, 0), At(step + 1, side), At(step, side));

        (Vector3, Color) At(int step, int side)
        {
            float along = step / (float)Steps;
            var (middle, breadth, white) = shape(along);
            return (new(middle + side * breadth, 0, width * .3f - stern - along * length), Color.White with { A = side == 0 ? white : 0 });
        }
    }
}
