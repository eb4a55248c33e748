namespace USER;

// The layout of the map that is shown, and the work of its buildings.
public partial class Archive
{
    /// <summary>In the record of a building that lies in the storage: its id.</summary>
    const string StoredAs = "stored";

    /// <summary>The building ids whose entries have changed in <see cref="dirty_layout"/>.</summary>
    readonly List<int> town_dirty = [];
    Town2? dirty_layout;
    bool town_instance_id_dirty;

    public void Town2Update(long index, int id, int xyz, int xyzOld)
    {
        Town2Push(index, id, xyz, xyzOld);
        MarkLayout(id);
    }

    public void Town2Remove(long index, int id, int xyz)
    {
        if (Town2Pop(index, id, xyz) != 0) MarkLayout(id);
    }

    /// <summary>Writes a position without recording it: <see cref="Town2Save"/> follows.</summary>
    public int Town2Push(long index, int id, int xyz, int xyzOld)
    {
        UserHelper.GetTown().Push(index, id, xyz, xyzOld);
        return 0;
    }

    /// <summary>Removes a building without recording it.</summary>
    /// <returns>0 when none of its kind stood there, 1 when others remain, 2 when it was the last.</returns>
    public int Town2Pop(long index, int id, int xyz) => UserHelper.GetTown().Pop(index, id, xyz);

    /// <summary>Sends the entries of these ids.</summary>
    public void Town2Save(List<int> ids) => SendEntries(UserHelper.GetTown(), ids);

    /// <summary>A building off the grid gives way to another one, also on the map that is not shown.</summary>
    public void Town2Become(int map, long index, int id)
    {
        var layout = UserHelper.GetTown(map);
        int before = layout.FindBuildingServiceId(index);
        layout.Pop(index, before, 0);
        layout.Push(index, id, 0, -1);
        if (SendsElement(layout)) SendEntries(layout, before > 0 ? [before, id] : [id]);
    }

    public void DoTownUpdate()
    {
        if (town_dirty.Count == 0) return;
        SendEntries(dirty_layout!, town_dirty);
        town_dirty.Clear();
    }

    public IData Town2MakePacketData(int id, bool update) => Operation(update, "data", id);
    public void Town2OnUserSet(Town2 part, List<IData> operations) => Send(part, Form.KeyedOperation, operations);

    void MarkLayout(int id)
    {
        var layout = UserHelper.GetTown();
        if (!SendsElement(layout)) return;
        if (layout != dirty_layout && town_dirty.Count > 0)
        {
            // The player has moved to the other map before the scan.
            dirty_layout!.isChanged = true;
            town_dirty.Clear();
        }
        dirty_layout = layout;
        town_dirty.AddOnce(id);
    }

    void SendEntries(Town2 layout, List<int> ids) => Town2OnUserSet(layout, ids.ConvertAll(id =>
        layout.data.BaseData.TryGetValue($"{id}", out var entry)
            ? Town2MakePacketData(id, true).Add("Value", entry)
            : Town2MakePacketData(id, false)));

    /// <summary>The instance index for a new building on either map.</summary>
    public long TownAddInstanceID()
    {
        town_instance_id_dirty |= SendsElement(User.me.town2);
        return ++User.me.town2.instance_id;
    }

    /// <summary>For the cloud save to add to a batch with a layout in it; null when the counter has not moved.</summary>
    public IData? TownInstanceIDMakePacket(Town2? part)
    {
        if (part == null || !town_instance_id_dirty) return null;
        town_instance_id_dirty = false;
        return Head(part, Form.Property).AddData("Data", Property("instance_id").AddNumber("Value", part.instance_id));
    }

    /// <summary>Places a building in the layout of the first storage format.</summary>
    public void TownUpdate(long index, int id, int xy, int z)
    {
        var town = User.me.town;
        var building = town.Add(index);
        building.id = id;
        building.xy = xy;
        building.z = z;
        if (SendsElement(town)) Send(town, Form.KeyedOperation, [Operation(true, "data", index).AddString("Value", $"{building}")]);
    }

    public void TownRemove(long index)
    {
        var town = User.me.town;
        if (town.Find(index) == null) return;
        town.Remove(index);
        if (SendsElement(town)) Send(town, Form.KeyedOperation, [Operation(false, "data", index)]);
    }

    /// <summary>A building has written into its work record.</summary>
    public void WorkUpdate(long index)
    {
        var work = User.me.work;
        work.Add(index);
        int place = work.IndexOf(index);
        if (SendsElement(work)) Send(work, Form.ListOperation, [Operation("list", place, work.list[place])], index);
    }

    /// <summary>A building goes into the storage. Its record waits for the next of its kind that is taken out.</summary>
    public void WorkPutAway(long index, int id)
    {
        if (User.me.work.Find(index) is not { } item) return;
        item.data.AddNumber(StoredAs, id);
        WorkMove(item, TownAddInstanceID());
    }

    public void WorkTakeOut(long index, int id) => WorkTakeOut(index, record => record.GetInt(StoredAs) == id);

    /// <returns>The building that was put away with this record; null if there is none.</returns>
    public int? WorkTakeOut(long index, Predicate<IData> isWanted)
    {
        if (User.me.work.list.FindLast(item => item.data.GetInt(StoredAs) != null && isWanted(item.data)) is not { } item) return null;
        int? id = item.data.GetInt(StoredAs);
        item.data.BaseData.Remove(StoredAs);
        WorkMove(item, index);
        return id;
    }

    // The back end knows the elements by their ids.
    void WorkMove(Work.ITEM item, long index)
    {
        WorkRemove(item.id);
        item.id = index;
        User.me.work.list.Add(item);
        WorkUpdate(index);
    }

    public void WorkRemove(long index)
    {
        var work = User.me.work;
        int place = work.IndexOf(index);
        if (place < 0) return;
        work.list.RemoveAt(place);
        if (SendsElement(work)) Send(work, Form.ListOperation, [Operation("list", place, null)], index);
    }
}
