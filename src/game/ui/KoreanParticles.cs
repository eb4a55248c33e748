using System.Text.RegularExpressions;

/// <summary>
/// Korean particles that follow the sound before them: "{0}을(를)" reads 공을 or 나무를. After a word whose end may sound either way, as many
/// a Latin one, both forms stay.
/// </summary>
public static partial class KoreanParticles
{
    const int Vowel = 0, L = 8;                 // places among the 28 endings that a syllable can have
    const char FirstSyllable = '가', LastSyllable = '힣';

    // 영 일 이 삼 사 오 육 칠 팔 구
    static readonly int[] DigitEndings = [21, L, Vowel, 16, Vowel, Vowel, 1, L, L, Vowel];

    [GeneratedRegex(@"(?<last>[\p{L}\d])(?<between>(?:\[[^\]]*\]|['’”)])*)(?<both>을\(를\)|은\(는\)|이\(가\)|\(으\)로)")]
    private static partial Regex Open { get; }

    public static string Settle(string text) => text.Contains('(') ? Open.Replace(text, Choose) : text;

    static string Choose(Match found)
    {
        string both = found.Groups["both"].Value;
        if (EndingOf(found.Groups["last"].Value[0]) is not { } ending) return found.Value;
        string chosen = both[0] == '(' ? ending is Vowel or L ? "로" : "으로" : ending == Vowel ? both[2..3] : both[..1];
        return found.Groups["last"].Value + found.Groups["between"].Value + chosen;
    }

    static int? EndingOf(char last) => last switch
    {
        >= FirstSyllable and <= LastSyllable => (last - FirstSyllable) % 28,
        >= '0' and <= '9' => DigitEndings[last - '0'],
        'a' or 'i' or 'o' or 'u' or 'y' => Vowel,
        'l' => L,
        'm' or 'n' => 16,
        _ => null,
    };
}
