using System.Collections;
using Engine;

namespace TOWN;

/// <summary>The first finished building of a kind, with a word about it. Further ones wait for their turn.</summary>
public class UIPopupBuildingCelebration : UIPopupBase
{
    const float LeastSeconds = 2;

    /// <summary>Its tweens play whenever it appears.</summary>
    public SceneObject anim = null!;

    readonly Queue<int> wait_celebration_list = [];
    bool closeable;

    public void AddWait(int id) => wait_celebration_list.Enqueue(id);

    public void Open(int id)
    {
        var completion = GameDatabase.Instance.completions.Find(row => row.id == id);
        if (completion == null || GameDatabaseSearch.Building(id) is not { } building)
        {
            Close();
            return;
        }
        Widgets.SetText("txt_name", building.name).SetAtlasImage("img_building", building.resource)
            .SetText("txt_desc", completion.script);
        anim.Active = false;
        anim.Active = true;
        StopRoutines();
        StartRoutine(_Play());
        Begin();
    }

    IEnumerator _Play()
    {
        SetCloseable(false);
        yield return LeastSeconds;
        SetCloseable(true);
    }

    void SetCloseable(bool may)
    {
        closeable = may;
        Widgets.SetActive("btn_close", may).SetActive("btn_ok", may);
    }

    public override void Esc() => OnClose();

    public void OnClose()
    {
        if (closeable) Close();
    }

    public void Close()
    {
        if (wait_celebration_list.TryDequeue(out int next)) Open(next);
        else End(true);
    }
}
