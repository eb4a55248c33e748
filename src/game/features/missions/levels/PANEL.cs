using Engine;

namespace TOWN;

/// <summary>A part of a celebration that is shown in its turn.</summary>
[Record]
public class PANEL
{
    public SceneObject main = null!;

    public void Open() => main.Active = true;
    public void Close() => main.Active = false;
}
