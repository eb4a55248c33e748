using System.Text;
using Engine;

namespace Game.Tests;

public class Patches
{
    [Fact]
    public void Only_changed_files_are_named()
    {
        var offers = new Queue<string>(["a=1 b=2", "a=1 b=2", "a=1 b=3 c=4"]);
        using var network = new Network(_ =>
        {
            var rows = offers.Dequeue().Split(' ').Select(file => file.Replace("=", "\t"));
            return [.. Encoding.Unicode.Preamble, .. Encoding.Unicode.GetBytes("String\tString\r\nfile\thash\r\n" + string.Join("\r\n", rows) + "\r\n")];
        });
        foreach (var wanted in new[] { "a b", "", "b c" })
        {
            World.Reset();
            var loader = new SceneObject("patches").Add<DownLoader>();
            World.Step();
            var routine = loader.StartRoutine(loader.DownLoadFileList(network.Address))!;
            Network.Until(() => routine.Ended);
            Assert.Equal((wanted, 0), (string.Join(' ', loader.downloadPaths), Log.Errors));
        }
    }
}
