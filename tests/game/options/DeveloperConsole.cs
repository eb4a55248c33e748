using System.Net;
using System.Net.Sockets;
using System.Text;
using CLI;

namespace Game.Tests;

public sealed class DeveloperConsole
{
    public static class sample
    {
        [Bind] public static Result echo(string text, int i, bool b, float f) => Result.Success($"{text} {i} {b} {f}");
        [Bind] public static void quiet() { }
        [Bind] public static void odd(long number) { }
        public static void hidden() { }
    }

    public class NotStatic { [Bind] public void run() { } }
    public class WrongResult { [Bind] public static int run() => 0; }

    [Theory]
    [InlineData("sample  echo a -3 TRUE 0.5 more\r\n", "[0] a -3 True 0.5")]
    [InlineData("sample quiet\nsample echo\n", "[0] Success")]
    [InlineData("sample echo 섬 1 false 1", "[0] ? 1 False 1")]
    [InlineData("sample odd 7", "[-1] Parsing argument failed: 7")]
    [InlineData("sample echo a", "[-1] The argument 'i' is missing")]
    [InlineData("sample hidden", "[-1] There is no command 'hidden'")]
    [InlineData("\n", "[-1] The group is missing")]
    public void A_burst_is_one_command_and_gets_one_answer(string sent, string answer)
    {
        var server = Communicator.Start(0, new Executer().Bind(typeof(sample)).Execute, Encoding.UTF8.GetBytes("어서 와"));
        Assert.Equal(IPAddress.Loopback, server.Address.Address);
        using var client = new TcpClient();
        client.Connect(server.Address);
        Assert.Equal("어서 와\n> ", Hear());
        client.GetStream().Write(Encoding.UTF8.GetBytes(sent));
        Assert.Equal(answer + "\n> ", Hear());
        server.Stop();
        Assert.Equal(0, client.GetStream().Read(new byte[1]));

        string Hear()
        {
            Assert.True(SpinWait.SpinUntil(() =>
            {
                server.ProcessJobs();
                return client.Available > 0;
            }, TimeSpan.FromSeconds(30)));
            var bytes = new byte[client.Available];
            client.GetStream().ReadExactly(bytes);
            return Encoding.UTF8.GetString(bytes);
        }
    }

    [Theory]
    [InlineData(typeof(int), "Cannot bind: Int32")]
    [InlineData(typeof(NotStatic), "Binding none static method.")]
    [InlineData(typeof(WrongResult), "Wrong return type. You should return void or CLI.Result")]
    public void A_faulty_group_is_refused(Type group, string why) =>
        Assert.Equal(why, Assert.Throws<ArgumentException>(() => new Executer().Bind(group)).Message);
}
