namespace Common;

/// <summary>Something wrong in the content, told so that whoever wrote it finds and understands it.</summary>
public sealed record Fault(string File, int Line, string Text)
{
    public override string ToString() => Line > 0 ? $"{File}:{Line}: {Text}" : $"{File}: {Text}";
}

public sealed class ContentException(Fault fault) : Exception(fault.ToString())
{
    public Fault Fault => fault;
}
