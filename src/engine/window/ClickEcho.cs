namespace Engine;

/// <summary>
/// X11 can tell a very short click twice, by its older and by its newer protocol. No finger presses again so soon after it has let go.
/// </summary>
public sealed class ClickEcho
{
    const ulong Soonest = 20_000_000;

    readonly ulong[] _released = new ulong[3];
    int _echoing = -1;

    /// <summary>Whether this press or release of a button repeats one that has been told. Times are in nanoseconds.</summary>
    public bool Repeats(int button, bool down, ulong time)
    {
        if (down)
        {
            bool again = _released[button] > 0 && time - _released[button] < Soonest;
            _echoing = again ? button : -1;
            return again;
        }
        if (_echoing == button) return true;
        _released[button] = time;
        return false;
    }
}
