using TOWN;

namespace Game.Tests;

public class SearchFields
{
    [Fact]
    public void Each_list_has_its_own_answer_to_the_search_field() => Cases.Hold(
        (SearchRule.AsTyped.Next("p", "palm"), "palm"),
        (SearchRule.AsTyped.Next(new string('p', 21), "palm"), "palm"),
        (SearchRule.AsTyped.Next(" p", "palm"), " p"),
        (SearchRule.AsTyped.Next("", "palm"), ""),
        (SearchRule.Trimmed.Next(" p", "palm"), "palm"),
        (SearchRule.Trimmed.Next("  ", "palm"), ""),
        (SearchRule.Trimmed.Next("꽃", "palm"), "꽃"),
        (SearchRule.Book.Next(" p", "palm"), ""),
        (SearchRule.Older.Next("", "palm"), "palm"),
        (SearchRule.OlderSpecial.Next("p", "palm"), "p"),
        (SearchRule.OlderSpecial.Next("", "palm"), ""));
}
