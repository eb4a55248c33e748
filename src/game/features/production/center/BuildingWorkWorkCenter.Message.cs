using Engine;

namespace TOWN;

public partial class BuildingWorkWorkCenter : BuildingWork
{
    public enum MESSAGE_ACTION { FIND, REFRESH_WIDGET, OPEN_POPUP, FOCUS }

    /// <summary>A word to the work center of the loaded town, if there is one. It answers inside <see cref="Send"/>.</summary>
    public class Message
    {
        /// <summary>The answer to FIND.</summary>
        public BuildingWorkWorkCenter? buldingWork;
        public MESSAGE_ACTION action;

        public Message Send(MESSAGE_ACTION asked)
        {
            action = asked;
            Broker.Publish(this);
            return this;
        }
    }

    public static Message GetNewMessage() => new();
}
