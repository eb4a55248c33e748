using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Lets go of its object some seconds after each time it appears.</summary>
public abstract class TimedRelease : Component
{
    public float time = 1;

    protected abstract void Release();

    protected override void OnEnable() => StartRoutine(Timer());
    protected override void OnDisable() => StopRoutines();

    IEnumerator Timer()
    {
        yield return time;
        Release();
    }
}

public class DelayDestroy : TimedRelease
{
    protected override void Release() => Object.Destroy();
}

public class DelayPoolDestroy : TimedRelease
{
    protected override void Release()
    {
        if (GameObjectPool.Instance != null) GameObjectPool.Instance.Destroy(Object);
    }
}

/// <summary>Switches the object off, back at the place where it appeared.</summary>
public class DelayInactive : TimedRelease
{
    Vector3 position;
    Quaternion rotation;

    protected override void OnEnable()
    {
        position = Object.WorldPosition;
        rotation = Object.WorldRotation;
        base.OnEnable();
    }

    protected override void Release() => (Object.WorldPosition, Object.WorldRotation, Object.Active) = (position, rotation, false);
}
