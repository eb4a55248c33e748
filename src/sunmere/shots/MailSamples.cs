namespace Sunmere;

static class MailSamples
{
    [Sample("town_mails")]
    static void Mailbox()
    {
        var (mails, letters) = (GameSparksContents.Instance.mails, GameDatabase.Instance.mails);
        long week = SyncTimeControl.Instance.Epoch + 7 * TimeControl.echoTickPerDay;
        mails.list.Clear();
        mails.list.Add(new() { id = "1", npc = 20101, script = letters[0].id, reward = new(KZMType.Gold, 1500), expiry_time = week });
        mails.list.Add(new() { id = "2", text = Localization.Get("157"), reward = new(KZMType.BlueStone, 5), expiry_time = week });
        mails.Received_local_mails.Add(new() { id = "3", npc = 20201, script = letters[1].id, reward = new(40101, 3), isReceive = true });
        UIPopupRoot.Instance.Open("town_mails");
    }
}
