/*
 * Makes entities from a template in two ways. Instantiate creates bare entities and has the
 * template's wrappers add their values to them. InstantiateWithGameObject copies the scene object
 * and binds the copy to an empty entity, which the copy's own wrappers then fill through
 * SetEntity. Both go through LinkOf, so a template without a GameObjectEntity throws before
 * anything is made.
 */
using System.Numerics;
using Engine;

namespace ECS;

public sealed class InstantiateGameObjectException(string message) : Exception(message);

/// <summary>A manager that also makes entities from templates: scene objects with a <see cref="GameObjectEntity"/> and wrappers.</summary>
[InjectableDependency(LifeTime.Singleton)]
public class VexaEntityManager : EntityManager
{
    /// <summary>An entity with copies of the template's components, and no scene object.</summary>
    public Entity Instantiate(SceneObject template)
    {
        var one = new NativeArray<Entity>(1);
        Instantiate(template, one);
        return one[0];
    }

    public void Instantiate(SceneObject template, NativeArray<Entity> entityArray)
    {
        // The entities all exist before the first component is added. With 3 wrappers and 10
        // entities, AddComponentToEntity runs 30 times. A disabled wrapper of a class component
        // adds nothing, but one of a value component still does.
        var wrappers = LinkOf(template).GetComponents();
        for (int i = 0; i < entityArray.Length; i++) entityArray[i] = CreateEntity();
        foreach (var wrapper in wrappers)
            foreach (var entity in entityArray) wrapper.AddComponentToEntity(entity, this);
    }

    /// <summary>A copy of the template, bound to a new entity.</summary>
    public SceneObject InstantiateWithGameObject(SceneObject template, SceneObject? parent = null, bool instantiateInWorldSpace = false) =>
        instantiateInWorldSpace
            ? InstantiateWithGameObject(template, template.WorldPosition, template.WorldRotation, parent)
            : Bind(Copy(template, parent));

    public SceneObject InstantiateWithGameObject(SceneObject template, Vector3 position, Quaternion rotation, SceneObject? parent = null)
    {
        // The copy is placed before it is bound, so wrappers and onInitialized callbacks see the
        // final position.
        var copy = Copy(template, parent);
        copy.WorldPosition = position;
        copy.WorldRotation = rotation;
        return Bind(copy);
    }

    public void InstantiateWithGameObject(SceneObject template, NativeArray<Entity> entityArray, NativeArray<SceneObject> gameObjectArray)
    {
        // Checked before the loop, so unequal lengths leave no objects or entities behind.
        if (entityArray.Length != gameObjectArray.Length)
            throw new InstantiateGameObjectException("entityArray and gameObjectArray must be the same size");
        for (int i = 0; i < entityArray.Length; i++)
        {
            gameObjectArray[i] = InstantiateWithGameObject(template);
            entityArray[i] = LinkOf(gameObjectArray[i]).Entity;
        }
    }

    static SceneObject Copy(SceneObject template, SceneObject? parent) => LinkOf(template).Object.Copy(parent);

    SceneObject Bind(SceneObject copy)
    {
        // LinkOf is evaluated before CreateEntity, so a failure there leaves no stray entity.
        LinkOf(copy).SetEntity(CreateEntity(), this);
        return copy;
    }

    static GameObjectEntity LinkOf(SceneObject template) => template.Get<GameObjectEntity>()
        ?? throw new InstantiateGameObjectException($"{template.Name} cant be instantiate without {nameof(GameObjectEntity)} component");
}
