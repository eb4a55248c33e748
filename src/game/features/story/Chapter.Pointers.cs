using System.Numerics;
using Engine;

namespace TOWN;

// What lessons point with. Places are those of UIPosition, sizes are even so that middles fall on whole pixels.
public partial class Chapter
{
    public FINGER finger = new();
    /// <summary>The spotlights: on a widget, and in the middle of the screen for things of the town.</summary>
    public BLOCK black = new(), black_building = new();
    public DESC desc = new();
    public SELECT select = new();
    public CENTER_SELECT_EVENT center_select_event = new();
    public FENCE fence = new();
    /// <summary>The parent of fingers and board.</summary>
    public Widget pointers = null!;

    /// <summary>Marks what the town's spotlight asks for; null while it asks for somebody who walks.</summary>
    [Runtime] public Action? aim;

    readonly List<SceneObject> _under = [];
    bool _spotlit;
    Vector3 _spotlitView;

    protected override void LateUpdate()
    {
        if (finger.current != null && finger.current.ActiveInTree) UIHudGroup.Reveal(finger.current);       // a tap elsewhere may have folded it
        finger.Update();
        select.Update();
        black.Update();
        var target = finger.current != null ? finger.current : select.current;
        bool covered = StepsAside() || target != null && IsCovered(target);
        // Any press hides the marker. One that was no answer brings it back.
        if (_spotlit && !covered && !Town.focus.Active && !Input.AnyHeld) aim?.Invoke();
        pointers.Alpha = covered ? 0 : 1;
        fence.Update(open: covered);
    }

    // Something beside the building that is asked for can open a popup. The town's spotlight waits until it is closed.
    bool StepsAside()
    {
        bool aside = _spotlit && UIPopupRoot.Instance.IsOpen();
        if (_spotlit && black_building.main.Active == aside)
        {
            black_building.main.Active = !aside;
            if (!aside) LookBack();
        }
        return aside;
    }

    void LookBack()
    {
        const float GlideSeconds = .3f;
        Town.camera.MoveTo2(_spotlitView, GlideSeconds);
        aim?.Invoke();
    }

    // A popup that has opened over the target is the player's to deal with first.
    bool IsCovered(SceneObject target)
    {
        if (target.Get<Widget>() is not { Canvas: { } canvas } widget || canvas is WorldCanvas) return false;
        _under.Clear();
        canvas.HitAll(canvas.MiddleOf(widget), _under);
        foreach (var hit in _under)
            if (hit.GetInParents<UIPopupBase>() is { } foremost) return foremost != target.GetInParents<UIPopupBase>();
        return false;
    }

    /// <summary>A widget that is shown, with nothing over its middle.</summary>
    static bool IsUncovered(string path) =>
        WidgetPath.Find(path) is { } target && target.Get<Widget>() is { Canvas: { } canvas } widget
            && canvas.Hit(canvas.MiddleOf(widget)) is { } hit && (hit.IsWithin(target) || target.IsWithin(hit));

    void HidePointers()
    {
        finger.Hide();
        finger.HideShadow();
        select.HideFinger();
        select.HideShadow();
        black.Hide();
        black_building.Hide();
        _spotlit = false;
        desc.Hide();
        fence.Hide();
    }

    static int Even(int size) => size + (size & 1);
    static Vector2 Even(int width, int height) => new(Even(width), Even(height));
    internal static Vector2 SizeOf(SceneObject target) =>
        target.Get<Widget>() is { } its ? Even(its.Width, its.Height) : default;

    internal static Vector3 MiddleOf(SceneObject target)
    {
        var place = UITools.GetPosition(target);
        return Vector3.Round(target.Get<Widget>() is { } widget ? FINGER.CalcAnchorPos(widget, place) : place);
    }

    /// <summary>A hand that glides in ahead of the one that stays.</summary>
    [Record]
    public class SHADOWED
    {
        public Widget shadow_finger = null!;

        public void ShowShadow()
        {
            shadow_finger.Object.KillTweens();
            shadow_finger.Alpha = 0;
            shadow_finger.Object.Position = new(UITools.Half, 0);
            shadow_finger.Object.Active = true;
        }

        public void HideShadow() => shadow_finger.Object.Active = false;

        public Tweener Glide(SceneObject target, float seconds)
        {
            shadow_finger.FadeTo(1, seconds).Eased(Ease.OutQuart);
            return shadow_finger.Object.MoveLocalTo(LessonHand.PlaceAt(target), seconds).Eased(Ease.OutCubic);
        }
    }

    /// <summary>Points at a widget, which takes the tap itself.</summary>
    [Record]
    public class FINGER : SHADOWED
    {
        public SceneObject main = null!;
        public Widget widget = null!;
        [Runtime] public SceneObject? current;

        public SceneObject transform => widget.Object;

        public void Show(SceneObject target)
        {
            main.Active = true;
            widget.Size = SizeOf(target);
            current = target;
            Update();
        }

        public void Show(SceneObject target, int width, int height)
        {
            Show(target);
            widget.Size = Even(width, height);
        }

