/*
 * Gives each named script message a type, a listener and a registration of its own.
 * RegisterMessageType puts Create into the inherited handlers under a key made from the class
 * name; Create wraps the data as T, and NotifyListeners passes the finished message to the
 * listener of that T. The classes below the base hold no code, since their name and type argument
 * are all that the base needs. To add a message, declare a class named after it that passes itself
 * as T, and have its RegisterMessageType called.
 */
namespace AzureClient;

/// <summary>A script message of the one ext code that its class names, with listeners of its own. The poll hands out plain ones only.</summary>
public abstract class ScriptMessage<T>(AZData data) : ScriptMessage(data) where T : ScriptMessage<T>
{
    /// <summary>
    /// A static member of a generic class exists once per type argument, so setting it on
    /// ScriptMessage_CLAN_Join leaves ScriptMessage_CLAN_Leave alone. It hides the Listener of the
    /// plain ScriptMessage, which is a separate property.
    /// </summary>
    public static new Action<T>? Listener { get; set; }

    public static new T Create(AZData data) => Wrap<T>(data);
    /// <summary>
    /// The key is a dot and the short class name without namespace, for example
    /// ".ScriptMessage_CLAN_Join". Renaming a class therefore changes the key it is registered
    /// under. The method has to be called for every T that is wanted, as declaring the class does
    /// not run it.
    /// </summary>
    public static new void RegisterMessageType() => handlers["." + typeof(T).Name] = Create;

    /// <summary>
    /// The cast holds because each class below names itself as T. A class that named a sibling
    /// instead would compile and then fail here with an InvalidCastException. The base version is
    /// not called.
    /// </summary>
    public override void NotifyListeners() => Tell(Listener, (T)this);
}

public sealed class ScriptMessage_CHANGE_SCORE_COMPETITION(AZData data) : ScriptMessage<ScriptMessage_CHANGE_SCORE_COMPETITION>(data);
public sealed class ScriptMessage_CLAN_Join(AZData data) : ScriptMessage<ScriptMessage_CLAN_Join>(data);
public sealed class ScriptMessage_CLAN_JoinAccept(AZData data) : ScriptMessage<ScriptMessage_CLAN_JoinAccept>(data);
public sealed class ScriptMessage_CLAN_JoinCancel(AZData data) : ScriptMessage<ScriptMessage_CLAN_JoinCancel>(data);
public sealed class ScriptMessage_CLAN_JoinRefusal(AZData data) : ScriptMessage<ScriptMessage_CLAN_JoinRefusal>(data);
public sealed class ScriptMessage_CLAN_JoinRequest(AZData data) : ScriptMessage<ScriptMessage_CLAN_JoinRequest>(data);
public sealed class ScriptMessage_CLAN_Leave(AZData data) : ScriptMessage<ScriptMessage_CLAN_Leave>(data);
public sealed class ScriptMessage_CLAN_Update(AZData data) : ScriptMessage<ScriptMessage_CLAN_Update>(data);
/// <summary>
/// This name and the next differ only in case, as do other FRIEND pairs, yet they are separate
/// types with separate listeners and keys.
/// </summary>
public sealed class ScriptMessage_FRIEND_ACCEPT(AZData data) : ScriptMessage<ScriptMessage_FRIEND_ACCEPT>(data);
public sealed class ScriptMessage_FRIEND_Accept(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Accept>(data);
public sealed class ScriptMessage_FRIEND_INVITE(AZData data) : ScriptMessage<ScriptMessage_FRIEND_INVITE>(data);
public sealed class ScriptMessage_FRIEND_Invite(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Invite>(data);
public sealed class ScriptMessage_FRIEND_REFUSAL(AZData data) : ScriptMessage<ScriptMessage_FRIEND_REFUSAL>(data);
public sealed class ScriptMessage_FRIEND_REFUSAL_CHECK(AZData data) : ScriptMessage<ScriptMessage_FRIEND_REFUSAL_CHECK>(data);
public sealed class ScriptMessage_FRIEND_REMOVE(AZData data) : ScriptMessage<ScriptMessage_FRIEND_REMOVE>(data);
public sealed class ScriptMessage_FRIEND_REQUEST(AZData data) : ScriptMessage<ScriptMessage_FRIEND_REQUEST>(data);
public sealed class ScriptMessage_FRIEND_REQUEST_CANCEL(AZData data) : ScriptMessage<ScriptMessage_FRIEND_REQUEST_CANCEL>(data);
public sealed class ScriptMessage_FRIEND_Refusal(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Refusal>(data);
public sealed class ScriptMessage_FRIEND_Remove(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Remove>(data);
public sealed class ScriptMessage_FRIEND_Request(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Request>(data);
public sealed class ScriptMessage_FRIEND_Request_Cancel(AZData data) : ScriptMessage<ScriptMessage_FRIEND_Request_Cancel>(data);
public sealed class ScriptMessage_GAME_SYSTEM_MESSAGE(AZData data) : ScriptMessage<ScriptMessage_GAME_SYSTEM_MESSAGE>(data);
public sealed class ScriptMessage_HEART_ADD(AZData data) : ScriptMessage<ScriptMessage_HEART_ADD>(data);
public sealed class ScriptMessage_HELPER_ADD(AZData data) : ScriptMessage<ScriptMessage_HELPER_ADD>(data);
public sealed class ScriptMessage_HELP_ADD(AZData data) : ScriptMessage<ScriptMessage_HELP_ADD>(data);
public sealed class ScriptMessage_HELP_Assist(AZData data) : ScriptMessage<ScriptMessage_HELP_Assist>(data);
public sealed class ScriptMessage_HELP_END(AZData data) : ScriptMessage<ScriptMessage_HELP_END>(data);
public sealed class ScriptMessage_HELP_Request_Helper(AZData data) : ScriptMessage<ScriptMessage_HELP_Request_Helper>(data);
public sealed class ScriptMessage_MARKET_Sell(AZData data) : ScriptMessage<ScriptMessage_MARKET_Sell>(data);
public sealed class ScriptMessage_REFRESH_ATTENDANCE(AZData data) : ScriptMessage<ScriptMessage_REFRESH_ATTENDANCE>(data);
public sealed class ScriptMessage_REFRESH_TAKE(AZData data) : ScriptMessage<ScriptMessage_REFRESH_TAKE>(data);
public sealed class ScriptMessage_REMOVE_HELP(AZData data) : ScriptMessage<ScriptMessage_REMOVE_HELP>(data);
public sealed class ScriptMessage_REWARD_ADD_TO_QUEUE(AZData data) : ScriptMessage<ScriptMessage_REWARD_ADD_TO_QUEUE>(data);
public sealed class ScriptMessage_SEND_MAIL(AZData data) : ScriptMessage<ScriptMessage_SEND_MAIL>(data);
public sealed class ScriptMessage_SERVER_OFF(AZData data) : ScriptMessage<ScriptMessage_SERVER_OFF>(data);
public sealed class ScriptMessage_WRITE_GuestBook(AZData data) : ScriptMessage<ScriptMessage_WRITE_GuestBook>(data);
public sealed class ScriptMessage_push_test_quorr(AZData data) : ScriptMessage<ScriptMessage_push_test_quorr>(data);
