using System.Numerics;
using ECS;
using Engine;

namespace TOWN.ECS;

public struct Billboard(SceneObject _transform, Vector3 _offset) : IComponent
{
    public SceneObject transform = _transform;
    public Vector3 offset = _offset;
}

/// <summary>Has no work: billboards turn themselves when the camera does.</summary>
public class BillboardSystem : ComponentSystem;
