using System.Collections;
using Engine;
using TOWN;

/// <summary>A scene in which developers look at one building after the other, without a player or a back end.</summary>
public class PreviewMain : Component
{
    public PreviewGUI gui = null!;
    public UIBuildingModelViewer viewer = null!;
    /// <summary>They stand beside the building, which they give its size.</summary>
    [Runtime] public NPCFSM[] guests = [];

    bool clock_ran;

    protected override void Start()
    {
        // A running game has done that, and its town needs no sign that it stands.
        if (!SceneLoader.pre_load_complete)
        {
            GameDatabaseImpl.Instance.Initialize();
            SceneTown.done = true;
        }
        if (SceneTownTimeOfDay.Instance != null)
        {
            clock_ran = SceneTownTimeOfDay.Instance.run;
            SceneTownTimeOfDay.Instance.run = false;
        }
        StartRoutine(ShowLast());
    }

    protected override void OnDestroy()
    {
        viewer.Close();
        if (SceneTownTimeOfDay.Instance != null) SceneTownTimeOfDay.Instance.run = clock_ran;
    }

    IEnumerator ShowLast()
    {
        yield return 1f;
        if (GameDatabase.Instance.building_services.FindLast(service => service.Reform == 0) is { } last) SelectBuilding(last.id);
    }

    protected override void LateUpdate()
    {
        foreach (var guest in guests) if (guest != null && guest.Object.ActiveInTree) guest.DoUpdate();
    }

    /// <summary>An unknown id changes nothing.</summary>
    public void SelectBuilding(int id)
    {
        if (GameDatabaseSearch.Building(id) == null) return;
        viewer.Close();
        viewer.Open(id);
        ShowHour();
        gui.UpdateId(id);
        guests = [MakeGuest(viewer.building!.Object.Parent!, UIBuildingModelViewer.SizeOf(viewer.building.data!))];
    }

    public void ShowHour()
    {
        if (viewer.building != null) viewer.view.Camera.Light = Daylight.At(SceneTownTimeOfDay.value);
    }

    static NPCFSM MakeGuest(SceneObject stage, float side)
    {
        const float FromEdge = .3f;
        var kind = GameDatabase.Instance.guests[0];
        var body = new SceneObject("visitor", stage) { Position = new(-FromEdge, 0, FromEdge - side / 2), Angles = new(0, 180, 0) };
        var guest = body.Add(new NPCGuestPreview { ID = kind.id, prefabs = Characters.Make(kind.resource, body) });
        guest.Init(0);
        return guest;
    }
}

/// <summary>The controls of the preview: arrow keys, an id, and the hour of the day.</summary>
public class PreviewGUI : Component
{
    const int Reach = 20;
    const float FirstHour = 9, LastHour = 22;

    public PreviewMain main = null!;
    public Label id = null!;

    protected override void Update()
    {
        if (Input.WentUp(Key.Left)) OnPrevSelectBuilding();
        if (Input.WentUp(Key.Right)) OnNextSelectBuilding();
    }

    public void UpdateId(int id) => this.id.Text = $"{id}";

    public void OnPrevSelectBuilding() => Step(-1);
    public void OnNextSelectBuilding() => Step(1);

    void Step(int way)
    {
        int now = StringUtility.GetID(id.Text);
        int found = Enumerable.Range(1, Reach).Select(step => now + way * step).FirstOrDefault(one => GameDatabaseSearch.Building(one) != null, now);
        if (found != now) main.SelectBuilding(found);
    }

    public void OnSumitID(InputField widget) => main.SelectBuilding(StringUtility.GetID(widget.Text));

    public void OnChangHour(Slider? slider, Label? label)
    {
        if (slider == null || label == null) return;
        SceneTownTimeOfDay.value = FirstHour + (LastHour - FirstHour) * slider.Value;
        label.Text = $"{SceneTownTimeOfDay.value:0.0}";
        main.ShowHour();
    }
}

/// <summary>Goes on to another scene when its own has been seen for a moment.</summary>
public class PreviewScene : Component
{
    const float Moment = .22f;

    public string next = "preview";

    protected override void Start() => StartRoutine(GoOn());

    IEnumerator GoOn()
    {
        yield return Moment;
        yield return Wait.EndOfFrame;
        var scene = Scene.Prepare(next);
        SceneFiles.Place("scenes/" + next, scene);
        foreach (var old in Scene.Loading.Where(one => one != scene && one != Scene.Lasting).ToArray()) old.Unload();
        scene.Activate();
    }
}
