using System.Globalization;
using Engine;

/// <summary>Whole numbers from min to max, both included.</summary>
[Record]
public class Range
{
    public int min, max = 1;

    public Range() { }
    public Range(string text) => Deserialize(text);

    /// <summary>From "3,8"; a text without a comma means 0 to 1.</summary>
    public void Deserialize(string text) =>
        (min, max) = text.Split(',') is [var first, var second, ..] ? (StringUtility.Integer(first), StringUtility.Integer(second)) : (0, 1);

    public bool Bound(int value) => min <= value && value <= max;

    /// <summary>A random number of the range, max excluded.</summary>
    public int GetShuffle() => Dice.Range(min, max);
}

/// <summary>Numbers from min to max, both included.</summary>
[Record]
public class RangeSingle
{
    public float min, max;

    public RangeSingle() => max = 1;
    public RangeSingle(float min, float max) => (this.min, this.max) = (min, max);
    public RangeSingle(string text) => Deserialize(text);

    /// <summary>From "0.5,2"; a text of any other shape changes nothing.</summary>
    public void Deserialize(string text)
    {
        if (text.Split(',') is [var first, var second]) (min, max) = (Number(first), Number(second));
        static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
    }

    public bool Bound(float value) => min <= value && value <= max;
    public float Clamp(float value) => value < min ? min : value > max ? max : value;
    public float GetShuffle() => Dice.Range(min, max);

    /// <summary>How far the value lies from min to max; outside the range below 0 or above 1.</summary>
    public float GetRatio(float value) => max != min ? (value - min) / (max - min) : max == 0 ? 0 : (value - min) / max;
    public float GetValueFromRatio(float ratio) => min + (max - min) * ratio;
}
