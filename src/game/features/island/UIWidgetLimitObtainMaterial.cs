using System.Collections;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>How much the player has of a material that has a daily limit.</summary>
public class UIWidgetLimitObtainMaterial : Component
{
    public Sprite icon = null!;
    public Label count_label = null!;

    [Runtime] public int id;
    /// <summary>The number waits until what has been given was seen.</summary>
    [Runtime] public bool isStopUpdateCount;

    protected override void Start() => GameEvent.Receive(GOODS_OBTAIN, GOODS_USE)
        .Where(change => change.id == id && Object.ActiveInTree && !isStopUpdateCount).Subscribe(_ =>
        {
            StopRoutines();
            StartRoutine(_REFRESH_COUNT());
        }).AddTo(this);

    protected override void OnEnable()
    {
        StopRoutines();
        RefreshCount();
    }

    public void SettingID(int id)
    {
        this.id = id;
        UIAtlasManager.Instance.Set(icon, AssetHelper.GetResource(id));
        RefreshCount();
    }

    public void RefreshCount()
    {
        if (id > 0) count_label.Text = $"{AssetHelper.GetCount(id):N0}";
    }

    IEnumerator _REFRESH_COUNT()
    {
        yield return null;
        RefreshCount();
    }

    public void OnTooltip() => UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get("1620 Daily limit")).AddLine().AddLimitObtain(id)
        .End().Show(Object);
}
