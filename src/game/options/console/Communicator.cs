/*
 * A small text server that lets clients send commands to the running game. One thread accepts
 * clients, and each client has a reader thread that puts its texts into _concurrentJobs.
 * ProcessJobs, called once a frame, takes them out, runs them and sends the answers without
 * waiting for the network. Stop ends the threads in the reverse order of their making. Each shared
 * list is guarded by a lock on itself, except _tempJobs, which only ProcessJobs uses.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine;

namespace CLI;

/// <summary>
/// Its threads only queue what clients send; the commands run in <see cref="ProcessJobs"/>, on the
/// game's thread. It asks for no login, and therefore listens on this machine only.
/// </summary>
public sealed class Communicator(int port, ExecuteCmd _executeCmd, byte[]? _welcomeMessage = null)
{
    const string Prompt = "> ";
    const int BufferSize = 128;

    public readonly record struct Job(Stream Stream, string Cmd);

    readonly TcpListener _listener = new(IPAddress.Loopback, port);
    readonly List<Stream> _streams = [];
    readonly List<Thread> _streamsThread = [];
    readonly List<Job> _concurrentJobs = [], _tempJobs = [];
    Thread? _listenerThread;
    /// <summary>
    /// Written by Stop and read by the accept and reader threads without a lock, hence volatile.
    /// </summary>
    volatile bool _isRunning;

    public IPEndPoint Address => (IPEndPoint)_listener.LocalEndpoint;

    public static Communicator Start(int port, ExecuteCmd executeCmd, byte[]? welcomeMessage = null)
    {
        var server = new Communicator(port, executeCmd, welcomeMessage);
        server.Start();
        return server;
    }

    /// <summary>When the port is taken, the game goes on without its console.</summary>
    public void Start()
    {
        if (_isRunning) return;
        try { _listener.Start(); }
        catch (SocketException e)
        {
            Log.Warning($"The console cannot listen on port {Address.Port}: {e.Message}");
            return;
        }
        _isRunning = true;
        _listenerThread = new(Accept) { Name = "CLI.Communicator.Listerner", IsBackground = true };
        _listenerThread.Start();
    }

    public void Stop()
    {
        if (!_isRunning) return;
        // Cleared before the listener closes, so that Accept takes the resulting exception as the
        // end and not as an error to log.
        _isRunning = false;
        _listener.Stop();
        // Once the accept thread has ended, no stream or reader can be added to the lists emptied
        // and joined below.
        _listenerThread!.Join();
        _listenerThread = null;
        lock (_streams)
        {
            // Closing a stream ends a read that is blocked on it. Without this, the Join on its
            // reader could wait for good.
            _streams.ForEach(stream => stream.Dispose());
            _streams.Clear();
        }
        lock (_streamsThread) _streamsThread.ForEach(reader => reader.Join());
        // Done last, when no reader is left to add a job. The lock must not be held during the
        // joins, as a reader may need it to finish.
        lock (_concurrentJobs) _concurrentJobs.Clear();
    }

    public void ProcessJobs()
    {
        lock (_concurrentJobs)
        {
            if (_concurrentJobs.Count == 0) return;
            // Jobs are moved out under the lock and run outside it, so a slow command does not
            // hold up the readers. Texts that arrive meanwhile wait for the next call.
            _tempJobs.AddRange(_concurrentJobs);
            _concurrentJobs.Clear();
        }
        foreach (var job in _tempJobs) _ = Reply(job.Stream, ProcessCmd(job.Cmd));
        _tempJobs.Clear();
    }

    Result ProcessCmd(string text)
    {
        try { return _executeCmd(Command.Parse(text)); }
        catch (Exception e)
        {
            Log.Error(e, "The console");
            return Result.Error(e.Message);
        }
    }

    static async Task Reply(Stream client, Result result)
    {
        try { await client.WriteAsync(Encoding.ASCII.GetBytes($"{result}\n{Prompt}")).ConfigureAwait(false); }
        catch (Exception e) when (IsGone(e)) { Log.Info("A client of the console left before its answer"); }
    }

    static bool IsGone(Exception e) => e is IOException or ObjectDisposedException;

    void Accept()
    {
        while (_isRunning)
        {
            // Stopping the listener makes the blocked accept throw, which ends the loop. Another
            // failure, such as a client that leaves during its greeting, is logged and the next
            // client is awaited.
            try { Welcome(_listener.AcceptTcpClient()); }
            catch (Exception e) when (e is SocketException || !_isRunning) { return; }
            catch (Exception e) { Log.Error(e, "The console"); }
        }
    }

    void Welcome(TcpClient client)
    {
        var stream = client.GetStream();
        byte[] greeting = _welcomeMessage == null ? [] : [.. _welcomeMessage, (byte)'\n'];
        // Sent before the reader starts, so the greeting and prompt come ahead of any answer.
        stream.Write([.. greeting, .. Encoding.ASCII.GetBytes(Prompt)]);
        var reader = new Thread(() => Read(stream))
        {
            Name = $"CLI.Communicator.StreamReader {client.Client.LocalEndPoint}",
            IsBackground = true,
        };
        lock (_streams) _streams.Add(stream);
        lock (_streamsThread) _streamsThread.Add(reader);
        reader.Start();
    }

    // The connection stays open until the console stops: a client that has sent all it has still waits for its answers.
    void Read(Stream stream)
    {
        // A null burst ends this thread only. Trimming turns "gold add 5\r\n" into "gold add 5".
        while (_isRunning && ReadBurst(stream) is { } text)
            lock (_concurrentJobs) _concurrentJobs.Add(new(stream, text.Trim(Command.Separators)));
    }

    /// <summary>A command is whatever arrives in one go, line feeds or not. Null when the client has gone.</summary>
    static string? ReadBurst(Stream stream)
    {
        List<byte> burst = [];
        Span<byte> buffer = stackalloc byte[BufferSize];
        try
        {
            // A full buffer means that more may be waiting, a shorter read ends the burst: 300
            // bytes may come as 128, 128 and 44.
            for (int read = BufferSize; read == BufferSize;)
            {
                read = stream.Read(buffer);
                burst.AddRange(buffer[..read]);
            }
        }
        catch (Exception e) when (IsGone(e)) { return null; }
        // Decoded only when the burst is whole, so a character split between two reads survives.
        // An empty burst means that the client closed its side.
        return burst.Count == 0 ? null : Encoding.UTF8.GetString([.. burst]);
    }
}
