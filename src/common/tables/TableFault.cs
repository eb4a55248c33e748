namespace Common;

/// <summary>Something wrong in the content, told so that whoever wrote it finds and understands it.</summary>
public sealed record TableFault(string File, int Line, string Text)
{
    public override string ToString() => Line > 0 ? $"{File}:{Line}: {Text}" : $"{File}: {Text}";
}

public sealed class ContentException(TableFault fault) : Exception(fault.ToString())
{
    public TableFault Fault => fault;
}
