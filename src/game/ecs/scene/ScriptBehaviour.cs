using Engine;

namespace ECS;

/// <summary>A scene component whose marked fields are filled when it wakes. An override of Awake calls this one first.</summary>
public class ScriptBehaviour : Component
{
    protected override void Awake() => InjectionManager.ResolveDependency(this);
}
