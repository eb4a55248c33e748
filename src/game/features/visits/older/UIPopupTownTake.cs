using Engine;

namespace TOWN;

/// <summary>Lets the visitor choose his daily gift from a row of goods.</summary>
public class UIPopupTownTake : UIPopup
{
    public UIRepeater list = null!;

    public void Open(List<int> recipes)
    {
        list.Show(recipes,
            (cell, id) => cell.SetAtlasImage("img_icon", AssetHelper.GetResource(id)).Object.Name = $"{id}");
        Begin();
    }

    public void OnTake(SceneObject entry)
    {
        int id = StringUtility.GetID(entry.Name);
        GameSparksContents.Instance.take.TAKE_TOWN_ITEM(GameSparksVisit.data.id, new(id, 1), () => OnTakeEvent(id));
    }

    public void OnTakeEvent(int id)
    {
        GameEvent.Obtain(id, 1, UIPosition.Instance.GetLocalPosition(Object));
        GameEvent.Publish(GameEvent.BEHAVIOUR.TOWN_TAKE, count: 1);
        Close();
    }
}
