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

    static int _tries;

    /// <summary>Processes that look at the same time begin at different places, and none is given a port twice.</summary>
    public static int Find()
    {
        for (int left = End - First; ; left--)
        {
            int port = First + (Environment.ProcessId + Interlocked.Increment(ref _tries)) % (End - First);
            using var probe = new TcpListener(IPAddress.Loopback, port);
            try { probe.Start(); }
            catch (SocketException e) when (e.SocketErrorCode == SocketError.AddressAlreadyInUse && left > 0) { continue; }
            return port;
        }
    }
}
