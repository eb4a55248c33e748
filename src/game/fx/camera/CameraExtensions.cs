using Engine;

/// <summary>Which layers a camera shows, by mask or by the layer's name.</summary>
public static class CameraExtensions
{
    public static void LayerCullingShow(this Camera camera, uint layerMask) => camera.Mask |= layerMask;
    public static void LayerCullingHide(this Camera camera, uint layerMask) => camera.Mask &= ~layerMask;
    public static void LayerCullingToggle(this Camera camera, uint layerMask) => camera.Mask ^= layerMask;
    public static bool LayerCullingIncludes(this Camera camera, uint layerMask) => (int)(camera.Mask & layerMask) > 0;

    public static void LayerCullingToggle(this Camera camera, uint layerMask, bool isOn)
    {
        if (isOn == camera.LayerCullingIncludes(layerMask)) return;
        camera.Mask = isOn ? camera.Mask | layerMask : camera.Mask & ~layerMask;
    }

    public static void LayerCullingShow(this Camera camera, string layer) => camera.LayerCullingShow(Layers.Mask(layer));
    public static void LayerCullingHide(this Camera camera, string layer) => camera.LayerCullingHide(Layers.Mask(layer));
    public static void LayerCullingToggle(this Camera camera, string layer) => camera.LayerCullingToggle(Layers.Mask(layer));
    public static void LayerCullingToggle(this Camera camera, string layer, bool isOn) => camera.LayerCullingToggle(Layers.Mask(layer), isOn);
    public static bool LayerCullingIncludes(this Camera camera, string layer) => camera.LayerCullingIncludes(Layers.Mask(layer));
}
