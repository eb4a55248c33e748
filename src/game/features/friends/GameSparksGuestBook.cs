/// <summary>The town's guest book. Nobody can write in it yet.</summary>
public class GameSparksGuestBook : GameSparksItem
{
    /// <returns>Whether it was sent.</returns>
    public bool ADD_GUESTBOOK(string target, string text, int macro, Action<object>? action, Action? error = null) => false;
}
