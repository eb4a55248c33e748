using Engine;

namespace Game.Tests;

/// <summary>The tables that the game ships with.</summary>
public sealed class RealContent : IDisposable
{
    public RealContent() => World.Reset();
    public void Dispose() => World.Reset();

    [Fact]
    public void TablesAndTextsHaveNoFault()
    {
        // A missing picture or model stops nothing; ./play check names them.
        var faults = TableChecker.Check().Select(fault => $"{fault}").ToList();
        faults.RemoveAll(fault => fault.Contains("no picture") || fault.Contains("no model"));
        Assert.True(faults is [], string.Join('\n', faults));
    }
}
