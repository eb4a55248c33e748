using Engine;

namespace TOWN;

/// <summary>The numbers by which designers tune the town.</summary>
public partial class TownGlobalSetting : DesignAsset<TownGlobalSetting>
{
    public BUILDING_DATA building_data = new();

    /// <summary>On which layer the buildings of some categories are drawn. The first item serves all that no item names.</summary>
    [Record]
    public class BUILDING_DATA
    {
        public List<ITEM> items = [];

        public int FindIndex(int main, int sub) => Math.Max(0, items.FindIndex(item => item.main.Zip(item.sub).Contains((main, sub))));

        [Record]
        public class ITEM
        {
            /// <summary>Category and sub-category at the same place.</summary>
            public int[] main = [], sub = [];
            public int building_layer, building_flat_layer;
        }
    }
}
