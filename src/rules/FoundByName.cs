using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Rules;

/// <summary>
/// Some private members are found by reflection, and the compiler takes them for unused: those that bear a mark, and a
/// component's handlers and routines, which layouts, messages and tables call by name.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FoundByName : DiagnosticSuppressor
{
    static readonly SuppressionDescriptor Unused = new("SUN101", "IDE0051", "It is found by its mark or its name.");

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions => ImmutableArray.Create(Unused);

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var finding in context.ReportedDiagnostics)
        {
            var tree = finding.Location.SourceTree!;
            var declaration = tree.GetRoot(context.CancellationToken).FindNode(finding.Location.SourceSpan);
            var member = context.GetSemanticModel(tree).GetDeclaredSymbol(declaration, context.CancellationToken);
            if (member != null && (member.GetAttributes().Any() || IsHandler(member)))
                context.ReportSuppression(Suppression.Create(Unused, finding));
        }
    }

    static bool IsHandler(ISymbol member)
    {
        if (member is not IMethodSymbol { IsStatic: false } method || !(method.ReturnsVoid || method.ReturnType.Name == "IEnumerator")) return false;
        for (var type = member.ContainingType; type != null; type = type.BaseType)
            if (type.Name == "Component" && type.ContainingNamespace.Name == "Engine") return true;
        return false;
    }
}
