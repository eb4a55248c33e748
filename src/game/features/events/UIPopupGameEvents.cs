using Engine;

namespace TOWN;

/// <summary>The hub of the events. It has no screen yet; other frames show its kind of page.</summary>
public class UIPopupGameEvents : UIPopupBase
{
    /// <summary>A page, which talks back to the popup that has opened it.</summary>
    public class UIItem : Component
    {
        [Runtime] public SceneObject root = null!;

        public virtual void Open(SceneObject root) => this.root = root;
        public virtual void Close() { }
    }
}
