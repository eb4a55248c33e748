namespace Engine;

/// <summary>The models that are enabled.</summary>
static class Scenery
{
    static readonly HashSet<Model> All = [];

    public static void Add(Model model) => All.Add(model);
    public static void Remove(Model model) => All.Remove(model);
}
