using System.Reflection;

namespace CLI;

/// <summary>Makes a public static method of a group a command.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class Bind : Attribute;

public abstract class IExecuter
{
    public Result Execute(Command cmd) => ExecuteFrom(cmd, 0);
    public abstract Result ExecuteFrom(Command cmd, int argFrom);
}

/// <summary>Hands a command to the group that its first word names. Names are matched with their case.</summary>
public sealed class Executer : IExecuter
{
    readonly Dictionary<string, IExecuter> _executers = [];

    public Executer Bind(Type t)
    {
        if (!t.IsClass) throw new ArgumentException("Cannot bind: " + t.Name);
        _executers[t.Name] = new ClassExecuter(t);
        return this;
    }

    public override Result ExecuteFrom(Command cmd, int argFrom)
    {
        string name = cmd.Word(argFrom, "group");
        var group = _executers.GetValueOrDefault(name) ?? throw new ArgumentException($"There is no group '{name}'");
        return group.ExecuteFrom(cmd, argFrom + 1);
    }
}

/// <summary>Runs the commands of one group, with the words that follow as their arguments.</summary>
public sealed class ClassExecuter : IExecuter
{
    readonly Dictionary<string, MethodInfo> _delegates = [];

    public ClassExecuter(Type group)
    {
        foreach (var method in CommandsOf(group))
        {
            if (!method.IsStatic) throw new ArgumentException("Binding none static method.");
            if (method.ReturnType != typeof(void) && method.ReturnType != typeof(Result))
                throw new ArgumentException("Wrong return type. You should return void or CLI.Result");
            _delegates.Add(method.Name, method);
        }
    }

    /// <summary>In the order of their declaration.</summary>
    public static IEnumerable<MethodInfo> CommandsOf(Type group) =>
        group.GetMethods().Where(method => method.IsDefined(typeof(Bind))).OrderBy(method => method.MetadataToken);

    public override Result ExecuteFrom(Command cmd, int argFrom)
    {
        string name = cmd.Word(argFrom, "command");
        var method = _delegates.GetValueOrDefault(name) ?? throw new ArgumentException($"There is no command '{name}'");
        var arguments = Array.ConvertAll(method.GetParameters(), parameter =>
            Parse(cmd.Word(argFrom + 1 + parameter.Position, $"argument '{parameter.Name}'"), parameter.ParameterType));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null) as Result?
            ?? Result.Success();
    }

    static object Parse(string word, Type type) => Type.GetTypeCode(type) switch
    {
        TypeCode.String => word,
        TypeCode.Int32 when !type.IsEnum => int.Parse(word),
        TypeCode.Boolean => bool.Parse(word),
        TypeCode.Single => float.Parse(word),
        TypeCode.Double => double.Parse(word),
        _ => throw new ArgumentException("Parsing argument failed: " + word),
    };
}