        public void Show(Vector3 offset, int width, int height)
        {
            main.Active = true;
            current = null;
            transform.Position = offset;
            widget.Size = Even(width, height);
        }

        public void Hide()
        {
            main.Active = false;
            current = null;
        }

        public void Update()
        {
            if (main.Active && current != null) transform.Position = MiddleOf(current);
        }

        /// <summary>From a widget's pivot to its middle.</summary>
        public static Vector3 CalcAnchorPos(Widget widget, Vector3 position) =>
            position + new Vector3(widget.Rect.Center, 0);
    }

    /// <summary>
    /// Points at a widget and takes the tap in its place: the script then does what the widget would.
    /// </summary>
    [Record]
    public class SELECT : SHADOWED
    {
        const float GlideSeconds = .8f;

        /// <summary>The layout has bound the finger's tap.</summary>
        public bool IsSetting;
        public SceneObject main = null!;
        public Widget finger = null!;
        [Runtime] public bool isShadowMoving, isOk;
        [Runtime] public SceneObject? current;

        public void Setting()
        {
            isShadowMoving = isOk = false;
            if (!IsSetting) finger.Get<Trigger>()!.Click.Set(() => isOk = true);
        }

        public void Move(SceneObject target)
        {
            isShadowMoving = true;
            Glide(target, GlideSeconds).OnFinished(() => isShadowMoving = false);
        }

        public void ShowFinger(SceneObject target)
        {
            finger.Object.Active = true;
            finger.Size = SizeOf(target);
            current = target;
            Update();
        }

        public void HideFinger()
        {
            finger.Object.Active = false;
            current = null;
        }

        public void Update()
        {
            if (current != null) finger.Object.Position = MiddleOf(current);
        }
    }

    /// <summary>Dims the screen around a hole. Offsets count from the middle of the screen.</summary>
    [Record]
    public class BLOCK
    {
        static readonly Vector2 UsualSize = new(164, 200);

        public SceneObject main = null!;
        public Widget widget = null!;
        [Runtime] public SceneObject? current;

        public SceneObject transform => widget.Object;

        public void Show()
        {
            main.Active = true;
            current = null;
        }

        public void Show(Vector3 offset)
        {
            Show();
            transform.Position = offset;
        }

        public void Show(Vector3 offset, int width, int height)
        {
            Show(offset);
            widget.Size = Even(width, height);
        }

        public void Show(SceneObject target, float x_aspect, float y_aspect)
        {
            var size = SizeOf(target);
            Show(target, (int)(size.X * x_aspect), (int)(size.Y * y_aspect));
        }

        public void Show(SceneObject target, int width, int height)
        {
            main.Active = true;
            widget.Size = Even(width, height);
            current = target;
            Update();
        }

        public void Update()
        {
            if (main.Active && current != null) transform.Position = MiddleOf(current) - new Vector3(UITools.Half, 0);
        }

        public void Hide()
        {
            widget.Size = UsualSize;
            transform.Position = default;
            main.Active = false;
            current = null;
        }
    }

    /// <summary>
    /// Takes every tap but those on one place. A lesson waits for its widgets without limit, so a tap that closed
    /// their popup would leave the player before a screen that never answers again.
    /// </summary>
    [Record]
    public class FENCE
    {
        public Widget gap = null!;
        /// <summary>What cannot be tapped looks like it.</summary>
        public SceneObject shade = null!;

        Widget? _around;

        public void Show(Widget around, bool shaded = true)
        {
            _around = around;
            shade.Active = shaded;
            Update(open: false);
        }

        public void Hide()
        {
            _around = null;
            gap.Object.Active = false;
        }

        public void Update(bool open)
        {
            gap.Object.Active = !open && _around != null && _around.Object.ActiveInTree;
            if (!gap.Object.Active) return;
            gap.Size = _around!.Size;
            gap.Object.WorldPosition = _around.Object.WorldPosition;
        }
    }

    /// <summary>The board that says what to do.</summary>
    [Record]
    public class DESC
    {
        public SceneObject main = null!, board = null!;
        public Label label = null!;
        /// <summary>The places where it can stand, known by their names.</summary>
        public SceneObject[] pivot = [];

        public void Show(string text, string anchor)
        {
            if (Array.Find(pivot, place => place.Name == anchor) is { } chosen)
            {
                board.SetParent(chosen);
                board.ResetLocal();
            }
            label.Text = text;
            main.Active = true;
        }

        public void Hide() => main.Active = false;
    }

    /// <summary>An area that takes a tap for something in the town.</summary>
    [Record]
    public class CENTER_SELECT_EVENT
    {
        public Widget select = null!;
        [Runtime] public bool isOk;

        public Trigger trigger => select.Get<Trigger>()!;

        public void Play() => select.Object.Active = true;
        public void Stop() => select.Object.Active = false;
        public void SettingPos(float x, float y) => select.Object.Position = new(x, y, 0);
        public void SettingSize(int width, int height) => select.Size = new(width, height);

        public void SettingEvent(Action? tapped)
        {
            isOk = false;
            trigger.Click.Clear();
            if (tapped != null) trigger.Click.Add(tapped);
            trigger.Click.Add(() => isOk = true);
        }
    }
}
