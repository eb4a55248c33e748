using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Rules;

/// <summary>
/// A destroyed scene object or component equals null, but only == and != know that. This reports <c>?.</c>, <c>??</c>, <c>??=</c>
/// and null patterns on a kept reference to one. What a call has just returned is alive or really null, so there they are fine.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class DestroyedObjects : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new("SUN001", "A destroyed object is not null to this operator",
        "'{0}' may hold a destroyed object, which {1} takes for a living one: compare it with == or !=", "Correctness", DiagnosticSeverity.Error, true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSyntaxNodeAction(c => Look(c, ((ConditionalAccessExpressionSyntax)c.Node).Expression, "?."), SyntaxKind.ConditionalAccessExpression);
        context.RegisterSyntaxNodeAction(c => Look(c, ((BinaryExpressionSyntax)c.Node).Left, "??"), SyntaxKind.CoalesceExpression);
        context.RegisterSyntaxNodeAction(c => Look(c, ((AssignmentExpressionSyntax)c.Node).Left, "??="), SyntaxKind.CoalesceAssignmentExpression);
        context.RegisterSyntaxNodeAction(c =>
        {
            var test = (IsPatternExpressionSyntax)c.Node;
            if (TestsForNull(test.Pattern)) Look(c, test.Expression, "is");
        }, SyntaxKind.IsPatternExpression);
    }

    static bool TestsForNull(PatternSyntax pattern) => pattern switch
    {
        UnaryPatternSyntax not => TestsForNull(not.Pattern),
        ConstantPatternSyntax constant => constant.Expression.IsKind(SyntaxKind.NullLiteralExpression),
        RecursivePatternSyntax recursive => recursive.Type == null,
        _ => false,
    };

    static void Look(SyntaxNodeAnalysisContext context, ExpressionSyntax kept, string how)
    {
        while (kept is ParenthesizedExpressionSyntax inner) kept = inner.Expression;
        if (kept is not (IdentifierNameSyntax or MemberAccessExpressionSyntax or MemberBindingExpressionSyntax or ElementAccessExpressionSyntax)) return;
        for (var type = context.SemanticModel.GetTypeInfo(kept, context.CancellationToken).Type; type != null; type = type.BaseType)
            if (type.Name == "Thing" && type.ContainingNamespace.Name == "Engine")
            {
                context.ReportDiagnostic(Diagnostic.Create(Rule, kept.GetLocation(), kept.ToString(), how));
                return;
            }
    }
}
