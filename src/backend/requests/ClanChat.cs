namespace Backend;

/// <summary>What the back end itself writes into the clans' chats. There is no chat yet.</summary>
static class ClanChat
{
    /// <summary>A line of the system in the clan's "default" node.</summary>
    /// <param name="message">The key of its text.</param>
    /// <param name="data">What the text names: "name", "grade" and so on.</param>
    /// <param name="about">Whom it stands under; the caller without one.</param>
    public static void Announce(Call call, string clan, string message, object data, string? about = null) { }

    /// <summary>The caller would like to join: an entry of node "4" that managers answer.</summary>
    public static void AskToJoin(Call call, string clan) { }

    /// <summary>That wish has been answered or withdrawn.</summary>
    public static void EndRequest(Call call, string clan, string player) { }

    /// <summary>The last member has left: its chat goes too.</summary>
    public static void Close(Call call, string clan) { }
}
