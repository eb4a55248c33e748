using Engine;
using R3;

namespace TOWN;

/// <summary>
/// A button of the HUD behind which others are folded. A tap unfolds them on a card, with their names; a tap on one of them or elsewhere folds them again.
/// Folded ones are transparent and not switched off, so that their marks keep up: the group's own button shows what waits behind it.
/// </summary>
public class UIHudGroup : Component
{
    const int Side = 112, Line = 116, Rim = 16, Heading = 62, Margin = 14;
    const float Seconds = .14f, Small = .9f;

    /// <summary>The pictures by which the HUD marks that something waits.</summary>
    static readonly string[] MarkImages = ["badge", "tag_new"];

    public int columns = 4;
    /// <summary>From the button to the card.</summary>
    public float gap = 30;
    /// <summary>The group's own button, and the parent of the folded ones.</summary>
    public SceneObject button = null!, members = null!;
    public Widget card = null!;
    /// <summary>On the group's button: the sum of the numbers that stand on the folded ones, else a mark without a number.</summary>
    public SceneObject count_mark = null!, news_mark = null!;
    public Label count = null!;

    List<Widget> _buttons = [], _placed = [];
    List<(Widget Mark, Label? Count)> _marks = [];
    UIPageBase? _page;
    int _waiting;

    public bool IsOpen { get; private set; }

    /// <summary>Set while the card is to stay though one of its buttons is tapped.</summary>
    [Runtime] public bool Stays { get; set; }

    /// <summary>Raised when the card goes.</summary>
    public event Action? Folded;

    /// <summary>The group behind which something is folded or unfolded.</summary>
    public static UIHudGroup? Around(SceneObject target) =>
        target.GetInParents<UIHudGroup>() is { } group && IsBelow(target, group.members) ? group : null;

    /// <summary>Whoever points at a button of the HUD calls this, for it may be folded.</summary>
    public static void Reveal(SceneObject target)
    {
        if (Around(target) is { IsOpen: false } group) group.Unfold();
    }

    static bool IsBelow(SceneObject? at, SceneObject holder)
    {
        while (at != null && at != holder) at = at.Parent;
        return at != null;
    }

    protected override void Awake()
    {
        _page = Object.GetInParents<UIPageBase>();
        _marks = [.. members.GetAllBelow<Sprite>(inactive: true).Where(sprite => MarkImages.Contains(sprite.Image))
            .Select(sprite => ((Widget)sprite, sprite.Object.GetBelow<Label>(inactive: true)))];
        Gather();
        Observable.Interval(TimeSpan.FromSeconds(.25)).Subscribe(_ => Look()).AddTo(this);
        BackKey.Handlers.Add(PassesBackKey);
        Pointer.Ui.Clicked += OnAnyClick;
    }

    protected override void Start() => Look();

    protected override void OnDestroy()
    {
        BackKey.Handlers.Remove(PassesBackKey);
        Pointer.Ui.Clicked -= OnAnyClick;
    }

    /// <summary>Takes the order in which the buttons stand below <see cref="members"/>.</summary>
    public void Gather()
    {
        _buttons = [.. members.GetAllBelow<Button>(inactive: true).Select(static found => found.Get<Widget>()!)];
        _placed = [];
        Look();
    }

    /// <summary>Whether the card is there and lies over another widget of the HUD.</summary>
    public bool Covers(Widget other) => IsOpen && card.Canvas!.PixelsOf(card).Meets(other.Canvas!.PixelsOf(other));

    /// <summary>Whether a widget behind this group is seen while the card is there.</summary>
    public bool Shows(Widget widget)
    {
        for (var at = widget.Object; at != null && at != members; at = at.Parent)
            if (!at.Active || at.Get<Widget>() is { Alpha: <= 0 }) return false;
        return true;
    }

    void Look()
    {
        int shown = 0;
        bool same = true;
        foreach (var one in _buttons)
        {
            if (!Shows(one)) continue;
            same &= shown < _placed.Count && _placed[shown] == one;
            shown++;
        }
        if (!same || shown != _placed.Count) Arrange();
        button.Active = shown > 0;
        ShowMark();
    }

    void ShowMark()
    {
        int waiting = 0;
        bool news = false;
        foreach (var (mark, number) in _marks)
        {
            if (!Shows(mark)) continue;
            if (number != null && int.TryParse(number.Text, out int counted)) waiting += counted;
            else news = true;
        }
        if (waiting > 0 && waiting != _waiting) count.Text = $"{waiting}";
        _waiting = waiting;
        count_mark.Active = waiting > 0;
        news_mark.Active = news && waiting == 0;
    }

    void Arrange()
    {
        _placed = _buttons.FindAll(Shows);
        int across = Math.Clamp(_placed.Count, 1, columns), lines = Math.Max(1, (_placed.Count + columns - 1) / columns);
        card.Size = new(across * Side + 2 * Rim, lines * Line + Heading);
        for (int i = 0; i < _placed.Count; i++)
        {
            float column = i % columns - (across - 1) / 2f, line = (lines - 1) / 2f - i / columns;
            _placed[i].Object.Position = new(column * Side, line * Line, 0);
        }
        PlaceCard();
    }

    // Beside the button, away from the nearer edge of the screen, and not beyond its sides.
    void PlaceCard()
    {
        var at = UITools.GetPosition(Object);
        float half = card.Width / 2f + Margin;
        float x = Math.Clamp(at.X, half, Math.Max(half, UITools.Width - half)) - at.X;
        float y = (button.Get<Widget>()!.Height + card.Height) / 2f + gap;
        card.Object.Position = new(MathF.Round(x), at.Y > UITools.Half.Y ? -y : y, 0);
    }

    public void OnTap()
    {
        if (IsOpen) Fold();
        else Unfold();
    }

    public void Unfold()
    {
        if (IsOpen) return;
        IsOpen = true;
        Look();
        PlaceCard();
        card.Alpha = 1;
        card.Object.KillTweens();
        card.Object.Scale = new(Small);
        card.Object.ScaleTo(1, Seconds).Eased(Ease.OutBack);
        Pointer.Renew(button);      // it closes the card from now on
    }

    public void Fold()
    {
        if (!IsOpen) return;
        IsOpen = Stays = false;
        card.Alpha = 0;             // at once: what still fades would take taps
        Pointer.Renew(button);      // the rest of a double click would open it again
        Folded?.Invoke();
    }

    void OnAnyClick(SceneObject clicked)
    {
        if (IsOpen && !Stays && IsBelow(clicked, members)) Fold();
    }

    bool PassesBackKey()
    {
        if (!IsOpen) return true;
        Fold();
        return false;
    }

    protected override void LateUpdate()
    {
        if (!IsOpen) return;
        bool hidden = _page != null && !_page.isCurrent();
        if (hidden || InputControl.GetButtonDown(0) && !IsUnderPointer(card) && !InputControl.IsOn(button)) Fold();
        else PlaceCard();       // the window may have another size
    }

    static bool IsUnderPointer(Widget widget)
    {
        var pointer = InputControl.GetPosition();
        return widget.Canvas!.ToLocal(widget, new(pointer.X, pointer.Y)) is var at && widget.Area.Contains(at);
    }
}
