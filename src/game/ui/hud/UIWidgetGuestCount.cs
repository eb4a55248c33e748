using Engine;
using R3;

namespace TOWN;

/// <summary>How many guests were in the town when the last one came.</summary>
public class UIWidgetGuestCount : Component
{
    const int GuidePage = 10;

    public Label value = null!;

    protected override void Awake()
    {
        GuestEvent.onEnterTown.Subscribe(_ => Refresh()).AddTo(this);
        GameEvent.onPostLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => Refresh()).AddTo(this);
    }

    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        if (SceneTown.Instance != null && SceneTown.Instance.guest != null)
            value.Text = $"{SceneTown.Instance.guest.Count}";
    }

    public void OnSelect() => Guide.PopupOpen(GuidePage);
}
