using Engine;

// Components that only name the parts of a screen. Nothing drives them.

/// <summary>An islander who tells of a mission on the HUD.</summary>
public class UIWidgetMissionScript : Component
{
    public SceneObject? scene, slot, page, popup, npc_model;
    public Label? txtScript;
}

/// <summary>A task for a crew: choosing it, waiting for it and its outcome.</summary>
public class UIPopupTask : Component
{
    [Record]
    public class INFO
    {
        public SceneObject[] crew = [], job = [];
        public Label? rate, time;
        public SceneObject? idle, accept, start, result;
    }

    [Record]
    public class RESULT
    {
        public SceneObject? main, slot, item;
    }

    [Record]
    public class SELECT
    {
        public SceneObject? main, parent, item, empty;
    }

    public SceneObject? parent, idle, accept, complete;
    public INFO info = new();
    public RESULT success = new(), fail = new();
    public SELECT select = new();
    public int count = 5;
}
