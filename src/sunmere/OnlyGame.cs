using Engine;

namespace Sunmere;

/// <summary>Two games in one folder would sign each other out and write over each other's files, so the second is turned away.</summary>
static class OnlyGame
{
    /// <summary>Open for as long as the process lives; however that ends, the system lets go of it.</summary>
    static FileStream? _held;

    public static void Claim()
    {
        if (Storage.Root == "" || _held != null) return;
        try { Directory.CreateDirectory(Storage.Root); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { throw Unusable(e); }
        try { _held = new(Storage.PathOf("running.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (UnauthorizedAccessException e) { throw Unusable(e); }
        catch (IOException)
        {
            string answer = Localization.Get("boot.twice");
            if (Window.Mode == WindowMode.Shown) TellInWindow(answer);
            throw new Refusal(answer);
        }
    }

    static Refusal Unusable(Exception why) =>
        new($"The game cannot keep its files in {Storage.Root}; home=FOLDER names another place. {why.Message}");

    // Whoever has clicked an icon sees no console.
    static void TellInWindow(string answer)
    {
        Storage.Root = "";
        Alerts.Show(Localization.Get("common.notice"), answer, _ => Window.Close(), Localization.Get("common.ok"));
        Window.Run();
    }
}
