using ECS;

namespace TOWN.ECS;

/// <summary>Replaces one component by another on every entity whose time has come.</summary>
public abstract class TimerSystem<TRunning, TDone> : ComponentSystem where TRunning : IComponent where TDone : struct, IComponent
{
    readonly List<Entity> removes = [];

    protected abstract long EndOf(Entity entity);

    protected void SwapDue(ComponentArray<TRunning> running, long now)
    {
        for (int i = 0; i < running.Length; i++)
            if (EndOf(running.GetEntity(i)) <= now) removes.Add(running.GetEntity(i));
        try
        {
            foreach (var entity in removes)
            {
                // A listener of an earlier one may have ended this entity and given its id to something that has only just begun.
                if (!running.Contains(entity) || EndOf(entity) > now) continue;
                EntityManager.RemoveComponentImmediate<TRunning>(entity);
                EntityManager.AddComponent(entity, new TDone());
            }
        }
        finally
        {
            removes.Clear();
        }
    }
}
