using System.Globalization;
using System.Text;
using Sunmere;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
if (OperatingSystem.IsWindows()) Console.OutputEncoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
var arguments = new Arguments(args);
string asked = arguments.TakeFirst() ?? (arguments.Has("help") ? "help" : "");
try
{
    var word = Marked<WordAttribute>.All.Find(w => w.Mark.Name == asked) ?? throw new Refusal($"There is no word '{asked}': {Words.Typed("help")} lists them.");
    return word.Call<int>(arguments);
}
catch (Refusal refusal)
{
    Console.Error.WriteLine(refusal.Message);
    return 1;
}
catch (Exception e) when (e is DirectoryNotFoundException or FileNotFoundException && asked != "" && !Session.IsHosted)
{
    Console.Error.WriteLine($"'{asked}' works only where Sunmere's sources are. {e.Message}");
    return 1;
}
