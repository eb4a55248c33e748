using TOWN;

namespace Game.Tests;

public class Searching
{
    [Fact]
    public void EachListHasItsOwnAnswerToTheSearchField() => Cases.Hold(
        (SearchRule.AsTyped.Next("p", "palm"), "palm"),
        (SearchRule.AsTyped.Next(new string('p', 21), "palm"), "palm"),
        (SearchRule.AsTyped.Next(" p", "palm"), " p"),
        (SearchRule.AsTyped.Next("", "palm"), ""),
        (SearchRule.Trimmed.Next(" p", "palm"), "palm"),
        (SearchRule.Trimmed.Next("  ", "palm"), ""),
        (SearchRule.Book.Next(" p", "palm"), ""),
        (SearchRule.Older.Next("", "palm"), "palm"),
        (SearchRule.OlderSpecial.Next("p", "palm"), "p"),
        (SearchRule.OlderSpecial.Next("", "palm"), ""));
}
