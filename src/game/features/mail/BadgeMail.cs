namespace TOWN;

[BadgeLeaf("side_menu", "mail")]
public class BadgeMail(string name) : BadgeFlag(name)
{
    protected override bool IsSet => Services.mails.HasReceivable();
}
