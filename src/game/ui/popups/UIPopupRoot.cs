using Engine;

/// <summary>
/// The list of all popups, by the names of their layout files. Popups of one layer close each other; those of different ones stack.
/// </summary>
public class UIPopupRoot : Component
{
    const float LongestBlank = 1;

    public static UIPopupRoot Instance { get; private set; } = null!;

    /// <summary>The parents of the popups, from back to front.</summary>
    public SceneObject[] layers = [];
    /// <summary>The cinema bars of the story.</summary>
    public SceneObject? letter_box;

    /// <summary>Every popup, the foremost first.</summary>
    public SceneObject[] items { get; private set; } = [];

    readonly Dictionary<SceneObject, float> _blank = [];

    protected override void Awake()
    {
        Instance = this;
        List();
    }

    void List() => items = [.. layers.SelectMany(layer => layer.Children).Reverse()];

    public SceneObject? Find(string name)
    {
        foreach (var item in items) if (item.Name == name) return item;
        return null;
    }

    public SceneObject? Get(string name) => Find(name);

    /// <summary>Switches a popup on and gives its component, to be filled and opened by the caller; null when there is no such popup.</summary>
    public static T? Activate<T>(string name) where T : Component
    {
        if (Instance == null) return null;
        if (Instance.Find(name)?.Get<T>() is not { } popup)
        {
            Log.Error($"There is no {typeof(T).Name} '{name}'");
            return null;
        }
        popup.Object.Active = true;
        Instance.Raise(popup.Object);
        return popup;
    }

    /// <summary>Switches a popup on and sends it "Open".</summary>
    public SceneObject? Open(string name, params ReadOnlySpan<object?> arguments)
    {
        if (Find(name) is not { } popup)
        {
            Log.Error($"There is no popup '{name}'");
            return null;
        }
        popup.Active = true;
        popup.Send("Open", arguments);
        return popup;
    }

    /// <summary>Puts a popup in front of the others of its layer.</summary>
    public void Raise(SceneObject popup)
    {
        if (popup.Parent == null || Array.IndexOf(layers, popup.Parent) < 0 || popup.Parent.Children[^1] == popup) return;
        popup.SiblingIndex = int.MaxValue;
        List();
    }

    /// <summary>The layer in which an object lies, counted from the back; -1 for none.</summary>
    public static int LayerOf(SceneObject part)
    {
        if (Instance == null) return -1;
        for (var at = part; at != null; at = at.Parent)
            if (Array.IndexOf(Instance.layers, at) is >= 0 and var layer) return layer;
        return -1;
    }

    public void Close(string name)
    {
        if (Find(name) is { Active: true } popup) popup.Send("Close");
    }

    /// <summary>Switches all popups off without telling them; the HUD stays as it is.</summary>
    public void Close()
    {
        foreach (var item in items) item.Active = false;
    }

    public void OtherClose(SceneObject? obj)
    {
        foreach (var item in items) if (item != obj && item.Active) item.Send("OnClose");
    }

    public void CloseSameParent(SceneObject? obj)
    {
        if (obj == null) return;
        foreach (var item in items) if (item != obj && item.Active && item.Parent == obj.Parent) item.Send("OnClose");
    }

    /// <summary>What led to a popup may lie in a layer over it, and would cover it.</summary>
    public void CloseInFrontOf(SceneObject popup)
    {
        int layer = LayerOf(popup);
        foreach (var item in items) if (item.Active && LayerOf(item) > layer) item.Send("OnClose");
    }

    public bool IsOpen() => Array.Exists(items, static item => item.Active);
    public bool IsOpen(string name) => Find(name) is { Active: true };
    /// <summary>Something is open that the HUD gives way to: any popup that does not say otherwise, and every dialogue.</summary>
    public bool HidesPage => Array.Exists(items, static item => item.Active && item.Get<UIPopupBase>() is not { title_show: false });
    public int GetOpenCount() => items.Count(static item => item.Active && item.Get<UIPopupBase>() != null);

    /// <summary>The open popup that the back key goes to.</summary>
    public UIPopupBase? GetOpenList()
    {
        UIPopupBase? top = null;
        foreach (var item in items)
            if (item.Active && item.Get<UIPopupBase>() is { } popup && (top == null || popup.priority > top.priority)) top = popup;
        return top;
    }

    // The town takes no input while a popup is open, so one that shows nothing would freeze the game.
    protected override void LateUpdate()
    {
        foreach (var item in items)
        {
            if (!item.Active || Shows(item) || item.Get<UIPopupBase>() is { may_hide: true })
            {
                _blank.Remove(item);
                continue;
            }
            _blank[item] = _blank.GetValueOrDefault(item) + Time.Step;
            if (_blank[item] > LongestBlank) Dismiss(item);
        }
    }

    static bool Shows(SceneObject at)
    {
        var widget = at.Get<Widget>();
        if (!at.Active || widget != null && widget.Alpha <= 0) return false;
        if (widget is Sprite or Label or Picture && widget.Enabled && at.Get<UIPopupBlock>() == null) return true;
        for (int i = 0; i < at.Children.Count; i++) if (Shows(at.Children[i])) return true;
        return false;
    }

    void Dismiss(SceneObject popup)
    {
        Log.Warning($"{popup.Name} was open but showed nothing, and has been closed");
        popup.Active = false;
    }
}
