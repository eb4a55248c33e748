using Engine;

namespace TOWN;

/// <summary>The card that opens at a box: what it asks for, what filling it pays, and the ways to fill it.</summary>
public class BoxMenu : Component
{
    /// <summary>How far from its box it stands, and how much room it needs to stand above it.</summary>
    const float Distance = 170, Headroom = 340;

    public UIRepeater earnings = null!;
    public SceneObject help_button = null!;

    /// <summary>The order of the box; null while the menu is closed.</summary>
    public BuildingWorkBoxes.ITEM? Order { get; private set; }
    /// <summary>The place of the box; -1 for a wish that stands in none.</summary>
    public int Index { get; private set; }

    public void Open(BuildingWorkBoxes.ITEM order, int index, bool view_help)
    {
        Order = order;
        Index = index;
        help_button.Active = view_help;
        // From another's town no way leads to a workshop.
        Object.GetWidgetHelper().Optional.SetActive("btn_make", SceneTown.owner);
        // Anew at each box: it may come to lie over the next that the player is about to click.
        Object.Active = false;
        Object.Active = true;
    }

    public void Paint(IEnumerable<Item> pay)
    {
        Object.GetWidgetHelper().SetAtlasImage("img_goods", BoxCell.IconOf(Order!))
            .SetText("txt_goods", AssetHelper.GetName(Order!.id))
            .SetText("txt_held", StringUtility.toPossibleCount3(BoxCell.Held(Order), Order.total));
        earnings.Show(pay, (cell, item) =>
            cell.SetAtlasImage("img_icon", AssetHelper.GetResource(item.id)).SetText("txt_count", Figures.Gain(item.count)));
    }

    public void Close()
    {
        Order = null;
        Object.Active = false;
    }

    public void PlaceAt(SceneObject box, float right = 0, float up = 0)
    {
        Object.WorldPosition = box.WorldPosition;
        Object.Position = new(Object.Position.X + right, Object.Position.Y + up, 0);
    }

    /// <summary>Above the box where there is room, else below it; never lower than the middle of the screen.</summary>
    public void PlaceOver(SceneObject box)
    {
        PlaceAt(box);
        float half = UITools.Height / 2f, y = Object.Position.Y;
        y += half >= y + Headroom ? Distance : -Distance;
        Object.Position = Object.Position with { Y = Math.Clamp(y, 0, half) };
    }
}
