using Engine;
using TOWN;

namespace Game.Tests;

/// <summary>Popups and pages of a small interface: "a" and "b" share a layer, "c" lies above them.</summary>
public sealed class PopupStack : IDisposable
{
    readonly UIPopupRoot _root;

    public PopupStack()
    {
        World.Reset();
        var ui = new SceneObject("UI") { Active = false };
        ui.Add<Canvas>();
        SceneObject hud = new("hud", ui), lower = new("lower", ui), upper = new("upper", ui);
        foreach (var page in (string[])["center", "store", "top"]) Screen<UIPageBase>(page, hud);
        Screen<UIPopup>("a", lower);
        Screen<UIPopup>("b", lower);
        Screen<UIPopup>("c", upper);
        hud.Add<UIPageManager>();
        _root = ui.Add(new UIPopupRoot { layers = [lower, upper] });
        ui.Add<BackKey>();
        ui.Active = true;
        UIPageManager.Instance.Default();
        Frames(1);
    }

    public void Dispose() => World.Reset();

    static void Screen<T>(string name, SceneObject parent) where T : Component, new()
    {
        var screen = new SceneObject(name, parent) { Active = false };
        screen.Add(new Sprite { Solid = true });
        screen.Add<T>();
    }

    static void Frames(int count)
    {
        for (int i = 0; i < count; i++) World.Step();
    }

    UIPopup Popup(string name) => _root.Find(name)!.Get<UIPopup>()!;

    void Do(string deed)
    {
        switch (deed.Split(' '))
        {
            case ["open", var name]: _root.Open(name); break;
            case ["close", var name]: _root.Close(name); break;
            case ["leave", var name]: Popup(name).End(false); break;
            case ["urgent", var name]: Popup(name).priority = 3; break;
            case ["modest", var name]: Popup(name).title_show = false; break;
            case ["blank", var name]: Popup(name).Get<Widget>()!.Alpha = 0; break;
            case ["button", var name]:
                Popup(name).Object.Add<Trigger>().Click.Add(Popup(name).Close);
                Popup(name).Object.Add<UIButtonEsc>();
                break;
            case ["page", var name]: UIPageManager.Instance.Open(name); break;
            case ["hold"]: UIPopupBase.RestorePage = false; break;
            case ["lock"]: BackKey.Locks.Add(() => true); break;
            case ["esc"]:
                Input.Feed(new(InputKind.KeyDown, Code: (int)Key.Escape));
                Frames(2);
                Input.Feed(new(InputKind.KeyUp, Code: (int)Key.Escape));
                break;
            default: throw new ArgumentException(deed);
        }
        Frames(2);
    }

    [Theory]
    [InlineData("open a", "a")]
    [InlineData("modest a, open a", "a center top")]
    [InlineData("open a, open b", "b")]
    [InlineData("open a, open c, close c", "a")]
    [InlineData("open a, close a", "center top")]
    [InlineData("open a, leave a", "")]
    [InlineData("hold, open a, close a", "")]
    [InlineData("hold, open a, close a, open b, close b", "center top")]
    [InlineData("open c, open a, esc", "a")]
    [InlineData("urgent a, open a, open c, esc", "c")]
    [InlineData("button c, open a, open c, esc", "a")]
    [InlineData("open a, lock, esc", "a")]
    [InlineData("page store", "store top")]
    [InlineData("page store, esc", "center top")]
    [InlineData("open a, blank a", "")]
    public void What_is_left_on_the_screen(string deeds, string shown)
    {
        foreach (var deed in deeds.Split(", ")) Do(deed);
        Frames(120);
        Assert.Equal(shown, string.Join(' ', World.FindAll<Sprite>().Select(screen => screen.Name).Order()));
        Assert.Equal(0, Log.Errors);
    }

    [Fact]
    public void The_dark_ground_lies_under_the_foremost_popup()
    {
        var grounds = Array.ConvertAll(_root.items, popup => new SceneObject(popup.Name, popup).Add(new Sprite()));
        foreach (var ground in grounds) ground.Object.Add<UIPopupBlock>();
        string Dark() => string.Join(' ', grounds.Where(ground => ground.Object.ActiveInTree && ground.Solid).Select(ground => ground.Name));

        Do("open c");
        Do("open a");
        Assert.Equal("c", Dark());
        Do("close c");
        Assert.Equal("a", Dark());
        Do("open b");
        Assert.Equal("b", Dark());
    }
}
