using System.Reflection;

namespace Sunmere;

/// <summary>
/// A static method of the program that bears a mark. Words, checks, shots, benches and the steps of journeys are all found this way, so a
/// new one is a new method and nothing else.
/// </summary>
sealed record Marked<T>(T Mark, MethodInfo Method) where T : Attribute
{
    public static readonly List<Marked<T>> All =
    [
        .. from type in typeof(Marked<T>).Assembly.GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
           from mark in method.GetCustomAttributes<T>()
           select new Marked<T>(mark, method),
    ];

    /// <summary>Calls the method with as many of the arguments as it takes.</summary>
    public TResult Call<TResult>(params object?[] arguments) =>
        (TResult)Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments[..Method.GetParameters().Length], null)!;

    public void Call(params object?[] arguments) => Call<object?>(arguments);
}

/// <summary>What the program cannot do, or a journey did not find, in a sentence for whoever asked.</summary>
sealed class Refusal(string sentence) : Exception(sentence);
