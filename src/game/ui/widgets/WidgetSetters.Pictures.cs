using Engine;

public static partial class WidgetSetters
{
    const float Thinnest = .01f;

    static float Gauge(float full, float value, float max) => MathF.Max(Thinnest, MathF.Min(full, value / max * full));

    extension<T>(T self) where T : INamedWidgets
    {
        public Sprite? GetSprite(string key) => self.Named.Find<Sprite>(key);
        public int GetImageDepth(string key) => self.GetSprite(key)?.Depth ?? int.MinValue;
        public T FindImage(string key, Action<Sprite?>? callback)
        {
            callback?.Invoke(self.GetSprite(key));
            return self;
        }

        public T SetImage(string key, string? name, bool pixelPerfect = false) => self.SetAtlasImage(key, name, pixelPerfect);
        public T SetImage(string key, int index, string? name, bool pixelPerfect = false) => self.SetImage(key + index, name, pixelPerfect);
        public T SetAtlasImage(string key, string? name, bool pixelPerfect = false)
        {
            UIAtlasManager.Instance.Set(self.Target<T, Sprite>(key), name, pixelPerfect);
            return self;
        }
        public T SetAtlasImage(string key, int index, string? name, bool pixelPerfect = false) => self.SetAtlasImage(key + index, name, pixelPerfect);

        public T SetImageColor(string key, Color color) => self.With<T, Sprite>(key, sprite => sprite.Color = color);
        public T SetImageColor(string key, int index, Color color) => self.SetImageColor(key + index, color);
        public T SetImageEffectColor(string key, Color color) =>
            self.With<T, Sprite>(key, sprite => sprite.Get<UISpriteEffect>()?.mEffectColor = color);
        public T SetImageAlpha(string key, float alpha) => self.With<T, Sprite>(key, sprite => sprite.Alpha = alpha);
        public T SetImageAlpha(string key, int index, float alpha) => self.SetImageAlpha(key + index, alpha);
        public T SetImageVisible(string key, bool visible) => self.SetImageAlpha(key, visible ? 1 : 0);
        public T SetImageVisible(string key, int index, bool visible) => self.SetImageVisible(key + index, visible);
        public T SetImageDepth(string key, int depth) => self.With<T, Sprite>(key, sprite => sprite.Depth = depth);
        public T SetImageDepth(string key, int index, int depth) => self.SetImageDepth(key + index, depth);
        public T SetImageGray(string key, bool gray) => self.With<T, Sprite>(key, sprite => sprite.Grey = gray);
        public T SetImageGray(string key, int index, bool gray) => self.SetImageGray(key + index, gray);
        public T SetImageBright(string key, bool bright) => self.With<T, Sprite>(key, sprite => sprite.Bright = bright);
        public T SetImageBright(string key, int index, bool bright) => self.SetImageBright(key + index, bright);
        public T SetImageEnable(string key, bool enabled) => self.With<T, Sprite>(key, sprite => sprite.Enabled = enabled);
        public T SetImageFill(string key, float amount) => self.With<T, Sprite>(key, sprite => sprite.Amount = amount);

        public T SetImageWidgetWidth(string key, int width) => self.With<T, Sprite>(key, sprite => sprite.Width = width);
        public T SetImageWidgetHeight(string key, int height) => self.With<T, Sprite>(key, sprite => sprite.Height = height);
        public T SetImageSize(string key, float width, float height) =>
            self.With<T, Sprite>(key, sprite => sprite.Size = new((int)width, (int)height));
        public T SetImageSize(string key, int index, float width, float height) => self.SetImageSize(key + index, width, height);
        public T SetImageWidthByLabel(string image, string label, int extra) =>
            self.Target<T, Label>(label) is { } text ? self.SetImageWidgetWidth(image, text.Width + extra) : self;

        // These scale the object, whatever the widget's size.
        public T SetImageScale(string key, float factor) => self.With<T, Sprite>(key, sprite => sprite.Object.Scale *= factor);
        public T SetImageWidth(string key, float value) =>
            self.With<T, Sprite>(key, sprite => sprite.Object.Scale = sprite.Object.Scale with { X = value });
        public T SetImageHeight(string key, float value) =>
            self.With<T, Sprite>(key, sprite => sprite.Object.Scale = sprite.Object.Scale with { Y = value });

        /// <summary>A gauge by scale: <paramref name="width"/> when full, switched off when empty.</summary>
        public T SetImageWidth(string key, float width, float value, float max, bool tween) => self.With<T, Sprite>(key, sprite =>
        {
            sprite.Object.Active = value >= 1;
            var scale = sprite.Object.Scale with { X = value < 1 ? Thinnest : Gauge(width, value, max) };
            if (tween && value >= 1) TweenScale.Begin(sprite.Object, .3f, scale);
            else sprite.Object.Scale = scale;
        });

        public T SetImageHeight(string key, float height, float value, float max) =>
            value > 0 ? self.SetActive(key, true).SetImageHeight(key, Gauge(height, value, max)) : self.SetActive(key, false);

        public T SetTexture(string key, string name) => self.With<T, Picture>(key, picture => TexturePool.Instance.Set(picture, name));
        public T SetTexture(string key, Texture? texture, bool pixelPerfect = false) => self.With<T, Picture>(key, picture =>
        {
            picture.Texture = texture;
            if (pixelPerfect) UIAtlasManager.MakePixelPerfect(picture);
        });
        public T SetTexture(string key, int index, Texture? texture) => self.SetTexture(key + index, texture);
        public T SetTextureDepth(string key, int depth) => self.With<T, Picture>(key, picture => picture.Depth = depth);
        public T SetTextureDepth(string key, int index, int depth) => self.SetTextureDepth(key + index, depth);
        public T SetTextureAlpha(string key, float alpha) => self.With<T, Picture>(key, picture => picture.Alpha = alpha);
        public T SetTextureAlpha(string key, int index, float alpha) => self.SetTextureAlpha(key + index, alpha);
        public T SetTextureVisible(string key, bool visible) => self.SetTextureAlpha(key, visible ? 1 : 0);
        public T SetTextureVisible(string key, int index, bool visible) => self.SetTextureVisible(key + index, visible);
        public T SetTextureFill(string key, float amount) => self.With<T, Picture>(key, picture => picture.Amount = amount);
    }
}
