using System.Collections;
using Engine;

namespace TOWN;

/// <summary>The building in which recipes were researched.</summary>
public class BuildingWorkRecipeResearch : BuildingWork
{
    public int level = 1;

    public override void Select() => UIPopupRoot.Instance.Open("town_laboratory", this);
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Find("town_laboratory");
}

/// <summary>Celebrates one new recipe, and cannot be closed at once.</summary>
public class UIPopupRecipeUnlock : UIPopupBase
{
    const float LockedSeconds = 1.5f;

    /// <summary>Its tweens play whenever it appears.</summary>
    public SceneObject anim = null!;

    bool close_lock;
    Action? exit_event;

    public void SetEvent(Action? callback) => exit_event = callback;

    public void Open(int id)
    {
        if (GameDatabaseSearch.Recipe(id) is not { } recipe)
        {
            End(true);
            return;
        }
        Widgets.SetAtlasImage("img_recipe", recipe.resource).SetText("txt_name", recipe.name);
        anim.Active = false;
        anim.Active = true;
        StopRoutines();
        StartRoutine(_Play());
        USER.User.me.tutorial.AddUnlockRecipe(id);
        Begin();
    }

    IEnumerator _Play()
    {
        close_lock = true;
        yield return LockedSeconds;
        close_lock = false;
    }

    public override void Esc() => Close();
    public void OnClose() => Close();

    public void Close()
    {
        if (close_lock) return;
        exit_event?.Invoke();
        End(true);
    }
}

/// <summary>Tells that recipes now come with the player's level.</summary>
public class UIPopupRecipeResearch : UIPopupOfSelection
{
    public void Open() => Begin();
}
