using System.Security.Cryptography;
using System.Text;

namespace Engine;

// Outside services that the game asks for and this program does not have. Each answers every request once, on the game's thread, in the
// frame after it.

static class Service
{
    public static Task<T> Answer<T>(Func<T> answer)
    {
        var task = new TaskCompletionSource<T>();
        World.Post(() =>
        {
            try { task.SetResult(answer()); }
            catch (Exception e) { task.SetException(e); }
        });
        return task.Task;
    }
}

/// <summary>Accounts by an id that the game chooses. They live in the preferences of this machine.</summary>
public static class SignIn
{
    static string _account = "";

    /// <summary>Signs in to the account of this id, and creates it at the first time.</summary>
    public static Task<(string PlayFabId, bool NewlyCreated)> Login(string id) => Service.Answer(() =>
    {
        _account = Preferences.Text(Key(id));
        if (_account != "") return (_account, false);
        _account = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))[..16];
        Preferences.Set(Key(id), _account);
        return (_account, true);
    });

    /// <summary>Lets the account that is signed in be found by another id too; false when the id belongs to somebody else.</summary>
    public static Task<bool> Link(string id) => Service.Answer(() =>
    {
        if (Preferences.Text(Key(id), _account) != _account) return false;
        Preferences.Set(Key(id), _account);
        return true;
    });

    static string Key(string id) => "account." + id;
}
