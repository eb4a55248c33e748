using System.Net;
using System.Net.Sockets;

namespace Sunmere;

/// <summary>
/// A port for a listener that has to be told one. The system hands out those from 32,768 on to whoever calls somebody, at any moment: one that
/// was free a moment ago may be gone. Below, nobody gets one unasked.
/// </summary>
static class FreePort
{
    const int First = 20_000, End = 32_768;

    // Several look at the same time: processes begin at different places, and no port is looked at twice.
    static int _last = Environment.ProcessId * 100;

    public static int Find()
    {
        for (int left = End - First; ; left--)
        {
            int port = First + (int)((uint)Interlocked.Increment(ref _last) % (End - First));
            using var probe = new TcpListener(IPAddress.Loopback, port);
            try { probe.Start(); }
            // Windows denies those that it has set aside for virtual machines, or that somebody has for himself alone.
            catch (SocketException e) when (e.SocketErrorCode is SocketError.AddressAlreadyInUse or SocketError.AccessDenied && left > 0) { continue; }
            return port;
        }
    }
}
