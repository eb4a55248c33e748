using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// What a kind of building does; it sits on the model and ends with it. After <see cref="Init"/> it hears exactly one of <see cref="Ready"/>,
/// <see cref="Load()"/>, <see cref="Visit"/>, <see cref="Preview"/> and <see cref="Viewer"/>.
/// </summary>
public class BuildingWork : Component
{
    [Runtime] public BuildingBase building = null!;

    Subject<int>? subject;
    /// <summary>A save that still waits must not bring the record back.</summary>
    bool _demolished;

    /// <summary>Where bubbles stand: the model's own "mark_dummy", else a point over its roof.</summary>
    public SceneObject mark => Shown.Find("mark_dummy") ?? MarkOverRoof();

    /// <summary>What is seen of it, if that is not its own model: a stage, or a cover for a while.</summary>
    protected virtual SceneObject Shown => Object;

    /// <summary>What goes in here has the record written with this frame.</summary>
    public Subject<int> onSave
    {
        get
        {
            if (subject != null) return subject;
            subject = new();
            subject.Subscribe(_ => Archive.Instance.WriteLater(Write)).AddTo(this);
            return subject;
        }
    }

    /// <summary>Whether the kind keeps a record of its own in <see cref="Work"/>.</summary>
    public virtual bool IsSerialize() => false;

    public virtual void OnConstruct(bool isRebuild)
    {
        if (IsSerialize()) Archive.Instance.WorkUpdate(building.Index);
    }

    public virtual void OnDemolish()
    {
        _demolished = true;
        if (IsSerialize()) Archive.Instance.WorkRemove(building.Index);
        BuildingBase.RemoveWidgets(Object);
    }

    /// <summary>It was lifted, moved, turned or put down. While a model is being loaded this comes before <see cref="Init"/>.</summary>
    public virtual void OnTransformChanged() { }

    public virtual void Init(BuildingBase b)
    {
        building = b;
        if (OPTION.OptionFlow.IsSavingPower && Get<ClipPlayer>() is { } player) player.Enabled = false;
    }

    /// <summary>It is being carried to its first place.</summary>
    public virtual void Preview() { }

    /// <summary>The time of building is over: a marker takes the taps until the player opens it.</summary>
    public virtual void Ready()
    {
        building.goWork = BuildingModels.Marker(building.data!, Object).Get<BuildingWork>()!;
        building.goWork.Init(building);
    }

    /// <summary>It stands in the player's own town.</summary>
    public virtual void Load()
    {
        if (IsSerialize() && User.current.work.Get(building.Index) is { } record) Load(record);
    }

    /// <summary>It stands in a friend's town.</summary>
    public virtual void Visit() { }
    /// <summary>It is shown in a shop.</summary>
    public virtual void Viewer() { }

    /// <summary>Leaves a reminder of what will happen here while the game is not looked at.</summary>
    public virtual void SetNotification() { }

    /// <summary>The same for a building of the other map. Only its template hears this, which has nothing but the record.</summary>
    public virtual void SetNotification(IData record) { }

    protected override void OnLeave() => SetNotification();

    /// <summary>Buildings of a host remind of nothing.</summary>
    protected static void Remind(int reminder, long time)
    {
        if (SceneTown.owner) TownReminders.Set(reminder, time);
    }

    public virtual void Save(IData stream) { }
    public virtual void Load(IData stream) { }

    /// <summary>Takes the building in hand.</summary>
    public virtual void LongPress()
    {
        if (!User.current.own || building is not Building { Transfer: true } lifted) return;
        if (!SceneTown.Instance.EditMode) SceneTown.Instance.StartEditMode();
        lifted.Placement.Land(lifted, false, true).UpdateDirection(lifted, false);
        UIPageManager.Instance.Open(lifted.OnceLanded ? "edit_mode" : "store");
    }

    public virtual void Select() => GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_SELECT, building.ID, 1);
    public virtual void Unselect() { }
    public virtual void CompletedInstall() { }
    /// <summary>While true, a tap runs <see cref="CompletedWork"/> and selects nothing.</summary>
    public virtual bool HasCompletedWork() => false;
    public virtual void CompletedWork() { }
    public virtual SceneObject? OpenPopup() => null;
    public virtual bool CanStorage() => !HoldsSomething && User.me.construct.Find(building.Index) == null;
    /// <summary>Goods or a reward that would be lost with it.</summary>
    public virtual bool HoldsSomething => false;
    public virtual bool HasGuest() => false;
    public virtual bool HasFlatMode() => true;
    public virtual bool Walkable() => false;
    public virtual BuildingWork GetReference(long id) => this;

    /// <summary>It goes into the storage with what it has done so far.</summary>
    public void PutAway()
    {
        if (!IsSerialize()) return;
        Save(true);
        Archive.Instance.WorkPutAway(building.Index, building.ID);
    }

    void Write()
    {
        if (this != null) Save(true);
    }

    /// <summary>Writes the kind's record: at once, or at the end of the frame.</summary>
    public void Save(bool implement)
    {
        if (!IsSerialize() || !SceneTown.owner || _demolished) return;
        if (!implement)
        {
            onSave.OnNext(0);
            return;
        }
        User.current.work.Add(building.Index);
        Save(User.current.work.Get(building.Index)!);
        Archive.Instance.WorkUpdate(building.Index);
    }

    /// <summary>It stays where the scene has put it.</summary>
    protected void Fix() => building.Remove(Selectable.Attribute.LONGPRESS | Selectable.Attribute.TRANSFER);

    /// <summary>For kinds that have nothing to show: they stay selected only in edit mode.</summary>
    protected static void UnselectOutsideEditMode()
    {
        if (SceneTown.owner && !SceneTown.Instance.EditMode) SceneTown.BuildingLandUnselect();
    }

    /// <summary>It rises from the middle of what is seen: most of a rental's place is open water.</summary>
    protected void ThrowConfetti(float seconds)
    {
        var confetti = Particles.Make("confetti", building.Object).Object;
        confetti.WorldPosition = mark.WorldPosition with { Y = confetti.WorldPosition.Y };
        confetti.Destroy(seconds);
    }

    SceneObject MarkOverRoof()
    {
        var box = Shown.Get<Model>()?.LocalBounds ?? default;
        return new("mark_dummy", Shown) { Position = box.Center + Vector3.UnitY * (box.Size.Y / 2) };
    }
}
