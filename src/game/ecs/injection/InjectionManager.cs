using System.Reflection;
using ECS.Extensions;
using ECS.Injection;

namespace ECS;

/// <summary>The one container of the run. Through it everything in the town gets the same entity manager.</summary>
public static class InjectionManager
{
    static readonly IocContainer iocContainer = new();
    static readonly Dictionary<Type, FieldInfo[]> Dependencies = [];

    static InjectionManager() => iocContainer.Register<TOWN.ECS.EntityManager, TOWN.ECS.EntityManager>(LifeTime.Singleton);

    public static IocContainer Container => iocContainer;

    public static T CreateObject<T>() => (T)CreateObject(typeof(T));

    /// <summary>The registered object of a type, or a new one when it has no registration, with its marked fields filled.</summary>
    public static object CreateObject(Type type)
    {
        if (!iocContainer.IsRegistered(type)) iocContainer.Register(type, type, LifeTime.PerInstance);
        var made = iocContainer.ResolveObject(type);
        ResolveDependency(made);
        return made;
    }

    /// <summary>Fills the empty fields that are marked <see cref="InjectDependencyAttribute"/>, those of base classes too.</summary>
    public static void ResolveDependency(object obj)
    {
        var type = obj.GetType();
        if (!Dependencies.TryGetValue(type, out var fields)) Dependencies[type] = fields = [.. type.FieldsMarked<InjectDependencyAttribute>()];
        foreach (var field in fields)
            if (field.GetValue(obj) is null) field.SetValue(obj, iocContainer.ResolveObject(field.FieldType));
    }
}
