namespace USER;

// The guests of the town that is shown. In a friend's town they change too, but nothing is recorded.
public partial class Archive
{
    const long EventsHash = 1;

    /// <summary>The operations that wait for the scan, by the key of their part.</summary>
    readonly Dictionary<string, List<IData>> guest_dirty = [];

    static Guest ShownGuests => UserHelper.GetGuest(User.current);
    static bool SendsOwn(Guest part) => (part == User.me.guest || part == User.me.guest2) && SendsElement(part);

    /// <summary>The number for a new guest.</summary>
    public int GuestAddInstanceID()
    {
        var part = ShownGuests;
        GuestOnUserSet(part, Property("instance_id").AddNumber("Value", ++part.instance_id));
        return part.instance_id;
    }

    public void GuestEnter(bool value)
    {
        ShownGuests.SetEnter(value);
        GuestOnUserSet(ShownGuests, Property("enter").AddBoolean("Value", value));
    }

    public void GuestUpdate(int id, int data)
    {
        var part = ShownGuests;
        part.Add(id, data);
        int place = part.items.FindIndex(item => item.id == id);
        part.items[place].data = data;
        GuestOnUserSet(part, Operation("items", place, part.items[place]));
    }

    public void GuestRemove(int id)
    {
        var part = ShownGuests;
        int place = part.items.FindIndex(item => item.id == id);
        if (place < 0) return;
        part.items.RemoveAt(place);
        GuestOnUserSet(part, Operation("items", place, null));
    }

    public void GuestOnUserSet(Guest part, IData operation)
    {
        if (!SendsOwn(part)) return;
        guest_dirty.TryAdd(part.key, []);
        guest_dirty[part.key].Add(operation);
    }

    public void DoGuestUpdate()
    {
        foreach (var part in (ReadOnlySpan<Guest>)[User.me.guest, User.me.guest2])
            if (guest_dirty.Remove(part.key, out var operations)) Send(part, Form.ListOperation, operations);
    }

    public void GuestAddEvent(int id, IData data) => GuestAddEvent(ShownGuests, id, data);
    public void GuestRemoveEvent(int id) => GuestRemoveEvent(ShownGuests, id);

    public void GuestAddEvent(Guest part, int id, IData data)
    {
        if (part.events.Find(pending => pending.id == id) is { } known) known.data = data;
        else part.events.Add(new() { id = id, data = data });
        SendEvents(part);
    }

    public void GuestRemoveEvent(Guest part, int id)
    {
        if (part.events.RemoveAll(pending => pending.id == id) > 0) SendEvents(part);
    }

    void SendEvents(Guest part)
    {
        if (!SendsOwn(part)) return;
        Send(part, Form.Property, [Property("events").AddDataList("Value", part.events.ConvertAll(pending => pending.Base))], EventsHash);
    }
}
