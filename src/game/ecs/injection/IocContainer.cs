/*
 * Keeps one RegisteredObject for each registered type and makes instances from it on demand.
 * ResolveObject looks up the registration, GetInstance decides between the kept object and a new
 * one, and ResolveConstructorParameters calls back into ResolveObject, so a whole tree of
 * dependencies is built from the leaves up. Types have to be registered before something that
 * needs them is resolved.
 */
namespace ECS.Injection;

/// <summary>Makes the objects of registered types through their first public constructor, whose parameters it resolves too.</summary>
public sealed class IocContainer
{
    readonly Dictionary<Type, RegisteredObject> registeredObjects = [];

    /// <summary>
    /// Registering a type a second time throws ArgumentException, so ask IsRegistered first when in
    /// doubt.
    /// </summary>
    public void Register(Type typeToResolve, Type concreteType, LifeTime lifetime) =>
        registeredObjects.Add(typeToResolve, new(typeToResolve, concreteType, lifetime));
    public void Register<TTypeToResolve, TConcrete>(LifeTime lifetime) => Register(typeof(TTypeToResolve), typeof(TConcrete), lifetime);
    public bool IsRegistered(Type typeToResolve) => registeredObjects.ContainsKey(typeToResolve);

    public T Resolve<T>() => (T)ResolveObject(typeof(T));
    public object Resolve(Type type) => ResolveObject(type);

    public object ResolveObject(Type typeToResolve) => registeredObjects.TryGetValue(typeToResolve, out var registered)
        ? GetInstance(registered)
        : throw new TypeNotRegisteredException($"The type {typeToResolve.Name} has not been registered");

    public object GetInstance(RegisteredObject registeredObject)
    {
        // A Singleton is made on the first request and returned from then on, while PerInstance
        // makes a new object each time. The spread runs the lazy iterator to its end, so the
        // arguments exist before the constructor is called.
        if (registeredObject.Instance is null || registeredObject.Lifetime == LifeTime.PerInstance)
            registeredObject.CreateInstance([.. ResolveConstructorParameters(registeredObject)]);
        return registeredObject.Instance!;
    }

    public IEnumerable<object> ResolveConstructorParameters(RegisteredObject registeredObject)
    {
        // Reflection promises no order of constructors, so sorting by token makes the choice
        // repeatable. A type without a public constructor makes First throw.
        var first = registeredObject.ConcreteType.GetConstructors().OrderBy(constructor => constructor.MetadataToken).First();
        foreach (var parameter in first.GetParameters()) yield return ResolveObject(parameter.ParameterType);
    }
}

public sealed class RegisteredObject(Type typeToResolve, Type concreteType, LifeTime lifetimeType)
{
    public Type TypeToResolve { get; set; } = typeToResolve;
    public Type ConcreteType { get; set; } = concreteType;
    /// <summary>The object made last.</summary>
    public object? Instance { get; set; }
    public LifeTime Lifetime { get; set; } = lifetimeType;

    public void CreateInstance(params object[] args) => Instance = Activator.CreateInstance(ConcreteType, args);
}

sealed class TypeNotRegisteredException(string? message = null, Exception? inner = null) : Exception(message, inner);
