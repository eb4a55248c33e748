using Engine;

/// <summary>
/// What can be done to a widget by its name. Forms with an index mean the name with that number appended. "Visible" is alpha 1 or 0:
/// the object stays active and keeps its room.
/// </summary>
public static partial class WidgetSetters
{
    public static UIWidgetHelper GetWidgetHelper(this SceneObject obj) => obj.Get<UIWidgetHelper>() ?? obj.Add<UIWidgetHelper>().Generator();

    static TPart? Target<T, TPart>(this T self, string key) where T : INamedWidgets where TPart : class =>
        self.MayLack ? self.Named.Find<TPart>(key) : self.Named.Need<TPart>(key);

    static T With<T, TPart>(this T self, string key, Action<TPart> change) where T : INamedWidgets where TPart : class
    {
        if (self.Target<T, TPart>(key) is { } part) change(part);
        return self;
    }

    extension<T>(T self) where T : INamedWidgets
    {
        /// <summary>The setters that follow in the chain may find nothing.</summary>
        public OptionalWidgets Optional => new(self);

        public SceneObject? GetObject(string key) => self.Named.Find(key);
        public SceneObject? GetObject(string key, int index) => self.Named.Find(key + index);
        public Widget? GetWidget(string key) => self.Named.Find<Widget>(key);

        public T SetActive(string key, bool active) => self.With<T, Widget>(key, widget => widget.Object.Active = active);
        public T SetActive(string key, int index, bool active) => self.SetActive(key + index, active);
        public T SetDepth(string key, int depth) => self.With<T, Widget>(key, widget => widget.Depth = depth);
        public T PlayTween(string key) => self.With<T, Tween>(key, tween => tween.PlayFromStart());
        public T PlayTween(string key, int index) => self.PlayTween(key + index);

        public T SetWidgetAlpha(string key, float alpha) => self.With<T, Widget>(key, widget => widget.Alpha = alpha);
        public T SetWidgetAlpha(string key, int index, float alpha) => self.SetWidgetAlpha(key + index, alpha);
        public T SetWidgetVisible(string key, bool visible) => self.SetWidgetAlpha(key, visible ? 1 : 0);
        public T SetWidgetVisible(string key, int index, bool visible) => self.SetWidgetVisible(key + index, visible);
        public T SetPanelAlpha(string key, float alpha) => self.With<T, Panel>(key, panel => panel.Alpha = alpha);
        public T SetPanelAlpha(string key, int index, float alpha) => self.SetPanelAlpha(key + index, alpha);
        public T SetGridReposition(string key) => self.With<T, Flow>(key, flow => flow.LayoutNow());

        public SceneObject? GetButton(string key) => self.Named.Find(key);
        public T SetButtonVisible(string key, bool visible) => self.With<T, Widget>(key, widget => widget.Object.Active = visible);
        public T SetListener(string key, Action callback) => self.With<T, Trigger>(key, button => button.Click.Set(callback));
        public T AddListener(string key, Action callback) => self.With<T, Trigger>(key, button => button.Click.Add(callback));
        public T ClearListener(string key) => self.With<T, Trigger>(key, button => button.Click.Clear());
        public T SetButtonMessageTarget(string key, SceneObject target) => self.With<T, ButtonMessage>(key, message => message.Target = target);
        public T SetButton(string key, SceneObject target) => self.SetButtonMessageTarget(key, target);

        /// <summary>A click calls this method of the target, with the button's object.</summary>
        public T SetButton(string key, string functionName, SceneObject target) => self.With<T, HitArea>(key, button =>
        {
            var message = button.Object.GetOrAdd<ButtonMessage>();
            message.Target = target;
            message.Method = functionName;
        });

        public T SetButtonEnable(string key, bool enable)
        {
            if (self.Named.Find<UIButtonEnable>(key) is not { } look) return self.SetButtonEnable2(key, enable);
            look.Switch(enable);
            self.Optional.SetButtonEnable2(key, enable);
            return self;
        }
        public T SetButtonEnable2(string key, bool enable) => self.With<T, Button>(key, button => button.ButtonEnable(enable));

        public T SetSlider(string key, int value, int max, bool zero_hide = false) =>
            self.SetSlider(key, value < 1 ? 0 : value / (float)max, zero_hide);
        public T SetSlider(string key, float fraction, bool zero_hide = false)
        {
            if (zero_hide) self.SetSliderAlpha(key, fraction > 0 ? 1 : 0);
            if (self.Target<T, Slider>(key) is not { } slider) return self;
            if (slider.Get<UICountdown>() is { } countdown) countdown.Stop();
            slider.Value = fraction;
            return self;
        }
        public T SetSliderStep(string key, int count) => self.With<T, Slider>(key, slider => slider.Steps = count);
        public T SetSliderAlpha(string key, float alpha) => self.SetWidgetAlpha(key, alpha);
        public T SetSliderColor(string key, Color color) => self.SetImageColor(key, color);
        public T SetSliderSprite(string key, string name) => self.SetImage(key, name);
    }
}
