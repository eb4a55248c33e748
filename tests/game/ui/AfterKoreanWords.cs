namespace Game.Tests;

public sealed class AfterKoreanWords
{
    [Theory]
    [InlineData("벤치을(를) 공을(를)", "벤치를 공을")]
    [InlineData("벤치이(가) 공이(가) 벤치은(는) 공은(는)", "벤치가 공이 벤치는 공은")]
    [InlineData("벤치(으)로 공(으)로 메달(으)로", "벤치로 공으로 메달로")]
    [InlineData("나사 x2을(를) x3이(가) 10은(는) 1(으)로", "나사 x2를 x3이 10은 1로")]
    [InlineData("Sunny은(는) Ben을(를) Carol(으)로", "Sunny는 Ben을 Carol로")]
    [InlineData("'공'은(는) [FF0000]벤치[-]을(를)", "'공'은 [FF0000]벤치[-]를")]
    [InlineData("Jack을(를) (을)", "Jack을(를) (을)")]
    public void Follow_the_sound_before_them(string open, string settled) => Assert.Equal(settled, KoreanParticles.Settle(open));
}
