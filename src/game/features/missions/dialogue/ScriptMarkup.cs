using System.Text;

/// <summary>
/// What the lines of a dialogue may hold: #red#, $blue$, @ for a new line and ^ for the player's name.
/// </summary>
public static class ScriptMarkup
{
    const string EndOfColor = "[-]";

    public static string Format(string line)
    {
        var colors = ColorPool.Instance.script;
        var text = new StringBuilder(colors.@default.toHex());
        bool colored = false;
        foreach (char letter in line)
        {
            if (letter is '#' or '$')
            {
                text.Append(colored ? EndOfColor : (letter == '#' ? colors.red : colors.blue).toHex());
                colored = !colored;
            }
            else if (letter == '^') text.Append(Plain(UserHelper.GetName()));
            else text.Append(letter == '@' ? '\n' : letter);
        }
        return colored ? text + EndOfColor : text.ToString();
    }

    // A tag that changes nothing keeps a bracket from beginning one that does.
    static string Plain(string name) => name.Replace("[", "[[/s]");
}
