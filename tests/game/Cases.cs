namespace Game.Tests;

/// <summary>A table of cases, each a result beside what it should be; all of them are computed before the first is judged.</summary>
static class Cases
{
    public static void Hold<T>(params (T Got, T Wanted)[] cases) => Assert.Equal(cases.Select(c => c.Wanted), cases.Select(c => c.Got));
}
