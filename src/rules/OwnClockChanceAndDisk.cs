using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Rules;

/// <summary>A journey repeats exactly only while the game asks the engine for the time, for chance and for its files.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class OwnClockChanceAndDisk : DiagnosticAnalyzer
{
    const string Guarded = "Sunmere.Game";

    static readonly DiagnosticDescriptor Rule = new("SUN002", "The game reads the machine's clock, chance or disk",
        "'{0}' does not repeat in a journey: ask {1}", "Correctness", DiagnosticSeverity.Error, true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(Look, OperationKind.Invocation, OperationKind.PropertyReference, OperationKind.ObjectCreation);
    }

    static void Look(OperationAnalysisContext context)
    {
        if (context.Compilation.AssemblyName != Guarded) return;
        ISymbol? used = context.Operation switch
        {
            IInvocationOperation call => call.TargetMethod,
            IPropertyReferenceOperation property => property.Property,
            IObjectCreationOperation creation => creation.Constructor,
            _ => null,
        };
        if (used?.ContainingType is not { } type || !IsOfSystem(type.ContainingNamespace)) return;
        if (Instead(type.Name, used) is { } instead)
            context.ReportDiagnostic(Diagnostic.Create(Rule, context.Operation.Syntax.GetLocation(), $"{type.Name}.{used.Name}", instead));
    }

    static bool IsOfSystem(INamespaceSymbol? space) =>
        space != null && (space.Name == "System" || IsOfSystem(space.ContainingNamespace));

    static string? Instead(string type, ISymbol member) => (type, member.Name) switch
    {
        ("DateTime" or "DateTimeOffset", "Now" or "UtcNow" or "Today") => "Time",
        ("Environment", "TickCount" or "TickCount64") or ("Stopwatch", _) => "Time",
        ("Random", ".ctor") when member is IMethodSymbol { Parameters.Length: 0 } => "Dice",
        ("Random", "Shared") or ("Guid", "NewGuid") or ("RandomNumberGenerator", _) => "Dice",
        ("File" or "Directory" or "FileInfo" or "DirectoryInfo" or "FileStream", _) => "Storage",
        _ => null,
    };
}
