using System.Text;

/// <summary>A text that grows with every "+" and becomes a string by itself. See <see cref="StringUtility.i"/>.</summary>
public sealed class TextChain(int room)
{
    readonly StringBuilder _text = new(room);

    internal TextChain Clear()
    {
        _text.Clear();
        return this;
    }

    public static TextChain operator +(TextChain chain, string? text) => chain.Add(text);
    public static TextChain operator +(TextChain chain, long number) => chain.Add(number);
    public static TextChain operator +(TextChain chain, float number) => chain.Add(number);
    public static TextChain operator +(TextChain chain, char letter) => chain.Add(letter);
    public static TextChain operator +(TextChain chain, bool truth) => chain.Add(truth);

    TextChain Add<T>(T piece)
    {
        _text.Append($"{piece}");
        return this;
    }

    public static implicit operator string(TextChain chain) => chain.ToString();
    public override string ToString() => _text.ToString();
}
