using Engine;
using R3;

namespace TOWN;

public class UIWidgetBattery : Component
{
    /// <summary>Seconds between two looks.</summary>
    public int interval = 1;
    public Sprite gauge = null!;
    public SceneObject charge = null!;

    protected override void Start() =>
        Observable.Interval(TimeSpan.FromSeconds(interval)).Prepend(R3.Unit.Default).Subscribe(_ => UpdateWidget()).AddTo(this);

    public void UpdateWidget() => (gauge.Amount, charge.Active) = Device.Battery;
}

/// <summary>The buffs of one day of the week, as a row of icons.</summary>
public class UIWidgetDailyBuff : Component
{
    public SceneObject item = null!, grid = null!;

    readonly List<SceneObject> list = [];

    public void Build(int day)
    {
        foreach (var old in list) old.DestroyNow();
        list.Clear();
        foreach (var buff in GameDatabase.Instance.weekly_buffs.Find(row => row.id == day)?.lists ?? [])
        {
            var icon = Engine.Widget.AddChild(grid, item);
            icon.Name = $"{list.Count}";
            icon.GetBelow<Sprite>()!.Image = BuffHelper.Find(buff.id)?.resource ?? "";
            list.Add(icon);
        }
    }
}
