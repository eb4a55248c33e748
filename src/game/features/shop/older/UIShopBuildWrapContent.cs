using Engine;

namespace TOWN;

/// <summary>
/// A row of cards that go round. It leaves its children where they are until it is told to arrange them.
/// </summary>
public class UIShopBuildWrapContent : Engine.WrapContent
{
    /// <summary>Fills a card; gets its index in the list.</summary>
    [Runtime] public Action<SceneObject, int>? @event;
    /// <summary>Cards of a row that come round are filled anew.</summary>
    public bool isUpdateItem = true;

    protected override void Start() => Follow();

    public void SortBasedOnScrollMovement()
    {
        Items.Clear();
        Items.AddRange(Object.Children.Where(child => child.Active || !HideInactive));
        foreach (var (place, item) in Items.Index())
        {
            item.Position = Horizontal ? new(place * ItemSize, 0, 0) : new(0, -place * ItemSize, 0);
            Fill(item, place);
        }
    }

    public void WrapContent() => Wrap();

    public override void Wrap()
    {
        // A row with no more to show than it has cards has nothing to bring round.
        if (!Horizontal || Items.Count <= MaxIndex) base.Wrap();
    }

    protected override void UpdateItem(SceneObject item, int place)
    {
        if (isUpdateItem || !Horizontal) Fill(item, place);
    }

    void Fill(SceneObject item, int place)
    {
        base.UpdateItem(item, place);
        @event?.Invoke(item, IndexAt(Horizontal ? item.Position.X : item.Position.Y));
    }

    /// <summary>
    /// Lays the cards out for a jump to <paramref name="index"/>, or to the end of a list of so many.
    /// </summary>
    public void ShortcutsSetting(
        float relative, float interval, int index, bool isOnePage, bool isEnd, float max, int count)
    {
        foreach (var (place, item) in Items.Index())
        {
            int fromEnd = Items.Count - place;
            bool atEnd = isEnd && !isOnePage;
            item.Position = item.Position with { X = atEnd ? max - fromEnd * interval : place * interval + relative };
            @event?.Invoke(item, atEnd ? count - fromEnd : isOnePage ? place : index + place);
        }
    }
}
