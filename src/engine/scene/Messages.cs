using System.Reflection;

namespace Engine;

/// <summary>
/// Calls component methods by name. Every component of the object that has the method runs it, private and inherited ones
/// included; none is no error. The overload is chosen by the number of arguments, then by their types; a method without
/// parameters takes a message with an argument, and one with a parameter gets its default when none is given.
/// </summary>
public static class Messages
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    sealed class Method(MethodInfo info)
    {
        public readonly MethodInfo Info = info;
        public readonly Type[] Types = [.. info.GetParameters().Select(p => p.ParameterType)];
        public readonly MethodInvoker Invoker = MethodInvoker.Create(info);
    }

    static readonly Dictionary<(Type, string), Method[]> Known = [];

    /// <summary>Sends a message to the components of one object, never to its children or parents; tells whether any took it.</summary>
    public static bool Send(this SceneObject target, string method, params ReadOnlySpan<object?> arguments)
    {
        if (target == null) return false;
        bool any = false;
        var components = target.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (Pick(components[i].GetType(), method, arguments) is not { } found) continue;
            any = true;
            try { Invoke(components[i], found, arguments); }
            catch (Exception e) { Log.Error(e, $"{target.Path}: {method}"); }
        }
        return any;
    }

    /// <summary>Sends a message to the object and everything below it, inactive objects included.</summary>
    public static void Broadcast(this SceneObject target, string method, params ReadOnlySpan<object?> arguments)
    {
        if (target.Unbuilt) return;     // nobody is in there yet
        target.Send(method, arguments);
        for (int i = 0; i < target.Children.Count; i++) target.Children[i].Broadcast(method, arguments);
    }

    /// <summary>Calls one component's method and gives back its result; null when it has no such method.</summary>
    public static object? Call(Component component, string method, params ReadOnlySpan<object?> arguments) =>
        Pick(component.GetType(), method, arguments) is { } found ? Invoke(component, found, arguments) : null;

    /// <summary>Whether a class has a method of this name, whatever it takes.</summary>
    public static bool Answers(Type type, string method) => Named(type, method).Length > 0;

    /// <summary>Whether a class has a method of this name that accepts these arguments.</summary>
    public static bool Takes(Type type, string method, params ReadOnlySpan<object?> arguments) => Pick(type, method, arguments) is not null;

    static object? Invoke(object on, Method method, ReadOnlySpan<object?> arguments)
    {
        var types = method.Types;
        if (types.Length == 0) return method.Invoker.Invoke(on);
        var first = Fit(arguments.Length > 0 ? arguments[0] : null, types[0]);
        if (types.Length == 1) return method.Invoker.Invoke(on, first);
        return method.Invoker.Invoke(on, first, Fit(arguments.Length > 1 ? arguments[1] : null, types[1]));
    }

    static Method[] Named(Type type, string name)
    {
        if (Known.TryGetValue((type, name), out var found)) return found;
        var all = new List<Method>();
        for (var at = type; at != null && at != typeof(Component) && at != typeof(object); at = at.BaseType)
            foreach (var info in at.GetMethods(Own))
                if (info.Name == name && info.GetParameters().Length <= 2 && !info.IsGenericMethodDefinition
                    && !all.Exists(m => m.Info.GetBaseDefinition() == info.GetBaseDefinition()))
                    all.Add(new(info));
        return Known[(type, name)] = [.. all];
    }

    // Of the methods that accept the arguments, the one with the nearest number of parameters, then the nearest types.
    static Method? Pick(Type type, string name, ReadOnlySpan<object?> arguments)
    {
        Method? best = null;
        int least = Never;
        foreach (var method in Named(type, name))
        {
            int far = 100 * Math.Abs(method.Types.Length - arguments.Length);
            for (int i = 0; i < Math.Min(method.Types.Length, arguments.Length) && far < least; i++) far += Distance(arguments[i], method.Types[i]);
            if (far < least) (best, least) = (method, far);
        }
        return best;
    }

    const int Never = 1_000_000;

    static int Distance(object? argument, Type want)
    {
        if (argument == null) return want.IsValueType && Nullable.GetUnderlyingType(want) == null ? Never : 0;
        var type = argument.GetType();
        if (type == want) return 0;
        if (want.IsAssignableFrom(type)) return want == typeof(object) ? 9 : 1;
        if (argument is int && want == typeof(long)) return 2;
        if (argument is int && (want == typeof(float) || want.IsEnum)) return 3;
        if (argument is SceneObject o && typeof(Component).IsAssignableFrom(want)) return o.Get(want) is null ? Never : 4;
        if (argument is Component && want == typeof(SceneObject)) return 4;
        return Never;
    }

    static object? Fit(object? argument, Type want)
    {
        if (argument == null) return want.IsValueType ? Activator.CreateInstance(want) : null;
        if (want.IsInstanceOfType(argument)) return argument;
        return argument switch
        {
            int i when want == typeof(long) => (long)i,
            int i when want == typeof(float) => (float)i,
            int i when want.IsEnum => Enum.ToObject(want, i),
            SceneObject o => o.Get(want),
            Component c => c.Object,
            _ => argument,
        };
    }
}
