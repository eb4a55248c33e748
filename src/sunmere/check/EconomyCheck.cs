namespace Sunmere;

static class EconomyCheck
{
    [Check("economy")]
    static IEnumerable<object> Run()
    {
        GameDatabase.Instance.Initialize();
        return new Economy(GameDatabase.Instance).Faults().Concat(new Uses(GameDatabase.Instance).Faults());
    }
}
