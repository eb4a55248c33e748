using System.Globalization;
using Sunmere;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
var arguments = new Arguments(args);
string asked = arguments.TakeFirst() ?? (arguments.Has("help") ? "help" : "");
try
{
    var word = Marked<WordAttribute>.All.Find(w => w.Mark.Name == asked) ?? throw new Refusal($"There is no word '{asked}': ./play help lists them.");
    return word.Call<int>(arguments);
}
catch (Refusal refusal)
{
    Console.Error.WriteLine(refusal.Message);
    return 1;
}
