/*
 * Carries a console command in as words and its outcome back as a code, 0 for success and -1 for
 * an error, with a message.
 */
namespace CLI;

/// <summary>What came of one command.</summary>
public readonly record struct Result(int Code, string Msg)
{
    public static Result Success(string msg = "Success") => new(0, msg);
    public static Result Error(string msg) => new(-1, msg);

    public override string ToString() => $"[{Code}] {Msg}";
}

/// <summary>A received text and its words.</summary>
public sealed record Command(string Raw, string[] Args)
{
    internal static readonly char[] Separators = [' ', '\r', '\n'];

    /// <summary>
    /// Empty entries are dropped, so "gold  add 5\r\n" gives gold, add and 5.
    /// </summary>
    public static Command Parse(string raw) => new(raw, raw.Split(Separators, StringSplitOptions.RemoveEmptyEntries));

    internal string Word(int position, string what) =>
        position < Args.Length ? Args[position] : throw new ArgumentException($"The {what} is missing");
}

public delegate Result ExecuteCmd(Command cmd);
