using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>A building that asks for boxes of goods, with which friends and clan mates may help.</summary>
public abstract class BuildingWorkBoxes : BuildingWorkTrip
{
    /// <summary>Asked for where a draw finds nothing: everybody can make it.</summary>
    public const int Coconut = 33018;
    /// <summary>From this level on, the plane and the ship do not ask for the same goods.</summary>
    protected const int VarietyLevel = 30;

    /// <summary>Where the bubble of a call for help stands.</summary>
    public SceneObject ui = null!;

    /// <summary>So many of an asset are delivered or collected, of a total.</summary>
    public class ITEM
    {
        public int id, count, total;

        public bool complete => count >= total;
        /// <summary>A box is filled in one go, with all of this.</summary>
        public Item Whole => new(id, total);
        public bool CanBeFilled => !complete && AssetHelper.GetCount(id) >= total - count;

        public void Reset() => Set(0, 0);
        public void Fill() => count = total;

        public void Set(int id, int total)
        {
            this.id = id;
            this.total = total;
            count = 0;
        }

        public IData Write(IData record, string prefix = "") =>
            record.AddNumber($"{prefix}id", id).AddNumber($"{prefix}count", count).AddNumber($"{prefix}total", total);

        public ITEM Read(IData record, string prefix = "")
        {
            id = record.GetInt($"{prefix}id") ?? 0;
            count = record.GetInt($"{prefix}count") ?? 0;
            total = record.GetInt($"{prefix}total") ?? 0;
            return this;
        }
    }

    protected static GameSparksHelps Service => GameSparksContents.Instance.helps;

    /// <summary>Whether the boxes stand there to be filled.</summary>
    public abstract bool TakesGoods { get; }
    /// <summary>What the box at this place asks for.</summary>
    public abstract ITEM Order(int index);
    /// <summary>The calls for help that count in the town that is shown: the player's own, or the host's.</summary>
    public abstract IEnumerable<GameSparksHelps.BASE> Helps { get; }

    public GameSparksHelps.BASE? HelpFor(int index) => Helps.FirstOrDefault(help => help.help_index == index);

    bool NeedsHelp => Helps.Any(help => !help.IsClear());

    /// <summary>The saved boxes by their place. One that this building has no place for is passed over.</summary>
    protected static IEnumerable<(int Index, IData Record)> SavedBoxes(IData stream, int places) =>
        from record in (stream.GetDataList("boxs") ?? []).Take(places)
        let index = record.GetInt("index") ?? 0
        where index >= 0 && index < places
        select (index, record);

    /// <summary>In a host's town: shows the bubble for as long as there is a box to help with.</summary>
    protected void WatchHelps(GameEvent.BEHAVIOUR helped)
    {
        GameEvent.Receive(helped).Where(help => help.id == building.ID && help.count == building.Index)
            .Subscribe(_ => OnHelped()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.HELP_BUILDING_CHECK).Subscribe(_ => HelpCheck()).AddTo(this);
        HelpCheck();
    }

    protected virtual void OnHelped()
    {
        if (!NeedsHelp) RemoveBubble();
    }

    protected void RemoveBubble() => SceneTownWidget.Instance.Remove(building.Object);

    public void HelpCheck()
    {
        // What is away when the guest comes may be back while he is there.
        if (!Acquaintance.IsClose(GameSparksVisit.data.id) || !TakesGoods || !NeedsHelp)
        {
            if (!SceneTown.owner) RemoveBubble();
            return;
        }
        // The host's saved record may be older than the call.
        foreach (var help in Helps.Where(help => !help.IsClear()))
            Order(help.help_index).Set(help.request_id, help.request_count);
        SceneTownWidget.Instance.Add("request_help", building.Object, ui, _ => SelectBuilding());
    }

    /// <summary>A guest may open it only to help. Where he cannot, he is told so.</summary>
    public override void Select()
    {
        base.Select();
        if (SceneTown.owner || TakesGoods && SceneTownWidget.Instance.Contains(building.Object)) return;
        UIToast.Message(Localization.Get(!Acquaintance.IsClose(GameSparksVisit.data.id) ? "701 Not possible in this town."
            : Service.current_help_data == null ? "435 This is not possible now."       // nobody has answered yet what is needed
            : "358 Nothing is needed here now."));
        SceneTown.BuildingLandUnselect();
    }
}
