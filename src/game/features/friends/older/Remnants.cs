using Engine;

/// <summary>Marks the presents' place in a layout.</summary>
public class UIWidgetFriendship : Component;

namespace TOWN
{
    /// <summary>The popup that <see cref="UIPopupFriends"/> has replaced.</summary>
    public class UIPopupFriend : UIPopupBase;

    /// <summary>A layer for presents that lie in the town. It is hidden while the story plays.</summary>
    public class ActionFriendPresentBox : ActionBase
    {
        public Widget layer = null!;

        public override void Resume() => layer.Alpha = 1;
        public override void Stop() => layer.Alpha = 0;
    }
}
