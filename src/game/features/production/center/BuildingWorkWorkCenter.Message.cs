using Engine;

namespace TOWN;

public partial class BuildingWorkWorkCenter
{
    public enum MESSAGE_ACTION { FIND, REFRESH_WIDGET, OPEN_POPUP, FOCUS }

    /// <summary>
    /// A word to the work center of the loaded town, if there is one. It is heard inside <see cref="Send"/>.
    /// </summary>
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

    void OnMessageReceived(Message message)
    {
        switch (message.action)
        {
            case MESSAGE_ACTION.REFRESH_WIDGET: next_processing_time = Time.Now + processing_wait_time; break;
            case MESSAGE_ACTION.OPEN_POPUP: OpenPopup(); break;
            case MESSAGE_ACTION.FOCUS: Focus(); break;
            default: message.buldingWork = this; break;
        }
    }
}
