using Engine;
using USER;

namespace TOWN;

// The bar of the buffs that are running: one icon until it is unfolded.
public partial class UIPageCenter
{
    const int BuffSlots = 3;

    [Record]
    public class BUFF
    {
        public SceneObject off_root = null!, on_root = null!;
    }

    public void OpenBuffUI()
    {
        if (UpdateBuffIcons(buff.on_root) == 0) CloseBuffUI();
        else
        {
            buff.off_root.Active = false;
            buff.on_root.Active = true;
        }
    }

    public void CloseBuffUI() => (buff.off_root.Active, buff.on_root.Active) = (UpdateBuffIcons(buff.off_root) > 0, false);

    static int UpdateBuffIcons(SceneObject root)
    {
        var running = User.me.buff.active.FindAll(static one => one.time > SyncTimeControl.Instance.date_time_now);
        var icons = root.GetWidgetHelper().Optional;        // the folded bar has one slot
        for (int i = 0; i < BuffSlots; i++)
        {
            icons.SetActive("img_buff_", i, i < running.Count);
            if (i < running.Count) icons.SetAtlasImage("img_buff_", i, running[i].Data?.resource);
        }
        return running.Count;
    }
}
