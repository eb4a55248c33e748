using Engine;
using R3;

namespace USER;

/// <summary>
/// Turns the changes of the player's own record into packets for the cloud save. A part that is marked changed goes whole at the next scan;
/// the layouts, the buildings' work, the guests and the achievements are changed through this class, which sends only the element concerned.
/// </summary>
public partial class Archive : Singleton<Archive>
{
    public const string TIMESTAMP = "archive_timestamp";
    const float RestAfterTouch = .4f;

    /// <summary>Switched off while so much changes at once that whole parts are the smaller packets.</summary>
    public static bool save_all = true;
    /// <summary>Of the player who is logged in.</summary>
    public static string player_id = "";

    public readonly Subject<IData> onUserSet = new();
    public readonly Subject<int> onLoadComplete = new(), onFlush = new();
    /// <summary>Each batch just before the cloud save sends it; subscribers may add to it.</summary>
    public readonly Subject<List<IData>> pre_sendrequest = new();

    /// <summary>Packets made since the last scan.</summary>
    readonly List<IData> _elements = [];
    readonly HashSet<Action> _writers = [];
    bool run;
    float time;
    long last_stamp;

    public enum SyncMode { SINGLE, MERGE }

    // The "Type" of a packet. Several operations have ten times the number of one.
    enum Form { Whole = 1, Property, ListOperation, KeyedOperation }

    public SyncMode Sync_Mode => SyncMode.MERGE;

    /// <summary>Whether single elements are sent.</summary>
    public static bool SaveAll => save_all && UserHelper.GetRank() >= 2;

    /// <summary>While this is off, all changes wait: what was begun is stored with its end, or not at all.</summary>
    public bool Run { get => run; set => (run, time) = (value, 0); }

    protected override void LateUpdate()
    {
        WriteRecords();
        time = InputControl.GetButton(0) || NetRequestDelay.IsTure ? RestAfterTouch : Math.Max(0, time - Time.Delta);
        if (time == 0) Scan();
    }

    /// <summary>
    /// For something that keeps its state to itself: it writes its record at the end of the frame, and before each save. So it may ask for
    /// that first and change more afterwards, and no save comes between its state and what was given or taken for it.
    /// </summary>
    public void WriteLater(Action write) => _writers.Add(write);

    /// <summary>Also while changes wait: the town may be built anew from the records.</summary>
    public void WriteRecords()
    {
        if (_writers.Count == 0) return;
        Action[] due = [.. _writers];
        _writers.Clear();
        foreach (var write in due) Guard.Run(write);
    }

    /// <summary>Has everything sent as soon as this frame is over: what else belongs to the same deed goes with it.</summary>
    public void Flush() => onFlush.OnNext(0);

    /// <summary>
    /// Makes packets of all that has changed. The cloud save does it before each batch, and whoever has finished something and is about to
    /// switch <see cref="Run"/> off.
    /// </summary>
    public void Scan()
    {
        WriteRecords();
        if (!run) return;
        DoTownUpdate();
        DoGuestUpdate();
        DoAchievementUpdate();
        foreach (var packet in _elements) onUserSet.OnNext(packet);
        _elements.Clear();
        DoUpdate();
    }

    /// <summary>Something waits for the next scan.</summary>
    public bool HasChanged => User.me.HasChanged()
        || _writers.Count + _elements.Count + town_dirty.Count + guest_dirty.Count + achievement_dirty.Count > 0;

    /// <summary>The record has been loaded anew: what was still to be saved of the old one has gone with it.</summary>
    public void Forget()
    {
        _writers.Clear();
        _elements.Clear();
        town_dirty.Clear();
        guest_dirty.Clear();
        achievement_dirty.Clear();
    }

    public void DoUpdate()
    {
        if (!run) return;
        foreach (var part in User.me.GetList())
        {
            if (!part.isChanged) continue;
            part.isChanged = false;
            onUserSet.OnNext(Whole(part));
        }
    }

    /// <summary>For a batch that goes out anyway.</summary>
    public IData PlayTimeUpdate() => Whole(User.me.play_time);

    /// <summary>Whether the change of an element is to be sent alone. If not, the whole part is marked.</summary>
    static bool SendsElement(ISaveable part)
    {
        part.isChanged |= !SaveAll;
        return SaveAll;
    }

    static IData NewData() => UserHelper.data_creator.AddInstance();

    // No two packets have the same time: by it the server tells a repeated one.
    IData Head(ISaveable part, Form form, bool several = false) => NewData()
        .AddNumber("Time", last_stamp = Math.Max(last_stamp + 1, TimeControl.Now / TimeSpan.TicksPerMillisecond))
        .AddNumber("Type", several ? (int)form * 10 : (int)form)
        .AddString("ID", part._id)
        .AddString("Key", part.key);

    IData Whole(ISaveable part) => Head(part, Form.Whole).AddData("Data", part.ToData());
    static IData Property(string name) => NewData().AddString("Property", name);

    static IData Operation(bool update, string property, object index) =>
        NewData().AddString("Operator", update ? "update" : "remove").AddString("Property", property).Add("Index", index);

    /// <summary>Updates the element, or removes it when there is none.</summary>
    static IData Operation(string property, object index, IElement? element) =>
        element == null ? Operation(false, property, index) : Operation(true, property, index).AddData("Value", element.Base);

    /// <param name="hash">Names the element, so that a later packet can replace this one in the queue.</param>
    void Send(ISaveable part, Form form, List<IData> operations, long? hash = null)
    {
        if (operations.Count == 0) return;
        if (operations.Count > Common.ChangePackets.MostOperations)
        {
            part.isChanged = true;
            return;
        }
        var packet = Head(part, form, operations.Count > 1);
        if (hash != null) packet.AddNumber("Hash", hash.Value);
        _elements.Add(operations is [var only] ? packet.AddData("Data", only) : packet.AddDataList("Data", operations));
    }

    /// <summary>Reads the copies of the parts that lie on this machine.</summary>
    public static void Load()
    {
        foreach (var part in User.me.GetList()) ArchiveActionPlayerPrefs.Deserialize(part);
        if (Instance != null) Instance.onLoadComplete.OnNext(0);
    }

    /// <summary>Without a tracker, keeps the changed parts on this machine.</summary>
    public static void Save()
    {
        if (Instance != null) return;
        foreach (var part in User.me.GetList().Where(part => part.isChanged)) ArchiveActionPlayerPrefs.Serialize(part);
    }

    /// <summary>A new game: forgets the record and all preferences.</summary>
    public static void Reset()
    {
        User.me.Reset();
        ArchiveActionPlayerPrefs.DeletaAll();
        foreach (int gift in (int[])[40101, 40103]) User.me.barn.AddCount(gift, 3);
    }
}

/// <summary>Copies of parts in the preferences.</summary>
public static class ArchiveActionPlayerPrefs
{
    public static void Deserialize(ISaveable part) => part.Deserialize(Preferences.Text("_" + part.key));
    public static void Serialize(ISaveable part) => Serialize(part.key, part.Serialize());
    public static void Serialize(string key, string data) => Preferences.Set("_" + key, data);
    public static void DeletaAll() => Preferences.DeleteAll();
}
