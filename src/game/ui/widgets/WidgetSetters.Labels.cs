using Engine;

public static partial class WidgetSetters
{
    extension<T>(T self) where T : INamedWidgets
    {
        public Label? GetText(string key) => self.Named.Find<Label>(key);
        public int GetTextWidth(string key) => self.GetText(key)?.Width ?? 0;
        public T FindText(string key, Action<Label?>? callback)
        {
            callback?.Invoke(self.GetText(key));
            return self;
        }

        // Counters are set in every frame, so this one makes no closure.
        public T SetText(string key, string? text)
        {
            if (self.Target<T, Label>(key) is not { } label) return self;
            if (label.Get<UICountdown>() is { } countdown) countdown.Stop();
            if (label.Get<Localize>() is { } fromLayout) fromLayout.Key = "";       // or it would put its own text back
            label.Text = text ?? "";
            return self;
        }
        /// <summary>A text by its key, which follows when the player chooses another language.</summary>
        public T SetTextKey(string key, string textKey) =>
            self.With<T, Label>(key, label => label.Object.GetOrAdd<Localize>().Key = textKey);
        public T SetText(string key, int index, string? text) => self.SetText(key + index, text);
        public T SetText(string key, long value) => self.SetText(key, self.Format(value));
        public T SetText(string key, int index, long value) => self.SetText(key + index, value);
        public T SetText(string key, string text, int count) => self.SetText(key, text + count);
        public T SetText(string key, int index, string text, int count) => self.SetText(key + index, text, count);

        /// <summary>"3/5" with the first number red while it is too small, else green.</summary>
        public T SetText(string key, int index, int value, int max) =>
            self.SetText(key + index, $"{(value < max ? "[FF4800]" : "[4CFA17]")}{value}[-]/{max}");

        public T SetTextPlus(string key, int value) => self.SetText(key, value < 1 ? "" : "+" + self.Format(value));
        public T SetPlusText(string key, int value) => self.SetText(key, value < 1 ? "" : $"+{value:#,#}");
        public T AddText(string key, string text) => self.With<T, Label>(key, label => label.Text += text);
        public T AddText(string key, int index, string text) => self.AddText(key + index, text);
        public T AddText(string key, int value) => self.AddText(key, self.Format(value));

        public T SetTextColor(string key, Color color) => self.With<T, Label>(key, label => label.Color = color);
        public T SetTextColor(string key, int index, Color color) => self.SetTextColor(key + index, color);
        public T SetTextAlpha(string key, float alpha) => self.With<T, Label>(key, label => label.Alpha = alpha);
        public T SetTextAlpha(string key, int index, float alpha) => self.SetTextAlpha(key + index, alpha);
        public T SetTextVisible(string key, bool visible) => self.SetTextAlpha(key, visible ? 1 : 0);
        public T SetTextVisible(string key, int index, bool visible) => self.SetTextVisible(key + index, visible);
        public T SetTextEffectColor(string key, Color color) => self.With<T, Label>(key, label => label.EffectColor = color);
        public T SetTextSize(string key, int size) => self.With<T, Label>(key, label => label.FontSize = size);
        public T SetTextSymbolUse(string key, bool use) => self.With<T, Label>(key, label => label.Symbols = use);
    }
}
